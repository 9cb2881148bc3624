#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/town/Train.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BalloonViews.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/tutorials/town/MainstreetTutorialBase.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// A town whose first year begins with the arrival of a train. The train arrives when the player has land; until then,
// buildings can't be visited.
class MainstreetTrainTutorial : public MainstreetTutorialBase {
public:
    GUSHMERE_MEMBERS((Handle<Locomotive>, locomotive))

    void Created() override {
        MainstreetTutorialBase::Created();
        if (!IsSilent()) WaitFor(*locomotive, TownMoment::TrainArrived);
    }

protected:
    void PrepareTown(const TownState& town) override {
        if (town.Data.Occasion != 1) return;
        TenantCards& cards = *GetStreet().cards;
        const bool hasLand = HasLand(town);
        for (int i = 0; i < cards.GetCount(); ++i) hasLand ? cards.Show(i) : cards.Hide(i);
        locomotive->GetNode().SetActive(hasLand);
        if (!hasLand || std::exchange(hasTrainArrived, true)) return;
        ShowNames(false);
        locomotive->StartEntrance();
    }

    // Delays messages and visits until the vehicle has arrived.
    void WaitFor(Locomotive& vehicle, TownMoment arrival) {
        GetStreet().sendTownMessagesConditions.push_back(
            [vehicle = Handle<Locomotive>(vehicle)] { return !vehicle->driving || vehicle->departing; });
        Listen(vehicle.ArrivedEvent, [this, arrival] {
            ShowNames(true);
            Tell(arrival);
        });
    }

    // Shows the names of people who arrive and leave with the train.
    void ShowNames(bool show) {
        for (const BuildingType type :
             {BuildingType::STABLE, BuildingType::WORKSHOP, BuildingType::FACTORY, BuildingType::BANK}) {
            if (MainStreetBuilding* building = GetStreet().FindBuilding(type)) building->ShowName(show);
        }
    }

private:
    bool hasTrainArrived = false;
};

class MainStreetVANTRELTutorial : public MainstreetTrainTutorial {
public:
    // Hides the ticket for the mayor's tips in the sixth year if the player has no land.
    void Created() override {
        MainstreetTrainTutorial::Created();
        if (IsSilent()) return;
        if (const auto town = TownState::Now(); town && HasTrainLeft(*town)) locomotive->GetNode().SetActive(false);
        GetStreet().ticketFilters.emplace("townhall_mayorstips", [] {
            const auto town = TownState::Now();
            return town->Data.Occasion != 6 || HasLand(*town);
        });
    }

protected:
    const std::vector<TownMessage>& GetMessages() const override { return GetVantrelMessages(); }
    void PrepareTown(const TownState& town) override {
        MainstreetTrainTutorial::PrepareTown(town);
        if (HasTrainLeft(town)) ShowNames(false);
    }
    void Follow(const TownMessage& message) override {
        if (message.Then == Sequel::TrainLeaves) StartRoutine(ShowDeparture());
    }

private:
    // The train leaves after the farewell of its last passenger.
    bool HasTrainLeft(const TownState& town) const { return town.HasWon() && !HasFarewell(town, BuildingType::BANK); }
    Routine ShowDeparture() {
        const GuyManager& people = *GetStreet().guyManager;
        co_await Until{[&] { return !people.IsOnStage("william"); }};  // william is the last passenger
        locomotive->StartDeparture();
        ShowNames(false);
    }
};
ENGINE_COMPONENT(MainStreetVANTRELTutorial);

// The tutorial of the underground town. It begins with a mayor who arrives by car and sells the land.
class MainstreetUndergroundTutorial : public MainstreetTrainTutorial {
public:
    GUSHMERE_DERIVED_MEMBERS(MainstreetTrainTutorial, (Handle<Locomotive>, car))

    void Created() override {
        MainstreetTrainTutorial::Created();
        if (!IsSilent()) WaitFor(*car, TownMoment::CarArrived);
    }

protected:
    const std::vector<TownMessage>& GetMessages() const override { return GetUndergroundMessages(); }

    void PrepareTown(const TownState& town) override {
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

    void Follow(const TownMessage& message) override {
        if (message.Then == Sequel::Dynamite) GiveDynamite();
        if (message.Then == Sequel::LastFlight) DismissBoyd();
    }

private:
    // Announces the shares that tenants have won in a deep level. The list of these shares is cleared when the message
    // closes, so the message appears only once.
    void AnnounceDepthRewards() {
        auto& data = *CampaignManager::Instance()->CampaignData();
        auto& won = data.TenantWonDepthStocksEvents;
        if (won.empty()) return;
        std::string lines;
        for (const auto& one : won) {
            const std::string& name = data.Tenants.at(static_cast<size_t>(one.Tenant)).Name;
            lines += Localization::GetString("deepmode_stock_reward_entry",
                                             {"name", GetTenantName(name), "stocks",
                                              std::to_string(one.Checkpoint.Stocks / static_cast<int>(won.size()))}) +
                     "\n";
        }
        GetStreet().AddBuildingMessage({.Building = BuildingType::TOWNHALL,
                                        .Text = Localization::GetString("deepmode_stock_rewards", {"rewards", lines}),
                                        .OnClose = [&won] { won.clear(); }});
    }

    // Adds the dynamite and the record of the gift to the same save, so that the player gets it exactly once.
    void GiveDynamite() {
        constexpr int Sticks = 3;
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.CampaignData()->ActivePlayer().Dynamites += Sticks;
        campaigns.SaveCurrentCampaign(false);
        GetStreet().cards->ShowPurchase(GetApp().Resources.GetSprite("ticket/dynamite"),
                                        GetStreet().FindBuilding(BuildingType::SALOON3)->GetNode());
    }

    // Makes Boyd walk to the balloon and leave the town.
    void DismissBoyd() {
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
};
ENGINE_COMPONENT(MainstreetUndergroundTutorial);

}  // namespace Gushmere::Client
