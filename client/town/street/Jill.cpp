#include "client/town/street/Jill.hpp"

#include <algorithm>

#include "client/app/GameUpdateManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/town/StreetThings.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Jill);

constexpr int Coins = 4;
constexpr float Walk = 240;  // interface units per second

void Jill::Start() {
    guy->guyID = guyID;
    buildingPointer->SetActive(false);
    panel = &MainStreet::Of(GetScene()).windows->AddTemplate<JillPanel>("widgets/jill_panel");
    panel->GetNode().SetActive(false);
    panel->SetGuy(*GuyMapping::Get().Find(guyID));
    panel->GetNode().Add<DeactivateWithEscape>([this](auto& escape) { escape.Close = [this] { ClosePanel(); }; });
    Listen(panel->OkButtonClicked, &Jill::Confirm);
    Listen(panel->CancelButtonClicked, &Jill::ClosePanel);
    Listen(panel->balanceConfirmButton->Clicked, [this] {
        ClosePanel();
        StartRoutine(OpenLoanMenu());
    });
    Listen(panel->balanceCancelButton->Clicked, &Jill::Confirm);
    Listen(GetNode().Require<Touchable>().Clicked, [this](Touchable&, const PointerEvent& event) {
        const MainStreet& street = MainStreet::Of(GetScene());
        street.IsWagonOpen() ? DisplayPanel() : street.guyManager->HandleClickOutside(event);
    });
}

void Jill::ShowPointer(bool isAllowed) {
    const auto town = TownState::Now();
    if (!town) return buildingPointer->SetActive(false);
    const StartAnswer way = AllowedStart(*town);
    buildingPointer->SetActive(isAllowed && !StartedLevel && !IsPanelOpen() && (way.MayStart || way.CanRestart));
    ChooseRouteText(*town, way);
}

// Updates the sign that says where the wagon will go.
void Jill::ChooseRouteText(const TownState& town, const StartAnswer& way) {
    const bool isWithoutLand = !way.MayStart && !town.IsOver() && (town.IsDue(Due::Land) || !town.Player().HasEstate());
    const char* sign = way.CanRestart           ? "end_begin_again"
                       : town.IsInitialTutorial ? "playwagon_lawn"
                       : isWithoutLand          ? "playwagon_without_land"
                                                : "playwagon";
    GetNode().Find<TextLocalizer>("buildingName")->Show(sign);
    buildingNametag->SetActive(way.CanRestart || way.MayStart || !town.IsOver() || town.IsBonusIslandDue());
    GetNode().Require<ButtonTip>().localizationTag = way.CanRestart  ? "tooltip_playwagon_anew"
                                                     : isWithoutLand ? "tooltip_playwagon_without_land"
                                                                     : "tooltip_playwagon";
}

void Jill::DisplayPanel() {
    MainStreet& street = MainStreet::Of(GetScene());
    if (!street.IsWagonOpen() || !street.BuildingClicked(BuildingType::NONE, [this] { DisplayPanel(); })) return;
    GameUpdateManager::Instance()->ShowPopupIfNeeded();
    answer = AllowedStart(*TownState::Now());
    panel->GetNode().SetActive(true);
    panel->Dialog->Text = answer.Text;
    panel->OkButton->GetNode().SetActive(!answer.CanRepay);
    panel->CancelButton->GetNode().SetActive((answer.MayStart || answer.CanRestart) && !answer.CanRepay);
    panel->balanceConfirmButton->GetNode().SetActive(answer.CanRepay);
    panel->balanceCancelButton->GetNode().SetActive(answer.CanRepay);
    panel->UpdateSize();
    PlacePanel();
    panel->AddArrow(*guy->speechAnchor);
    buildingPointer->SetActive(false);
}

// Places the speech panel above the driver, so that its arrow doesn't point at the neighbouring building.
void Jill::PlacePanel() {
    constexpr float Margin = 24, ArrowFromMiddle = 0.3f;  // ArrowFromMiddle is relative to the panel's width
    const Node& page = *panel->GetNode().GetParent();
    const float width = panel->Root->GetRect().Width(), most = page.GetRect().Width() / 2 - width / 2 - Margin;
    const float mouth = page.FromPixels(guy->speechAnchor->GetPixelPosition()).X;
    panel->GetNode().SetPosition({std::min(mouth - ArrowFromMiddle * width, most), panel->GetNode().GetPosition().Y});
}

void Jill::ClosePanel() {
    if (!IsPanelOpen()) return;
    panel->GetNode().SetActive(false);
    ShowPointer(true);
}

void Jill::Confirm() {
    if (answer.CanRestart) return RestartCampaign();
    if (answer.IsShortOfMoney) {
        StartRoutine(OpenLoanMenu());
    } else if (answer.MayStart && !StartedLevel) {
        StartedLevel = true;
        home = guy->GetNode().GetPosition();
        guy->MoveToPoint(
            moveLocation->GetPosition(),
            [&events = TownEvents::Of(GetScene())] { events.Raise(events.StartCampaignLevel); }, Walk);
        MainStreet::Of(GetScene()).cards->SetTakenMoney(TownState::Now()->Data.ActivePlayerLevelStartingMoney());
        if (!CampaignManager::Instance()->IsInitialTutorial()) StartRoutine(CoinAnimation());
    }
    ClosePanel();
}

// Restarts the same campaign with the same character.
void Jill::RestartCampaign() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const auto town = TownState::Now();
    const Campaign::CampaignTenant* character = town->Data.GetActiveCampaignTenant();
    const std::string tenant = character ? character->Name : "", save = campaigns.CurrentSaveName;
    const auto limits = campaigns.CampaignSave->DrillfestChallenge;
    scenes.Reset();
    scenes.BeginCampaign(campaigns.FindCampaign(town->Definition().Name), tenant, save, limits ? &*limits : nullptr);
}

void Jill::ComeBack() {
    if (!StartedLevel) return;
    // Shows all of the player's money on the card again, including the amount that they took into the level.
    MainStreet::Of(GetScene()).cards->SetTakenMoney(0);
    guy->MoveToPoint(
        home, [this] { StartedLevel = false; }, Walk);
}

// Opens the loan menu, unless the player visits another building in the meantime.
Routine Jill::OpenLoanMenu() {
    MainStreet& street = MainStreet::Of(GetScene());
    street.Visit(BuildingType::BANK);
    co_await Until{[&] {
        const bool isOnTheWay = street.IsAwaited(BuildingType::BANK) || street.activePanel == BuildingType::BANK;
        return street.panel->IsShowing(BuildingType::BANK) || !isOnTheWay;
    }};
    if (street.activePanel == BuildingType::BANK) street.panel->OpenLoan();
}

Routine Jill::CoinAnimation() {
    PlaySound(*this, "town/coins_fly");
    MainStreet& street = MainStreet::Of(GetScene());
    for (int i = 0; i < Coins; ++i) {
        StartCoin& flying = street.windows->AddTemplate<StartCoin>(coin);
        flying.GetNode().SetWorldPosition(street.cards->GetCard(0).GetNode().GetWorldPosition());
        flying.target = *coinTarget;
        co_await Seconds{coinDelay};
    }
}

}  // namespace Gushmere::Client
