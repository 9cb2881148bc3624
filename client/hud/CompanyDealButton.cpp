#include "client/hud/CompanyDealButton.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/level/CameraController.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CompanyDealButton);

void CompanyDealButton::Start() {
    Level& level = GetLevel();
    const bool isOver =
        level.CompanyCurrentDeal() <= Fix32::Zero() || std::ranges::any_of(level.Data().Companies, &Company::DealTaken);
    // The offer's amount isn't known before the first tick.
    if (level.Config().CompanyDealStart <= Fix32::Zero() || (isOver && level.Data().CurrentTick > 0))
        return GetNode().Destroy();
    ShowDeal();
    Listen(GetNode().Require<Button>().Clicked, &CompanyDealButton::OnDealButtonPressed);
    Listen(level.CompanyDealChanged, &CompanyDealButton::ShowDeal);
    Listen(level.CompanyDealExpired, [this] { GetNode().Destroy(); });
    Listen(level.CompanyDealTaken, [this] { GetNode().Destroy(); });
}

// Returns whether the speech is a contract offer. Buyers also give lessons, but only offers can be declined.
bool CompanyDealButton::IsOffer(const GuyDialog& said) const {
    return said.GuyID == GetHouse().GetBuyer() && said.HasCancelButton;
}

std::string CompanyDealButton::GetOffer() const {
    return Localization::GetString(offerLocalizationID,
                                   {"price", FormatPrice(GetLevel().CompanyCurrentDeal().Double()), "company",
                                    Localization::GetString(GetHouse().IsLeft() ? "left_inc" : "right_inc")});
}

void CompanyDealButton::ShowDeal() {
    SetCalled(isCalled);
    GuyManager::Of(GetScene()).ChangeText([this](const GuyDialog& one) { return IsOffer(one); }, GetOffer());
}

// The buyer takes a few seconds to come out, so the button answers the press at once.
void CompanyDealButton::SetCalled(bool isComing) {
    isCalled = isComing;
    dealAmountText->Text = isCalled ? Localization::GetString("company_deal_coming")
                                    : FormatPrice(GetLevel().CompanyCurrentDeal().Double());
}

void CompanyDealButton::OnDealButtonPressed() {
    if (isCalled || GetLevel().IsReplay || GetLevel().CompanyCurrentDeal() <= Fix32::Zero()) return;
    const CameraController& camera = CameraController::Of(GetScene());
    const float house = GetHouse().GetNode().GetWorldPosition().X;
    const Vec2 outside{GetHouse().IsLeft() ? camera.worldLeftEdge() - 2 : camera.worldRightEdge() + 2, 0};
    GuyDialog dialog(GetHouse().GetBuyer(), outside, {house + (GetHouse().IsLeft() ? guyDistance : -guyDistance), 0},
                     this);
    dialog.Dialog = GetOffer();
    dialog.HasOkButton = dialog.HasCancelButton = dialog.ZoomOut = true;
    dialog.UseSecondaryPanel = GetHouse().IsLeft();
    dialog.OkButtonCallback = [this] {
        GetLevel().CompanyTakeDeal(GetHouse().Shown());
        PlaySound("level/elbow_open");
    };
    dialog.OnOpenCallback = dialog.CloseDialogCallback = [this] { SetCalled(false); };
    SetCalled(true);
    GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
    GuyManager::Of(GetScene()).EndExplanation();
    PlaySound("level/company_deal");
}

// When the button disappears, the buyer's offer is withdrawn as well.
void CompanyDealButton::Destroyed() {
    if (GetScene().IsClosing()) return;
    GuyManager::Of(GetScene()).RemoveQueuedDialog([this](const GuyDialog& one) { return IsOffer(one); });
}

// Shows a buyer's price at the edge of the screen while the price at the surface isn't visible.
class CompanyHudPrice : public LevelComponent {
public:
    GUSHMERE_MEMBERS((int, companyIndex), (Engine::Child<Engine::Node>, content), (Engine::Child<Engine::Label>, text),
                     (Engine::Child<Engine::Label>, wagons))

    void Update() override {
        const auto& companies = GetLevel().Data().Companies;
        const CameraController& camera = CameraController::Of(GetScene());
        const bool isDeep = camera.GetNode().GetPosition().Y + 0.8f * camera.CameraWorldHeight() < 0;
        content->SetActive(isDeep && companyIndex < companies.Count());
        if (!content->IsActive()) return;
        const Company& company = companies[companyIndex];
        text->Text = UICompanyScript::GetPriceText(company.OilPrice());  // also while the buyer takes petrol
        wagons->Text = std::to_string(WagonsOperating(GetLevel().Data(), company));
    }
};
ENGINE_COMPONENT(CompanyHudPrice);

}  // namespace Gushmere::Client
