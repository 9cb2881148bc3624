#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/level/LevelScript.hpp"
#include "client/mpcampaign/TownNews.hpp"
#include "client/mpcampaign/cinematic/EndGameCinematics.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/client/journeys/Fingers.hpp"
#include "tests/client/menus/OnlineClient.hpp"

namespace Gushmere::Client {

// Plays an online campaign by clicking, with the game's internal server.
struct OnlineTourist : Fingers<OnlineClient> {
    using Fingers::Fingers;
    virtual ~OnlineTourist() = default;
    MainStreet& Street() { return MainStreet::Of(*App.FindScene("town")); }
    Campaign::CampaignData& Data() { return *CampaignManager::Instance()->CampaignData(); }

    void Open() {
        Get(Server.Ask(Endpoints::FindRoom));
        Enter();
    }
    void Enter() {  // opens the town of the latest game
        const auto game = Get(Server.Ask(Endpoints::GetActiveCampaigns)).at(0);
        GameID = game.ID;
        Get(MultiplayerCampaign::Instance()->LoadCampaign(game.ID, game.CampaignServerUrl, game.QueueType, {}));
        REQUIRE(Until([&] { return IsIn("town"); }));
    }
    // Finds a game from the main menu, like a player who is online for the first time.
    void FindGame() {
        App.OpenScene(SceneSwitcher::MenuSceneName);
        Hand.Step(3);
        const auto isReading = [this] {  // new players see the help first
            return std::ranges::any_of(GetButtons(),
                                       [](const auto* one) { return one->GetNode().GetId() == "exitButton"; });
        };
        REQUIRE(Until([&] { return !PressAny({"okButton", "online"}) && isReading(); }));
        REQUIRE(Until([&] {
            PressAny({"rightButton"});  // turns the pages of the help
            return PressAny({"playCampaign"});
        }));
        REQUIRE(Until([&] { return IsIn("town"); }));
    }
    bool IsDecided() const { return MultiplayerCampaign::Instance()->FindWinner() != nullptr; }
    bool IsIn(const char* name) {
        const auto* scene = App.FindScene(name);
        return scene && scene->IsActive();
    }

    // Performs one action. Returns false if the player can only wait.
    bool Act() {
        // Simulated time would otherwise be faster than the disk, which results wait for.
        SavefileHelper::Instance()->FinishWriting();
        if (IsIn("level")) return PlayLand();
        if (PressAny({"continueObject", "okButton", "yesButton", "balanceCancelButton"})) return true;
        if (App.FindScene("report/excerpt")) return PressAny({"leaveButton"});
        if (!IsIn("town")) return false;
        if (auto* screen = Street().GetOpenScreen()) return PlayScreen(*screen);
        return FollowArrow();
    }
    virtual bool PlayLand() {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        if (level.Data().Done) return false;
        ++Levels;
        PlayLevel(level, *FindPlayStyle("sound"));
        Hand.Wait(1);
        return true;
    }
    virtual bool PlayScreen(TownScreen& screen) {
        HasSeenFarewell |= dynamic_cast<EndGameCinematics*>(&screen) != nullptr;
        if (auto* auction = dynamic_cast<LandAuction*>(&screen)) {
            if (PressAny({"confirmButton"})) return true;
            for (const auto& estate : Data().Estates) {
                const auto index = static_cast<size_t>(&estate - Data().Estates.data());
                if (estate.Played() || estate.AreaIndex != Data().GetCurrentAreaIndex() || index < NextLand) continue;
                NextLand = index + 1;
                Hand.Click(auction->map->Find(estate)->GetNode().GetPixelPosition());
                Hand.Wait(0.3f);
                return true;
            }
            NextLand = 0;
            return false;
        }
        return PressAny({"skipButton", "skipOverlay", "nextButton", "continueRecapButton", "submissionButton",
                         "allInButton", "closeButton"});
    }
    bool FollowArrow() {
        if (Street().activePanel != BuildingType::NONE) {
            Until([this] { return Server.RequestCount == 0; });  // waits for the new balance before the next purchase
            const auto town = TownState::Now();                  // null if the answer has closed the campaign
            return town && BuyNewOffers(town->NeedsMoney());
        }
        auto& jill = *Street().GetJill();
        if (jill.StartedLevel) return false;
        if (jill.GetNode().Find("buildingPointer")->IsActive()) return Touch(jill), true;
        for (const auto type : {BuildingType::TOWNHALL, BuildingType::BANK}) {
            auto* building = Street().FindBuilding(type);
            if (!building || !building->IsPointerShowing()) continue;
            Touch(*building);
            Hand.Wait(1.5f);
            return true;
        }
        return false;
    }

    bool HasSeenFarewell = false;
    int Levels = 0, GameID = -1;
    size_t NextLand = 0;
};

}  // namespace Gushmere::Client
