#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/GushmereButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The button for larger wagons. A click opens a second button, which buys the next size for all wagons at once.
class UpgradeWagonButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, price))

    void Start() override {
        GetNode().SetActive(MaxWagonTier(GetLevel().Config()) > 0 &&
                            !GetLevel().IsDeepMode());  // deep mode has no wagons
        Listen(GetLevel().WagonsUpgraded, [this](Level&, const EventArgs::WagonsUpgradedEventArgs& args) {
            const Engine::Vec2 below = GetNode().GetWorldPosition() - Engine::Vec2{0, 12};
            ParticleManager::Of(GetScene()).EmitExpense(args.MoneySpent.Double(), below);
        });
    }

    void Update() override {
        const Level& level = GetLevel();
        GetButton().Interactable = !HasMaxWagonTier(level.Data(), level.Config()) && !level.IsReplay &&
                                   !GuyManager::Of(GetScene()).BlocksBuying();
        if (HasMaxWagonTier(level.Data(), level.Config()))
            GetNode().Require<Engine::StateLook>().DisabledPicture = GetApp().Resources.GetSprite("hud/button_done");
        SetLimit(HasMaxWagonTier(level.Data(), level.Config()), "tooltip_hud_upgrade_upgrade_limit_reached",
                 "tooltip_hud_upgrade");
        ShowPrice(*price,
                  HasMaxWagonTier(level.Data(), level.Config())
                      ? ""
                      : FormatPrice(WagonUpgradePrice(level.Data(), level.Config()).Double()),
                  CanAffordWagonUpgrade(level.Data(), level.Config()));
        GetNode().Require<ButtonTip>().Values = GetGain();
    }

protected:
    void OnClick() override {
        if (TimeManager::Of(GetScene()).BlocksPointer()) return;
        PlacementMode::Of(GetScene()).End();
        UpgradeButtonUI::Of(GetScene())
            .Show({.Description = [this] { return Localization::GetString("tooltip_hud_upgrade", GetGain()); },
                   .Price = [this] { return WagonUpgradePrice(GetLevel().Data(), GetLevel().Config()).Double(); },
                   .BuyCallback = [this] { return GetLevel().BuyWagonUpgrade(); },
                   .IsOffered = [this] { return !HasMaxWagonTier(GetLevel().Data(), GetLevel().Config()); },
                   .Owner = &GetNode()});
    }

private:
    // Returns by how many percent more the wagons will carry, as the value of the offer's text.
    Localization::Values GetGain() const {
        const Level& level = GetLevel();
        return {"percent", CalcGain(WagonOilStorage(level.Data(), level.Config()),
                                    level.Config().WagonOilStorage.AtOrLast(level.Data().WagonTier + 1))};
    }
};
ENGINE_COMPONENT(UpgradeWagonButton);

}  // namespace Gushmere::Client
