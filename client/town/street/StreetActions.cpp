#include <algorithm>
#include <stdexcept>
#include <string>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/town/street/BalloonViews.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/MainStreet.hpp"

// What the tickets do.
namespace Gushmere::Client {

using namespace Engine;

namespace {

const char* GetStockExchange(const TownState& town) {
    const std::string& kind = town.Definition().StockExchange;
    return kind == "vantrel"  ? "screens/stocks_vantrel"
           : kind == "sealed" ? "screens/stocks_sealed"
                              : "screens/stocks_clock";
}

const char* GetScreen(const TownState& town, Due what) {
    switch (what) {
        case Due::Land:
            return town.Online ? "screens/land_auction_online" : "screens/land_auction";
        case Due::Shares:
            return town.Online ? "screens/stocks_online" : GetStockExchange(town);
        case Due::Cards:
            return "screens/higher_lower";
        case Due::Dice:
            return "screens/dice";
    }
    throw std::logic_error("nobody knows where that is");
}

}  // namespace

void MainStreet::Attend(Due what) {
    const auto town = TownState::Now();
    if (town && town->IsDue(what)) OpenScreen(GetScreen(*town, what));
}

void MainStreet::OpenExcerpt(bool isTotal) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.isExcerptTotal = isTotal;
    // Another campaign may have been played since.
    scenes.LevelStats = CampaignManager::Instance()->CampaignSave->LastLevelStats;
    scenes.DeepModeLevelStats.reset();
    LeaveBuilding();
    guyManager->PauseDequeue();
    report = &windows->AddTemplate("Prefabs/LevelExcerpt");
}

// Its pilot gets in, and off they go.
Routine MainStreet::TakeBalloon() {
    isFlying = true;
    LeaveBuilding();
    guyManager->SetSpeechesAside();
    co_await Until{[this] { return !guyManager->HasActivePanel(); }};
    for (BalloonViews* balloon : streetRoot->GetAllBelow<BalloonViews>()) {
        Routine flight = balloon->FlyOff();
        co_await flight;
    }
    SceneSwitcher::Instance()->LoadCampaignDeepMode();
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
            return OpenExcerpt(false);
        case TicketAction::ShowTotalReport:
            return OpenExcerpt(true);
        case TicketAction::StartDeepLevel:
            StartRoutine(TakeBalloon());
            return;
        case TicketAction::MayorsTips:
            OpenScreen("screens/mayors_tips");
            return;
        case TicketAction::LandAuction:
            return Attend(Due::Land);
        case TicketAction::StockAuction:
            return Attend(Due::Shares);
        case TicketAction::PlayHigherLower:
            return Attend(Due::Cards);
        case TicketAction::PlayDice:
            return Attend(Due::Dice);
        case TicketAction::OpenWaterMap:
            OpenScreen("screens/water_map");
            return;
        case TicketAction::OpenLevelRecap:
            return DisplayLatestRecap();
        case TicketAction::OpenOverview:
            OpenScreen("mpcampaign/overview");
            return;
    }
}

}  // namespace Gushmere::Client
