#include <algorithm>
#include <string>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/LandPicture.hpp"
#include "client/foundation/looks/Lifetimes.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "client/town/street/TownPauseMenu.hpp"

// Opens the screens that cover the street, and performs the actions that the buildings offer.
namespace Gushmere::Client {

using namespace Engine;

TownScreen& MainStreet::OpenScreen(std::string_view layout) {
    LeaveBuilding();
    guyManager->PauseDequeue();
    if (guyManager->IsPanelOpen()) guyManager->CloseCurrentPanel();
    if (screen) return *screen;  // closing a speech may have opened the screen already
    StopReading();
    TownScreen& opened = windows->AddTemplate<TownScreen>(layout);
    screen = opened;
    if (opened.HidesStreet()) EmergeFromDark(GetApp());
    SetTownAudio(true);
    const bool hasTune = !opened.GetTune().empty();
    if (hasTune) sounds->PlayMusic(opened.GetTune());
    if (!opened.GetNode().Get<InputNavigator>())
        opened.GetNode().Add<InputNavigator>([](InputNavigator& keys) { keys.pressesNext = false; });
    opened.GetNode().Add<DeactivateWithEscape>([&](auto& escape) { escape.Close = [&opened] { opened.Leave(); }; });
    Listen(opened.PauseWanted, [this] { pauseMenu->GetNode().SetActive(true); });
    Listen(opened.Closed, [this, hasTune, hidesStreet = opened.HidesStreet()] {
        if (hidesStreet) EmergeFromDark(GetApp());
        screen = nullptr;
        if (hasTune) sounds->PlayMusic({});
        SetTownAudio(false);
        EnterTown();
        guyManager->StartDequeue();
    });
    return opened;
}

void MainStreet::SetTownAudio(bool mute) { sounds->SetMuted(mute); }

void MainStreet::OpenDueScreen(Due what) {
    const auto town = TownState::Now();
    if (town && town->IsDue(what)) OpenScreen(town->GetScreen(what));
}

// Shows the report. Speeches in town wait until the player has read it.
Routine MainStreet::ShowReport(bool isTotal) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.isExcerptTotal = isTotal;
    // Restores the statistics of this campaign's last level, because another campaign may have been played since.
    auto& lastYear = CampaignManager::Instance()->CampaignSave->LastLevelStats;
    if (lastYear) RestoreLandPicture(*lastYear);
    scenes.LevelStats = lastYear;
    scenes.DeepModeLevelStats.reset();
    LeaveBuilding();
    guyManager->PauseDequeue();
    report = &windows->AddTemplate("Prefabs/LevelExcerpt");
    co_await Until{[this] { return !report; }};
    if (!IsCovered()) guyManager->StartDequeue();
}

// Lets the pilot walk to the balloon, and opens the deep level when he arrives.
void MainStreet::TakeBalloon() {
    isFlying = true;
    GuyDialog pilot = MakeDialog(BuildingType::BALLOON);
    const Node& basket = *FindBuilding(BuildingType::BALLOON)->GetNode().Find("moveLocation");
    pilot.Target = guyManager->GetNode().FromPixels(basket.GetPixelPosition());
    pilot.OnOpenCallback = [&events = TownEvents::Of(GetScene())] { events.Raise(events.StartCampaignLevel); };
    guyManager->PostponeSpeeches();
    panel->Hide();
    guyManager->QueueGuyDialog(std::move(pilot));
    guyManager->CloseCurrentPanel();  // the pilot stays, because the next dialog is also his
}

void MainStreet::Do(const TicketInfo& ticket) {
    const auto town = TownState::Now();
    TownEvents& events = TownEvents::Of(GetScene());
    switch (ticket.Action) {
        case TicketAction::None:
            return;
        case TicketAction::OpenLoan:
            return panel->OpenLoan();
        case TicketAction::SellDiamond:
            return events.Raise(events.SellDiamond);
        case TicketAction::UseDiamond:
            return events.Raise(events.UseDiamond);
        case TicketAction::BuyDynamite:
            return events.Raise(events.BuyDynamite);
        case TicketAction::BuyUpgrade: {
            const auto& upgrades = town->Definition().Upgrades;
            const auto upgrade = std::ranges::find(upgrades, ticket.Subject, &Campaign::CampaignUpgrade::Name);
            if (upgrade != upgrades.end()) events.Raise(events.UpgradeBought, {*upgrade});
            return;
        }
        case TicketAction::TakeOffer: {
            const auto& offers = town->Data.SaloonOffers;
            const auto offer = std::ranges::find(offers, std::stoi(ticket.Subject), &Campaign::SaloonOffer::ID);
            if (offer != offers.end() && town->IsDue(*offer)) events.Raise(events.BuySaloonOffer, {*offer});
            return;
        }
        case TicketAction::ShowLastReport:
            StartRoutine(ShowReport(false));
            return;
        case TicketAction::ShowTotalReport:
            StartRoutine(ShowReport(true));
            return;
        case TicketAction::StartDeepLevel:
            return TakeBalloon();
        case TicketAction::MayorsTips:
            OpenScreen("screens/mayors_tips");
            return;
        case TicketAction::LandAuction:
            return OpenDueScreen(Due::Land);
        case TicketAction::StockAuction:
            return OpenDueScreen(Due::Shares);
        case TicketAction::PlayHigherLower:
        case TicketAction::PlayDice: {
            const BuildingType saloon = activePanel;
            OpenDueScreen(ticket.Action == TicketAction::PlayDice ? Due::Dice : Due::Cards);
            if (screen) Listen(screen->Closed, [this, saloon] { Visit(saloon); });
            return;
        }
        case TicketAction::OpenWaterMap:
            OpenScreen("screens/water_map");
            return;
        case TicketAction::OpenLevelRecap:
            return events.Raise(events.RecapWanted);
        case TicketAction::OpenOverview:
            OpenScreen("mpcampaign/overview");
            return;
    }
}

}  // namespace Gushmere::Client
