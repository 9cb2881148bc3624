#include <algorithm>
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

}  // namespace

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
            if (offer != offers.end()) events.Raise(events.BuySaloonOffer, {*offer});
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
            OpenScreen(town->Online ? "screens/land_auction_online" : "screens/land_auction");
            return;
        case TicketAction::StockAuction:
            OpenScreen(town->Online ? "screens/stocks_online" : GetStockExchange(*town));
            return;
        case TicketAction::PlayHigherLower:
            OpenScreen("screens/higher_lower");
            return;
        case TicketAction::PlayDice:
            OpenScreen("screens/dice");
            return;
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
