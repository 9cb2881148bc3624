#include "client/foundation/texts/Localization.hpp"
#include "client/menus/hub/LobbyTexts.hpp"
#include "client/menus/hub/PrivateCampaign.hpp"
#include "core/level/LevelHash.hpp"
#include "core/multiplayer/MpCampaign.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/RichText.hpp"
#include "tests/client/OnlineIntroduction.hpp"
#include "tests/client/journeys/OnlineTourist.hpp"

namespace Gushmere::Client {
namespace {

// Simulates a player who leaves each level twice, early and late, and always returns.
struct Restless : OnlineTourist {
    using OnlineTourist::OnlineTourist;
    LevelScript& Script() { return LevelScript::Of(*App.FindScene("level")); }

    void PlayOn(double share) {
        Level& level = *Script().level;
        ScriptedPlayer player(level, *FindPlayStyle("careless"));
        const double last = level.MonthEndTime(level.Data().LastMonth - 1).Double();
        while (!level.Data().Done && (player.Actions() == 0 || level.CurrentTime().Double() < last * share)) {
            player.Play();
            level.DoTick();
        }
    }
    void LeaveAndReturn() {
        const std::shared_ptr<Level> before = Script().level;
        MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        const int game = CampaignManager::Instance()->MultiplayerGameID;
        SceneSwitcher::Instance()->LoadMenu(MenuState::START);
        REQUIRE(Until([&] { return IsIn(SceneSwitcher::MenuSceneName); }));
        Get(online.LoadCampaign(game, online.CampaignServerUrl, online.QueueType, {}));
        REQUIRE(Until([&] { return IsIn("level"); }));
        CHECK(FirstDifference(before->Data(), Script().level->Data()) == "");
    }
    bool PlayLand() override {
        if (Script().level->Data().Done) return false;
        CAPTURE(Data().Occasion);
        for (const double share : {0.1, 0.8}) {
            PlayOn(share);
            if (!Script().level->Data().Done) LeaveAndReturn();
        }
        OnlineTourist::PlayLand();
        const int money = Data().ActivePlayer().Money();
        const CampaignManager& campaigns = *CampaignManager::Instance();
        REQUIRE(Until([&] { return !campaigns.FindFinishedLevel(campaigns.MultiplayerGameID); }));  // it has been sent
        CHECK(Get(MultiplayerCampaign::Instance()->GetOccasionData()).PlayerMoney == money);
        return true;
    }
};

}  // namespace

TEST_CASE("a player alone finds an open campaign on the board, finishes it, and returns to the menu") {
    Restless game;
    game.FindGame();
    const int id = CampaignManager::Instance()->MultiplayerGameID;
    for (int idle = 0; !game.IsIn(SceneSwitcher::MenuSceneName);) {
        idle = game.Act() ? 0 : idle + 1;
        if (idle > 0) {
            game.Hand.Wait(0.2f);
            game.Until([&] { return game.Server.RequestCount == 0; });
        }
        std::string seen;
        if (idle > 200) {
            for (const auto* button : game.GetButtons()) seen += button->GetNode().GetPath() + "\n";
        }
        INFO("levels " << game.Levels << ", last pressed " << game.Last << ", could press:\n" << seen);
        INFO(game.GetLines());
        REQUIRE(game.Lines.empty());
        REQUIRE(idle <= 200);
    }
    CHECK(game.Levels > 9);
    CHECK(game.IsDecided());
    CHECK(game.HasSeenFarewell);
    const auto& ranks = SavefileHelper::Instance()->Progress().MpGameResults[id];
    CHECK(ranks.size() == 4);
}

namespace {

// Simulates a player who borrows as much as possible and spends it on useless things.
struct Spendthrift : OnlineTourist {
    bool DoExtraAction() {  // presses No when the player is asked whether to give up
        return IsIn("town") && Street().guyManager->IsPanelOpen() && PressAny({"cancelButton"});
    }
    bool PlayLand() override {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        if (level.Data().Done) return false;
        while (CanLoan(level.Data(), level.Config())) level.TakeLoan();
        for (int place = 0; level.BuyRig(Fix32(100 * place - 500)); ++place) continue;
        while (level.BuyWagon(Fix32(0))) continue;
        ++Levels;
        PlayLevel(level, *FindPlayStyle("idle"));
        Hand.Wait(1);
        return true;
    }
};

}  // namespace

TEST_CASE("a player in debt beyond the loan limit can still play lands until the bank has been repaid") {
    Spendthrift game;
    game.Open();
    int least = 0;
    for (int idle = 0; !game.IsIn(SceneSwitcher::MenuSceneName);) {
        idle = game.DoExtraAction() || game.Act() ? 0 : idle + 1;
        if (game.IsIn("town")) least = std::min(least, game.Data().ActivePlayer().Money());
        if (idle > 0) {
            game.Hand.Wait(0.2f);
            game.Until([&] { return game.Server.RequestCount == 0; });
        }
        std::string seen;
        for (const auto* button : game.GetButtons()) seen += button->GetNode().GetPath() + "\n";
        INFO("levels " << game.Levels << ", last pressed " << game.Last << ", at least " << least << "\n" << seen);
        INFO(game.GetLines());
        REQUIRE(idle <= 200);
    }
    CHECK(least < -Multiplayer::MpCampaign::LOANUNITS_MAX * 1000);
    CHECK(game.Levels == 3);
    CHECK(game.HasSeenFarewell);
}

namespace {

bool IsRead(Engine::Scene& scene, const std::string& text) {
    const auto labels = scene.GetRoot().GetAllBelow<Engine::Label>();
    return std::ranges::any_of(labels, [&](const Engine::Label* label) {
        return label->GetNode().IsActiveInScene() && label->Text.find(text) != std::string::npos;
    });
}

// Simulates a cheating player: the first level contains money that the server never granted, so the server must refuse
// the result.
struct Doubted : OnlineTourist {
    bool PlayLand() override {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        const int year = Data().Occasion;
        if (!level.Data().Done && Years.empty()) level.CheatMoney(Fix32(5000));
        if (!OnlineTourist::PlayLand()) return false;
        Years.push_back(year);
        return true;
    }
    std::vector<int> Years;
};

}  // namespace

TEST_CASE("a player whose year is refused by the server is told why, and plays it again") {
    Doubted game;
    game.Open();
    bool isTold = false;
    for (int idle = 0; game.Years.size() < 3; ++idle) {
        isTold |= IsRead(game.App.GetOverlay(), Localization::GetString("mp_level_again"));
        if (game.Act()) idle = 0;
        game.Hand.Wait(0.2f);
        game.Until([&] { return game.Server.RequestCount == 0; });
        INFO("last pressed " << game.Last << "\n" << game.GetLines());
        REQUIRE(idle <= 200);
    }
    CHECK(isTold);
    CHECK(game.Years.at(0) == game.Years.at(1));
    CHECK(game.Years.at(2) == game.Years.at(1) + 1);
}

namespace {

// The internal server, which this test can switch off.
struct SwitchedServer : PromptServer {
    using PromptServer::PromptServer;
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        if (IsAway) return call->Answer({.Body = "away", .Failure = Engine::HttpFailure::Lost});
        PromptServer::Send(std::move(call));
    }
    bool IsAway = false;
};

}  // namespace

TEST_CASE("a year that was finished offline is kept, announced as such, and sent automatically") {
    OnlineTourist game;
    auto made = std::make_unique<SwitchedServer>(game.App.Options);
    SwitchedServer& server = *made;
    game.App.Http.SetTransport(InternalServerAddress, std::move(made));
    SkipOnlineIntroduction();
    game.Open();
    const auto playUntil = [&](const auto& isReached) {
        for (int idle = 0; !isReached(); ++idle) {
            if (game.Act()) idle = 0;
            game.Hand.Wait(0.2f);
            INFO("last pressed " << game.Last << "\n" << game.GetLines());
            REQUIRE(idle <= 200);
        }
    };
    playUntil([&] { return game.IsIn("level"); });
    server.IsAway = true;
    bool isTold = false;
    const auto look = [&](const char* text) { return IsRead(game.App.GetOverlay(), Localization::GetString(text)); };
    playUntil([&] {
        isTold |= look("result_kept");
        return game.IsIn(SceneSwitcher::MenuSceneName);
    });
    game.Hand.Wait(3);  // gives the menu time to contact the server, which doesn't answer
    CHECK((isTold || look("result_kept")));
    CHECK_FALSE(look("startup_no_connection"));
    game.PressAny({"okButton"});
    server.IsAway = false;
    const auto hasArrived = [&] {
        game.Hand.Wait(1);
        return game.Get(game.Server.Ask(Endpoints::GetActiveCampaigns)).at(0).PlayerOccasion == 2;
    };
    REQUIRE(game.Until(hasArrived));
    CHECK_FALSE(SavefileHelper::Instance()->LoadMultiplayerCampaign(game.GameID).LevelProgressData);
}

TEST_CASE("a player whose friend gives up their campaign is told in town") {
    OnlineTourist game;
    int bob = 0;
    std::string token;
    game.As("Bob", [&] { bob = game.Server.Session.UserID, token = game.Server.Session.Token; });
    PrivateCampaign wish;
    wish.EnableAI = false;
    game.Get(game.Server.Ask(Endpoints::MakePrivateRoom, {}, wish.ToRequest({bob})));
    game.As("Bob", [&] {
        const int lobby = game.Get(game.Server.Ask(Endpoints::GetRoomInvites)).Lobbies.at(0).ID;
        game.Get(game.Server.Ask(Endpoints::AcceptInvite, {{"lobby", std::to_string(lobby)}}));
    });
    game.Enter();
    const std::string own = std::exchange(game.Server.Session.Token, token);
    const int id = CampaignManager::Instance()->MultiplayerGameID;
    game.Get(game.Server.Ask(Endpoints::LeaveGame, {{"game", std::to_string(id)}}));
    game.Server.Session.Token = own;
    bool isTold = false;
    for (int second = 0; second < 40 && !isTold; ++second) {
        isTold = IsRead(*game.App.FindScene("town"), "has given up");
        game.PressAny({"okButton"});
        game.Hand.Wait(1);
        game.Until([&] { return game.Server.RequestCount == 0; });
    }
    CHECK(isTold);

    // The list of games must say that Bob has given up.
    LobbyGames board;
    board.UserID = game.Server.Session.UserID;
    board.FindFacts = [](const auto&) { return LobbyGames::CampaignFacts{16, "fertile"}; };
    board.Show({}, game.Get(game.Server.Ask(Endpoints::GetActiveCampaigns)), {}, {});
    CHECK(GetSeatName(board.Notes.at(0).Others.at(0)) ==
          Localization::GetString("lobby_seat_left", {"name", Engine::PlainText("Bob")}));
}

}  // namespace Gushmere::Client
