#include "client/hud/upgrades/OfferButton.hpp"

#include <algorithm>
#include <cmath>

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

void OfferButton::Update() {
    const double price = Price();
    ButtonTip& tip = GetNode().Require<ButtonTip>();
    tip.localizationTag = price >= 0 ? "tooltip_offer" : "tooltip_no_offer";
    tip.Values = {"offer", Description(), "price", FormatPrice(price)};
    const bool canAfford = price >= 0 && price <= GetLevel().Data().Money.Double();
    GetNode().SetOpacity(canAfford ? 1 : 0.55f);
}

void OfferButton::OnClick() {
    if (PlacementMode::Of(GetScene()).IsActive() || TimeManager::Of(GetScene()).BlocksPointer()) return;
    UpgradeButtonUI::Of(GetScene())
        .Show({.Description = [this] { return Description(); },
               .Price = [this] { return Price(); },
               .BuyCallback =
                   [this] {
                       const double price = Price();
                       const Vec2 at = GetNode().GetWorldPosition();
                       if (!Buy()) return false;
                       if (!IsReportedByLevel()) ParticleManager::Of(GetScene()).EmitExpense(price, at);
                       return true;
                   },
               .IsOffered = [this] { return IsOffered(); },
               .Owner = &GetNode(),
               .IsSilo = IsSilo()});
}

// All rows of offer buttons in a level that can become columns.
struct OfferColumns {
    std::vector<const Node*> All;
};

// Shows the available offers, which are this node's children. Rows that would overlap become columns.
class OfferRow : public LevelComponent {
public:
    // The height of a column above the ground, in world units. 0 means that the buttons never form a column.
    GUSHMERE_MEMBERS((float, columnHeight))

    void Start() override {
        for (OfferButton* button : GetNode().GetAllBelow<OfferButton>())
            buttons.push_back({button, button->GetNode().GetPosition()});
        home = GetNode().GetPosition();
        if (columnHeight > 0) GetScene().Members.GetOrAdd<OfferColumns>().All.push_back(&GetNode());
        Update();
    }

    void Update() override {
        // While the player is placing an object, clicks must reach the ground behind these buttons.
        GetNode().SetTouchable(!PlacementMode::Of(GetScene()).IsActive());
        const bool canBuy = !GetLevel().IsReplay && !GetLevel().Data().Done;
        for (const Offer& one : buttons) {
            if (one.Button) one.Button->GetNode().SetActive(canBuy && one.Button->IsOffered());
        }
    }

    void LateUpdate() override {
        if (columnHeight > 0 && IsCrowded() != isColumn) Arrange(!isColumn);
    }

    void Destroyed() override {
        if (auto* columns = GetScene().Members.Get<OfferColumns>()) std::erase(columns->All, &GetNode());
    }

private:
    bool IsCrowded() const {
        constexpr float Width = 13;  // rows overlap if their centres are closer than this
        const float here = GetNode().GetWorldPosition().X;
        return std::ranges::any_of(GetScene().Members.GetOrAdd<OfferColumns>().All, [&](const Node* other) {
            return other != &GetNode() && std::abs(other->GetWorldPosition().X - here) < Width;
        });
    }

    void Arrange(bool asColumn) {
        isColumn = asColumn;
        GetNode().SetPosition(isColumn ? Vec2{home.X, columnHeight} : home);
        constexpr float Step = 66;
        float height = 0;
        for (const Offer& one : buttons) {
            if (!one.Button) continue;
            one.Button->GetNode().SetPosition(isColumn ? Vec2{0, height} : one.Place);
            height += Step;
        }
    }

    struct Offer {
        Engine::Handle<OfferButton> Button;
        Engine::Vec2 Place;
    };
    std::vector<Offer> buttons;
    Engine::Vec2 home;  // the row's position while it isn't a column
    bool isColumn = false;
};
ENGINE_COMPONENT(OfferRow);

}  // namespace Gushmere::Client
