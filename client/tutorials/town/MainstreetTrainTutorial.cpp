#include "client/tutorials/town/MainstreetTrainTutorial.hpp"

#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BalloonViews.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreetVANTRELTutorial);
ENGINE_COMPONENT(MainstreetUndergroundTutorial);

// ---- The train

void MainstreetTrainTutorial::Created() {
    MainstreetTutorialBase::Created();
    if (!IsSilent()) WaitFor(*locomotive, TownMoment::TrainArrived);
}

void MainstreetTrainTutorial::WaitFor(Locomotive& vehicle, TownMoment arrival) {
    GetStreet().sendTownMessagesConditions.push_back(
        [vehicle = Handle<Locomotive>(vehicle)] { return !vehicle->driving || vehicle->departing; });
    Listen(vehicle.ArrivedEvent, [this, arrival] {
        ShowNames(true);
        Tell(arrival);
    });
}

void MainstreetTrainTutorial::ShowNames(bool show) {
    for (const BuildingType type :
         {BuildingType::STABLE, BuildingType::WORKSHOP, BuildingType::FACTORY, BuildingType::BANK}) {
        if (MainStreetBuilding* building = GetStreet().FindBuilding(type)) building->ShowName(show);
    }
}

void MainstreetTrainTutorial::PrepareTown(const TownState& town) {
    if (IsOver(town)) locomotive->GetNode().SetActive(false);
    if (town.Data.Occasion != 1) return;
    TenantCards& cards = *GetStreet().cards;
    const bool hasLand = HasLand(town);
    for (int i = 0; i < cards.GetCount(); ++i) hasLand ? cards.Show(i) : cards.Hide(i);
    locomotive->GetNode().SetActive(hasLand);
    if (!hasLand || std::exchange(hasTrainArrived, true)) return;
    ShowNames(false);
    locomotive->StartEntrance();
}

// ---- Vantrel

// Hides the ticket for the mayor's tips in the sixth year if the player has no land.
void MainStreetVANTRELTutorial::Created() {
    MainstreetTrainTutorial::Created();
    if (IsSilent()) return;
    GetStreet().ticketFilters.emplace("townhall_mayorstips", [] {
        const auto town = TownState::Now();
        return town->Data.Occasion != 6 || HasLand(*town);
    });
}

void MainStreetVANTRELTutorial::Follow(const TownMessage& message) {
    if (message.Then == Sequel::TrainLeaves) StartRoutine(ShowDeparture());
}

Routine MainStreetVANTRELTutorial::ShowDeparture() {
    const GuyManager& people = *GetStreet().guyManager;
    co_await Until{[&] { return !people.IsOnStage("william"); }};  // william is the last passenger
    locomotive->StartDeparture();
    ShowNames(false);
}

// ---- Underground

void MainstreetUndergroundTutorial::Created() {
    MainstreetTrainTutorial::Created();
    if (!IsSilent()) WaitFor(*car, TownMoment::CarArrived);
}

void MainstreetUndergroundTutorial::PrepareTown(const TownState& town) {
    MainstreetTrainTutorial::PrepareTown(town);
    AnnounceDepthRewards();
    if (town.Data.Occasion != 1) return;
    const bool hasLand = HasLand(town), isHere = car->GetNode().IsActive();
    for (const char* part : {"playwagon", "horse", "horseFar"}) {
        GetStreet().streetRoot->Find("street")->Find(part)->SetActive(hasLand);
    }
    if (!hasLand && !isHere) {
        car->GetNode().SetActive(true);
        car->StartEntrance();
    }
    if (hasLand && isHere && !car->departing) car->StartDeparture();
}

// Announces the shares that tenants have won in a deep level. The list of these shares is cleared when the message
// closes, so the message appears only once.
void MainstreetUndergroundTutorial::AnnounceDepthRewards() {
    auto& data = *CampaignManager::Instance()->CampaignData();
    auto& won = data.TenantWonDepthStocksEvents;
    if (won.empty()) return;
    std::string lines;
    for (const auto& one : won) {
        const std::string& name = data.Tenants.at(static_cast<size_t>(one.Tenant)).Name;
        lines += Localization::GetString("deepmode_stock_reward_entry",
                                         {"name", Localization::GetString("guy_name_short_" + name), "stocks",
                                          std::to_string(one.Checkpoint.Stocks / static_cast<int>(won.size()))}) +
                 "\n";
    }
    GetStreet().AddBuildingMessage({.Building = BuildingType::TOWNHALL,
                                    .Text = Localization::GetString("deepmode_stock_rewards", {"rewards", lines}),
                                    .OnClose = [&won] { won.clear(); }});
}

void MainstreetUndergroundTutorial::Follow(const TownMessage& message) {
    if (message.Then == Sequel::Dynamite) GiveDynamite();
    if (message.Then == Sequel::LastFlight) DismissBoyd();
}

// Makes Boyd walk to the balloon and leave the town.
void MainstreetUndergroundTutorial::DismissBoyd() {
    constexpr float Stroll = 120;
    MainStreet& street = GetStreet();
    const Node& shed = street.FindBuilding(BuildingType::BALLOON)->GetNode();
    const auto at = [&](const char* place) {
        return street.guyManager->GetNode().FromPixels(shed.Find(place)->GetPixelPosition());
    };
    const Vec2 basket = at("moveLocationEndGame");
    GuyDialog boyd(TownState::Now()->Find(BuildingType::BALLOON)->Guy, at("walkClamp1"), basket, this);
    boyd.WalkSpeedFactor = Stroll / street.guyManager->movementSpeed;
    boyd.Exit = basket;
    boyd.OnOpenCallback = [this] { GetStreet().guyManager->CloseCurrentPanel(); };
    boyd.EndWalkCallback = [this] {  // also called if the player has entered a building in the meantime
        StartRoutine(GetStreet().streetRoot->GetAllBelow<BalloonViews>().front()->FlyOff());
    };
    street.guyManager->QueueGuyDialog(std::move(boyd));
}

// Adds the dynamite and the record of the gift to the same save, so that the player gets it exactly once.
void MainstreetUndergroundTutorial::GiveDynamite() {
    constexpr int Sticks = 3;
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.CampaignData()->ActivePlayer().Dynamites += Sticks;
    campaigns.SaveCurrentCampaign(false);
    GetStreet().cards->ShowPurchase(GetApp().Resources.GetSprite("ticket/dynamite"),
                                    GetStreet().FindBuilding(BuildingType::SALOON3)->GetNode());
}

}  // namespace Gushmere::Client
