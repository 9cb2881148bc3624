#include <time.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "client/level/CameraController.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/text/Label.hpp"
#include "engine/text/RichText.hpp"
#include "tests/client/LevelGame.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Ended : LevelGame {
    Ended() { Scenes.HandOver.LevelGenInput = SomeLand(); }
    void Answer(int status) {
        Said = {.Status = status};
        StepAndSave(3);
    }
    void Play() {
        OpenLevel();
        TheLevel().BuyRig(Fix32(0));
        Hand.Step(20);
    }

    SavefileHelper& Saves = *SavefileHelper::Instance();
    Gallery::FakeServer::Answer& Said = Gallery::FakeServer::Open(App, {{"/", {.IsLate = true}}})["/"];
};

}  // namespace

TEST_CASE("Each kind of level has its own save, which is deleted when the result has been recorded") {
    using enum SingleGameSaveType;
    for (const GameType kind : {GameType::SingleGame, GameType::Challenge, GameType::Drillfest, GameType::OnlineGame}) {
        CAPTURE(static_cast<int>(kind));
        const SingleGameSaveType type = GameKind{kind}.GetSaveType();
        Ended game;
        game.Scenes.HandOver.Kind = {.Type = kind, .ChallengeID = 12};
        game.Play();
        game.App.Screen.HasFocus = false;
        game.Hand.Step();
        for (const SingleGameSaveType slot : {SingleGame, WeeklyChallenge, DrillfestChallenge, MultiplayerSingleGame})
            CHECK(game.Saves.SingleGameSaveExists(slot) == (slot == type));
        game.Scenes.HandOver.Kind.ChallengeID = 13;  // as if the menu already showed the next challenge
        game.EndLevel();
        CHECK(game.Saves.SingleGameSaveExists(type) == (type == MultiplayerSingleGame));
        const auto submission = game.Saves.LoadChallengeSubmission();
        REQUIRE(submission.has_value() == (type == WeeklyChallenge));
        if (submission) {
            CHECK(submission->ChallengeID == 12);
            CHECK(submission->Profit == -300);
            CHECK(submission->ReplayCommands.size() >= 2);
        }
        const auto& scores = game.Saves.DrillfestScores().SeedScores;
        REQUIRE(scores.size() == (type == DrillfestChallenge ? 1 : 0));
        if (!scores.empty()) CHECK((scores[0].Seed == 7 && scores[0].Score == -300));
        game.Hand.Step(5);
        CHECK_FALSE(game.Scenes.HandOver.Town.HasPlayed);  // levels outside a campaign don't end a campaign's year
    }
}

TEST_CASE("Watching a year without any commands doesn't change the player's own unfinished level") {
    for (const GameType type : {GameType::Challenge, GameType::OnlineGame, GameType::OnlineCampaign}) {
        CAPTURE(static_cast<int>(type));
        Ended game;
        const GameKind own{type == GameType::OnlineCampaign ? GameType::Challenge : type};
        game.Scenes.HandOver.Kind = own;
        game.Play();
        game.Scenes.LoadMenu(MenuState::START);
        game.Hand.Step(3);
        const auto find = [&] { return game.Saves.LoadSingleGameSave(own.GetSaveType())->LevelProgressData.value(); };
        const int tick = find().LastTick;
        const auto info = type == GameType::Challenge    ? ReplayInfo::CreateChallengeInfo("Bo", {}, {})
                          : type == GameType::OnlineGame ? ReplayInfo::CreateMPSingleLevelInfo("Bo")
                                                         : ReplayInfo::CreateMultiplayerInfo("Bo", 3);
        game.Scenes.LoadReplay({Level::LATEST_REPLAY_VERSION, {}, 0, info},
                               {LevelGame::SomeLand(), GetUsualRules(false), "", ""});
        game.Hand.Step(5);
        REQUIRE(game.App.FindScene("level"));
        CHECK(game.Script().IsReplay());
        CHECK_FALSE(game.App.FindScene("level")->Find("hud/buying")->IsActive());
        game.EndLevel();
        game.Hand.Step(5);
        CHECK(game.App.FindScene("report/excerpt"));
        CHECK(find().LastTick == tick);
        CHECK_FALSE(find().IsFinishedLevel);
        CHECK_FALSE(game.Saves.LoadChallengeSubmission());
        CHECK_FALSE(game.Scenes.HandOver.Town.HasPlayed);
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("A finished level whose result isn't recorded yet finishes again when it is resumed") {
    Ended game;
    game.Scenes.HandOver.Kind = {GameType::OnlineGame};
    game.Play();
    game.EndLevel();
    game.Hand.Step(5);
    const auto save = game.Saves.LoadSingleGameSave(SingleGameSaveType::MultiplayerSingleGame);
    REQUIRE(save);
    CHECK(save->LevelProgressData->IsFinishedLevel);
    CHECK(save->LevelProgressData->Score == -300);
    REQUIRE(game.Scenes.ContinueSingleGame({GameType::OnlineGame}));
    game.Hand.Wait(1);
    CHECK(game.App.FindScene("report/excerpt"));
    CHECK(game.Scenes.LevelStats->CalcMoneyEarned() == -300);
}

TEST_CASE("A player who returns during the end animation can't zoom any more") {
    Ended game;
    game.Scenes.HandOver.Kind = {GameType::SingleGame};
    game.Play();
    game.TheLevel().EndNow();
    game.Hand.Step(20);
    game.Scene->Close();
    game.Hand.Step(2);
    REQUIRE(game.Scenes.ContinueSingleGame());
    game.Hand.Step(20);
    REQUIRE_FALSE(game.Data().Done);
    CHECK_FALSE(CameraController::Of(*game.App.FindScene("level")).allowZoom);
}

TEST_CASE("A watched replay plays as recorded, doesn't change saves, and leads back") {
    Ended game;
    game.Play();
    game.TheLevel().EndNow();
    const std::vector<LevelCommand> commands = game.TheLevel().Replay->Commands;
    game.Scenes.HandOver.LevelConfig = game.TheLevel().Config();
    const auto left = game.App.FindScene("level");
    LevelScript::Of(*left).SaveLevelProgress();
    left->Close();
    game.Hand.Step(2);

    game.Scenes.HandOver.Watch(commands, Level::LATEST_REPLAY_VERSION);
    game.Scenes.HandOver.ReplayInfo = ReplayInfo::CreateMultiplayerInfo("Anna", 3);
    game.Scenes.LoadLevel();
    game.Hand.Wait(1);
    CHECK(game.Hand.Find("usernameText").Require<Engine::Label>().Text == "Player: " + Engine::PlainText("Anna"));
    CHECK_FALSE(game.App.FindScene("level")->Find("hud/buying")->IsActive());
    CHECK(game.TheLevel().Data().Rigs.Count() == 1);
    LevelScript::Of(*game.App.FindScene("level")).SkipTo(game.TheLevel().Data().CurrentTick + 10);
    for (int i = 0; i < 60 * 60 && game.App.FindScene("level"); ++i) game.Hand.Step();
    REQUIRE(game.App.FindScene("report/excerpt"));
    CHECK(game.Scenes.LevelStats->CalcMoneyEarned() == -300);
    CHECK(game.Saves.SingleGameSaveExists(SingleGameSaveType::SingleGame));
    game.Hand.Step();
    game.Hand.Click("leaveButton");
    game.Hand.Step(3);
    CHECK(game.App.FindScene("main_menu"));
    CHECK(game.Saves.SingleGameSaveExists(SingleGameSaveType::SingleGame));
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("An invalid replay stays behind a message, and leads to the menu when that is closed") {
    Ended game;
    game.Play();
    game.Scenes.HandOver.Watch(game.TheLevel().Replay->Commands, Level::LATEST_REPLAY_VERSION);
    game.Scenes.HandOver.LevelConfig = game.TheLevel().Config();
    game.Scenes.HandOver.LevelGenInput->RockAmount = 1000000000;
    game.Scenes.LoadLevel();
    game.Hand.Wait(1);
    CHECK_FALSE(game.App.FindScene("main_menu"));
    CHECK(game.TakeLines("The replay can't be shown") == 1);
    game.Hand.Click("okButton");
    game.Hand.Wait(1);
    CHECK(game.App.FindScene("main_menu"));
}

TEST_CASE("A server's late answer affects only the result that it belongs to") {
    struct {
        const char* Name;
        bool IsAccepted, IsLate;  // IsLate: the answer arrives when the player is already in another match
    } const cases[] = {{"accepted", true, false},
                       {"refused", false, false},
                       {"accepted late", true, true},
                       {"refused late", false, true}};
    for (const auto& [name, isAccepted, isLate] : cases) {
        CAPTURE(name);
        Ended game;
        game.Scenes.HandOver.Kind = {.Type = GameType::OnlineGame, .Match = {4, ""}};
        game.Play();
        game.EndLevel();
        game.Hand.Step(5);
        CHECK(game.App.FindScene("report/excerpt"));
        if (isLate) {
            game.Scenes.HandOver.Kind.Match.ID = 5;
            game.Play();
        }
        game.Answer(isAccepted ? 200 : 500);
        CHECK(game.Saves.SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, 4) == !isAccepted);
        CHECK(game.Saves.SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, 5) == isLate);
        CHECK(static_cast<bool>(game.App.FindScene("report/excerpt")) == (isAccepted && !isLate));
        CHECK(static_cast<bool>(game.App.FindScene("level")) == isLate);
        CHECK(game.TakeLines("A result waits for its server") == (isAccepted ? 0 : 1));
        game.TakeLines("A list of games");  // requested by the menu that opens after a failure
    }
}

TEST_CASE("An online level is saved for its own match, even if the next match is open") {
    Ended game;
    game.Scenes.HandOver.Kind = {.Type = GameType::OnlineGame, .Match = {4, ""}};
    game.Play();
    game.Scenes.HandOver.Kind.Match.ID = 5;
    game.Scenes.LoadMenu(MenuState::MULTIPLAYER);
    game.Hand.Step();
    CHECK_FALSE(game.Saves.SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, 5));
    CHECK(game.Saves.SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, 4));
}

TEST_CASE("A refusal during the last screenshot leads to the menu, without a report") {
    Ended game;
    game.Scenes.HandOver.Kind = {GameType::OnlineGame};
    game.Play();
    game.EndLevel();
    game.Hand.Step();
    game.Answer(500);
    game.Hand.Step(5);
    CHECK_FALSE(game.App.FindScene("report/excerpt"));
}

TEST_CASE("A challenge's score is kept until its server has accepted it") {
    Ended game;
    game.Scenes.HandOver.Kind = {.Type = GameType::Challenge, .ChallengeID = 12};
    game.Play();
    game.EndLevel();
    REQUIRE(game.Saves.LoadChallengeSubmission());
    SUBCASE("accepted") {
        game.Answer(200);
        CHECK_FALSE(game.Saves.LoadChallengeSubmission());
    }
    SUBCASE("refused") {
        game.Answer(500);
        CHECK(game.Saves.LoadChallengeSubmission());
    }
    SUBCASE("accepted while the next score is already waiting") {
        game.Saves.SaveChallengeSubmission({.ChallengeID = 13});
        game.Answer(200);
        CHECK(game.Saves.LoadChallengeSubmission());
    }
}

// Skipped by default. Run this test with --no-skip. It only measures processor time, without the work of the graphics
// driver.
TEST_CASE("The screenshot at a level's end doesn't delay a frame" * doctest::skip()) {
    LevelGame game("english", true);
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.App.Renderer.LoadsInBackground = true;
    const auto now = [] {
        timespec time{};
        ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1000 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    const auto play = [&](const char* what) {
        double longest = 0;
        for (int i = 0; i < 120; ++i) {
            const double start = now();
            game.App.Step(1 / 60.f);
            longest = std::max(longest, now() - start);
            if (now() - start > 15) MESSAGE(what << ", frame " << i << ": " << now() - start << " ms");
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return longest;
    };
    play("opened");
    const double usual = play("played");
    game.EndLevel();
    const double last = play("ended");
    MESSAGE("longest frame: " << usual << " ms before, " << last << " ms at the end");
    CHECK(game.App.FindScene("level") == nullptr);
    CHECK(last < usual + 50);
}
