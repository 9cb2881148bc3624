#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Toggle.hpp"
#include "server/store/Database.hpp"
#include "tests/Processor.hpp"
#include "tests/client/menus/OnlineClient.hpp"
#include "tools/gallery/game/menus/FakeChallenges.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Simulated faults of the connection while a score is being sent.
enum class Trouble { None, ReplyIsDropped, ServerIsAway };

class LossyLine : public Engine::HttpTransport {
public:
    LossyLine(std::unique_ptr<Engine::HttpTransport> server, const Trouble& trouble)
        : server(std::move(server)), trouble(trouble) {}

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const bool isScore = call->Request.Method == "POST" && call->Request.Url.ends_with("/challenge/");
        if (!isScore || trouble == Trouble::None) return server->Send(std::move(call));
        if (trouble == Trouble::ServerIsAway)
            return call->Answer({.Body = "no answer", .Failure = Engine::HttpFailure::Refused});
        auto& arrived = dropped.emplace_back(std::make_unique<Dropped>(call->Request, call));
        server->Send(arrived->AtServer);
    }
    void Step() override {
        server->Step();
        std::erase_if(dropped, [](const auto& one) {
            if (one->AtServer->IsWanted()) return false;
            one->AtHome->Answer({.Body = "no answer", .Failure = Engine::HttpFailure::Lost});
            return true;
        });
    }

private:
    struct Dropped {
        Dropped(const Engine::HttpRequest& request, std::shared_ptr<Engine::HttpCall> home)
            : Request(request), AtServer(std::make_shared<Engine::HttpCall>(Request)), AtHome(std::move(home)) {}
        Engine::HttpRequest Request;
        std::shared_ptr<Engine::HttpCall> AtServer, AtHome;
    };
    std::unique_ptr<Engine::HttpTransport> server;
    const Trouble& trouble;
    std::vector<std::unique_ptr<Dropped>> dropped;
};

struct Challenger : OnlineClient {
    void OpenMenu() {
        SceneSwitcher::Instance()->LoadScene("main_menu");
        REQUIRE(Reaches("main_menu"));
    }
    bool IsShown(const std::string& id) {
        try {
            return Hand.Find(id).IsActiveInScene();
        } catch (const std::exception&) {  // Find throws an exception if the element is hidden
            return false;
        }
    }
    bool Shows(const std::string& id) {
        return Until([&] { return IsShown(id); });
    }
    std::string TextOf(const std::string& id) { return Hand.Find(id).Require<Engine::Label>().Text; }
    void Press(const std::string& id) {
        CAPTURE(id);
        CAPTURE(GetLines());
        REQUIRE(Shows(id));
        Hand.Wait(0.6f);
        REQUIRE(Shows(id));  // checked again, since the panel may have been reloaded
        REQUIRE_NOTHROW(Hand.Click(id));
        Hand.Step(2);
    }
    bool HasScore() { return IsShown("yourScoreLabel") && TextOf("yourScoreLabel").starts_with("Your result: "); }
    // Starts the challenge from the menu.
    void BeginChallenge() {
        SavefileHelper::Instance()->Progress().HasCompletedClassicTutorial = true;
        Press("playButton");
        // During the last minutes of a day, the game warns that the challenge is about to end.
        REQUIRE(Until([&] { return App.FindScene("level") || IsShown("okButton"); }));
        if (IsShown("okButton")) Press("okButton");
        REQUIRE(Reaches("level"));
        Hand.Wait(0.5f);
    }
    void EndLevel() {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        level.EndNow();
        while (!level.Data().Done) level.DoTick();
        REQUIRE(Reaches("report/excerpt"));
    }
    Server::Database OpenStore() { return Server::Database("sqlite3:" + (UserFolder / "server/server.db").string()); }
};

}  // namespace

TEST_CASE("the daily challenge: one attempt, the rank in the menu, another player's recording, and back") {
    Challenger game;
    game.OpenMenu();
    game.BeginChallenge();
    game.Hand.Type(Engine::Key::Escape);  // leaves the level without having done anything
    REQUIRE(game.Reaches("main_menu"));
    REQUIRE(game.Shows("playButton/label"));
    CHECK(game.TextOf("playButton/label") == "Dig!");
    game.BeginChallenge();
    // A player who leaves the level can continue it later.
    Level& left = *LevelScript::Of(*game.App.FindScene("level")).level;
    while (left.Data().CurrentTick < 500) left.DoTick();
    REQUIRE(LevelScript::Of(*game.App.FindScene("level")).SaveLevelProgress());
    game.OpenMenu();
    REQUIRE(game.Shows("playButton/label"));
    CHECK(game.TextOf("playButton/label") == "Dig on");
    game.Server.LogOut();
    game.OpenMenu();
    REQUIRE(game.Shows("playButton/label"));
    CHECK(game.TextOf("playButton/label") == "Dig on");
    game.LogIn("Ada");
    game.BeginChallenge();
    CHECK(LevelScript::Of(*game.App.FindScene("level")).level->Data().CurrentTick >= 500);
    game.EndLevel();
    game.Press("leaveButton");
    REQUIRE(game.Reaches("main_menu"));
    REQUIRE(game.Until([&] { return game.HasScore(); }));
    CHECK_FALSE(game.IsShown("playButton"));

    game.LogIn("Boris");  // Boris has a separate attempt
    REQUIRE(game.Shows("playButton"));
    CHECK_FALSE(game.IsShown("highScoreContainer/0/watchReplayButton"));
    game.BeginChallenge();
    game.EndLevel();
    game.Press("leaveButton");
    REQUIRE(game.Shows("highScoreContainer/1/watchReplayButton"));

    // Adds 25 players with better results, so that the player's own result is on the third page.
    const auto challenge = game.Get(game.Server.Ask(Endpoints::GetCurrentChallenge));
    game.OpenStore().Do(
        "INSERT INTO challengescores WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 25) "
        "SELECT i, ?, 900000 + i, 99000, 0, -99000000000000, 0, 0 FROM n",
        challenge.ChallengeID);
    game.Press("leaderboardButton");
    game.Press("myScoreTab");
    REQUIRE(game.Shows("entryContainer/6/replayButton"));
    CHECK(game.Until([&] { return game.TextOf("pageText") == "21–27 of 27"; }));
    game.Press("entryContainer/5/replayButton");
    REQUIRE(game.Reaches("level"));
    CHECK(SceneSwitcher::Instance()->HandOver.ReplayInfo.userName == "Ada");
    SceneSwitcher::Instance()->HandleReplayReturn();
    REQUIRE(game.Reaches("main_menu"));
    REQUIRE(game.Shows("entryContainer/6/replayButton"));
    CHECK(game.Until([&] { return game.TextOf("pageText") == "21–27 of 27"; }));
    CHECK(game.Hand.Find("myScoreTab").Require<Engine::Toggle>().On);

    // Watches a recording from a player's profile that is open over the list. Afterwards, the profile must be open
    // again.
    game.Press("entryContainer/5/profile");
    game.Press("weeklyEntries/0/replay");
    REQUIRE(game.Reaches("level"));
    SceneSwitcher::Instance()->HandleReplayReturn();
    REQUIRE(game.Reaches("main_menu"));
    REQUIRE(game.Shows("profilePage/usernameText"));
    CHECK(game.TextOf("profilePage/usernameText") == "Ada");
    game.Press("closeProfile");
    CHECK(game.Until([&] { return game.TextOf("pageText") == "21–27 of 27"; }));
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(2);
    CHECK(game.IsShown("challengePanel"));
    CHECK(game.GetLines() == "");
}

TEST_CASE("a challenge's score arrives once, despite connection errors") {
    for (const std::string_view trouble : {"reply dropped", "server away", "login expired", "game killed"}) {
        CAPTURE(trouble);
        namespace fs = std::filesystem;
        Trouble line = Trouble::None;
        fs::path kept;
        {
            Challenger game;
            auto server = std::make_unique<PromptServer>(game.App.Options);
            game.App.Http.SetTransport(Gushmere::Server::InsideAddress,
                                       std::make_unique<LossyLine>(std::move(server), line));
            game.OpenMenu();
            game.BeginChallenge();
            if (trouble == "reply dropped") line = Trouble::ReplyIsDropped;
            if (trouble == "server away" || trouble == "game killed") line = Trouble::ServerIsAway;
            if (trouble == "login expired") {
                game.KeepPublisherLogin("Ada");  // renewing the login must give the same user
                game.Server.Session.Token = "expired";
            }
            game.EndLevel();
            game.Settle();
            if (trouble == "game killed") {
                // Disconnects the internal server first, because its files are only complete once it has closed.
                game.App.Http.SetTransport(Gushmere::Server::InsideAddress,
                                           std::make_unique<Gallery::FakeServer>(Gushmere::Server::InsideAddress));
                REQUIRE(SavefileHelper::Instance()->LoadChallengeSubmission());
                REQUIRE(SavefileHelper::Instance()->FinishWriting());
                kept = fs::path(game.UserFolder).concat("-kept");
                fs::copy(game.UserFolder, kept, fs::copy_options::recursive);
            } else {
                game.Press("leaveButton");
                REQUIRE(game.Shows("yourScoreLabel"));
                CHECK_FALSE(game.IsShown("playButton"));
                line = Trouble::None;
                REQUIRE(game.Until(
                    [&] { return game.HasScore() && !SavefileHelper::Instance()->LoadChallengeSubmission(); }));
                CHECK(game.OpenStore().Number("SELECT COUNT(*) FROM challengescores") == 1);
            }
        }
        if (kept.empty()) continue;
        Game::KeptFolder = kept;
        Challenger again;
        Game::KeptFolder.clear();
        again.OpenMenu();
        const bool arrives = again.Until([&] { return again.HasScore(); });
        CAPTURE(again.IsShown("playButton"));
        CAPTURE(again.GetLines());
        REQUIRE(arrives);
        CHECK_FALSE(SavefileHelper::Instance()->LoadChallengeSubmission());
        CHECK(again.OpenStore().Number("SELECT COUNT(*) FROM challengescores") == 1);
    }
}

TEST_CASE("a score that the server refuses permanently is deleted, and the player is told why") {
    Challenger game;
    auto& server = Gallery::FakeServer::Open(game.App, {});
    Gallery::FakeChallenge{}.Tell(server);
    SavefileHelper& saves = *SavefileHelper::Instance();
    ChallengeSubmission score{
        .ChallengeID = 6, .Profit = 900, .ReplayVersion = Level::LATEST_REPLAY_VERSION, .ReplayCommands = {}};
    REQUIRE((saves.SaveChallengeSubmission(score) && saves.FinishWriting()));
    server["/challenge/"] = {"challenge_is_over", 400};
    game.OpenMenu();
    game.Hand.Wait(1);
    CHECK_FALSE(saves.LoadChallengeSubmission());  // yesterday's result is deleted, because its challenge is over
    CHECK(game.TextOf("noHeaderBodyText").find("over") != std::string::npos);
    game.Press("okButton");
    score.ChallengeID = 7;
    REQUIRE((saves.SaveChallengeSubmission(score) && saves.FinishWriting()));
    server["/challenge/"] = {"", 503};
    game.OpenMenu();
    game.Hand.Wait(1);
    CHECK(saves.LoadChallengeSubmission());
    CHECK_FALSE(game.IsShown("playButton"));
    // The game repeats the failed request after 2, 4, 8, 16, 32, 60 and 60 seconds.
    const int before = server["/challenge/"].TimesAsked;
    game.Hand.Wait(200);
    CHECK(server["/challenge/"].TimesAsked - before == 7);
    server["/challenge/"] = {"challenge_is_over", 400};
    game.Hand.Wait(61);
    CHECK_FALSE(saves.LoadChallengeSubmission());
    CHECK(game.TextOf("noHeaderBodyText").find("over") != std::string::npos);
}

TEST_CASE("while the server is away, the panel says that the player's only attempt is safe") {
    for (const bool hasPlayed : {false, true}) {
        Challenger game;
        Gallery::FakeServer::Open(game.App, {});
        SavefileHelper& saves = *SavefileHelper::Instance();
        if (hasPlayed) {
            REQUIRE(saves.SaveChallengeSubmission(
                {.ChallengeID = 7, .ReplayVersion = Level::LATEST_REPLAY_VERSION, .ReplayCommands = {}}));
            REQUIRE(saves.FinishWriting());
        }
        game.OpenMenu();
        game.Hand.Wait(1);
        CHECK(game.TextOf("message") == Localization::GetString(hasPlayed ? "result_kept" : "no_connection"));
    }
}

TEST_CASE("the panel's texts for the remaining time") {
    ClientGame game;
    constexpr std::pair<int64_t, const char*> Cases[]{{90 * 60, "Ends in 1 hour 30 minutes"},
                                                      {2 * 86400 + 15 * 60, "Ends in 2 days"},
                                                      {86400 + 3600, "Ends in 1 day 1 hour"},
                                                      {3605, "Ends in 1 hour"},
                                                      {61, "Ends in 1 minute 1 second"},
                                                      {45, "Ends in 45 seconds"},
                                                      {0, ""},
                                                      {-5, ""}};
    for (const auto& [seconds, text] : Cases) CHECK(FormatTimeLeft(seconds) == text);
    CHECK(FormatChallengeScore("deepmode", 5000, 9999) == "999 m");
    CHECK(FormatChallengeScore("deepmode", 5000, 10000) == "¥5'000");
}

TEST_CASE("when a challenge ends the panel requests the next one, and its title changes") {
    Challenger game;
    auto& server = Gallery::FakeServer::Open(game.App, {});
    Gallery::FakeChallenge{.Hours = 48}.Tell(server);
    auto ending = FromJson<Models::GetChallengeInfo>(server["/challenge/current"].Body);
    ending.StartDate -= ending.EndDate - DateTime::Now().Ticks;
    ending.EndDate = DateTime::Now().Ticks;
    server["/challenge/current"] = {ToJson(ending)};
    game.OpenMenu();
    game.Hand.Wait(1);
    CHECK(game.TextOf("titleLocalizer") == "Weekend challenge");
    CHECK(game.TextOf("timeLeftLabel") == "");
    Gallery::FakeChallenge{}.Tell(server);
    game.Hand.Wait(61);
    CHECK(game.TextOf("titleLocalizer") == "Challenge of the day");
    CHECK(game.TextOf("timeLeftLabel").starts_with("Ends in 7 hours"));
}

TEST_CASE("the board continues after a failed request, and shows the newest challenge if the page is gone") {
    Challenger game;
    auto& server = Gallery::FakeServer::Open(game.App, {});
    Gallery::FakeChallenge{.Count = 25}.Tell(server);
    auto& place = SceneSwitcher::Instance()->HandOver.PreReplayMenuState;
    place = PreReplayMenuState::LeaderBoardMenuState(LeaderBoardTab::TOP_SCORE, 1, 70);
    SceneSwitcher::Instance()->MenuState = MenuState::CHALLENGE;
    game.OpenMenu();
    game.Hand.Wait(1);
    CHECK_FALSE(place);
    CHECK(game.Until([&] { return game.TextOf("pageText") == "1–10 of 25"; }));
    // Recordings are hidden until the player has made an attempt.
    CHECK_FALSE(game.IsShown("entryContainer/0/replayButton"));
    // Closes and reopens the leaderboard. If one of its requests for older challenges fails, the leaderboard must
    // repeat it.
    game.Hand.Type(Engine::Key::Escape);
    game.Press("leaderboardButton");
    const std::string more = server["/challenge/?"].Body;
    server["/challenge/?"] = {"", 503};
    for (int i = 0; i < 7; ++i) game.Press("leftButtonChallenge");
    server["/challenge/?"] = {more};
    game.Press("leftButtonChallenge");
    game.Hand.Wait(1);
    game.Press("leftButtonChallenge");
    CHECK(game.IsShown("leftButtonChallenge"));
}

TEST_CASE("a page of a board with 100,000 scores comes within 50 ms from the internal server") {
    Challenger game;
    game.OpenMenu();
    REQUIRE(game.Shows("playButton"));
    const auto challenge = game.Get(game.Server.Ask(Endpoints::GetCurrentChallenge));
    const std::string id = std::to_string(challenge.ChallengeID), user = std::to_string(game.Server.Session.UserID);
    const auto insert = [&](int count, int firstUser, int place) {
        game.OpenStore().Do(
            "INSERT INTO challengescores WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) "
            "SELECT ? + i, ?, ? + i, 5000, 0, ? - i, i, 0 FROM n",
            count, firstUser, challenge.ChallengeID, firstUser, place);
    };
    insert(100000, 1000000, -5000);
    insert(1, game.Server.Session.UserID - 1, -55000);

    const auto measure = [&](const char* what, const auto& ask) {
        double best = 1000;
        for (int i = 0; i < 5; ++i) {
            const double start = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
            game.Get(ask());
            best = std::min(best, (ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - start) * 1000);
        }
        MESSAGE(what, ": ", best, " ms");
        CHECK(best < 50);
    };
    const auto page = [&](const char* offset) {
        return Multiplayer::Parameters{{"challenge", id}, {"offset", offset}, {"limit", "10"}};
    };
    measure("the first page", [&] { return game.Server.Ask(Endpoints::GetTopScores, page("0")); });
    measure("the last page", [&] { return game.Server.Ask(Endpoints::GetTopScores, page("99990")); });
    measure("one's own page", [&] { return game.Server.Ask(Endpoints::GetMyNearScores, page("-1")); });
    measure("their number", [&] { return game.Server.Ask(Endpoints::GetTopScoresNumRows, page("0")); });
    measure("one's rank", [&] {
        return game.Server.Ask(Endpoints::GetChallengeScore, {{"userid", user}, {"challengeid", id}});
    });
    measure("the menu", [&] { return game.Server.Ask(Endpoints::GetCurrentChallenge); });
}

TEST_CASE("a score that arrives during the panel's request is included") {
    Challenger game;
    auto& server = Gallery::FakeServer::Open(game.App, {});
    SavefileHelper& saves = *SavefileHelper::Instance();
    const ChallengeSubmission score{
        .ChallengeID = 7, .Profit = 900, .ReplayVersion = Level::LATEST_REPLAY_VERSION, .ReplayCommands = {}};
    REQUIRE(saves.SaveChallengeSubmission(score));
    // Simulates a score that arrives between two requests: the list of scores doesn't contain it yet, but the player's
    // rank already includes it.
    Gallery::FakeChallenge{.Count = 1, .OwnRank = 2}.Tell(server);
    server["/challenge/score"].IsLate = true;
    game.OpenMenu();
    game.Hand.Wait(0.5f);
    saves.DeleteChallengeSubmission();
    Gallery::FakeChallenge{.Count = 2, .OwnRank = 2}.Tell(server);
    game.Hand.Wait(0.5f);
    CHECK(game.IsShown("highScoreContainer/1/watchReplayButton"));

    // The player's score is saved while the panel waits before repeating a failed request.
    REQUIRE(saves.SaveChallengeSubmission(score));
    Gallery::FakeChallenge{.Count = 1}.Tell(server);
    server["/challenge/"] = {"", 503};
    game.OpenMenu();
    game.Hand.Wait(0.5f);
    CHECK(game.TextOf("yourScoreLabel").find("on its way") != std::string::npos);
    Gallery::FakeChallenge{.Count = 1, .OwnRank = 1}.Tell(server);
    server["/challenge/"] = {""};
    CHECK(game.Until([&] { return game.HasScore(); }));
}

TEST_CASE("a player who begins a challenge shortly before its end is warned") {
    Challenger game;
    game.OpenMenu();
    REQUIRE(game.Shows("playButton"));
    game.OpenStore().Do("UPDATE challenges SET EndDate = ?", DateTime::Now().Ticks + 240 * DateTime::TicksPerSecond);
    game.OpenMenu();
    SavefileHelper::Instance()->Progress().HasCompletedClassicTutorial = true;
    game.Press("playButton");
    REQUIRE(game.Shows("noHeaderBodyText"));
    CHECK(game.TextOf("noHeaderBodyText").starts_with("Ends in "));
    game.Press("cancelButton");
    CHECK(game.IsShown("playButton"));
    game.Press("playButton");
    game.Press("okButton");
    CHECK(game.Reaches("level"));
}

TEST_CASE("an administrator watches recordings, writes notes and bans cheaters, without an attempt of their own") {
    Challenger game;
    game.OpenMenu();
    game.BeginChallenge();
    game.EndLevel();
    game.Press("leaveButton");
    REQUIRE(game.Until([&] { return game.HasScore(); }));
    game.LogIn("Boris");
    game.OpenStore().Do("UPDATE users SET Administrator = 1 WHERE Name = 'Boris'");
    game.LogIn("Boris");
    game.Server.SetAdminMode(true);
    const int64_t score = game.OpenStore().Number("SELECT ID FROM challengescores");
    const auto enter = [&](const char* button) {
        game.Press(button);
        REQUIRE(game.Shows("inputField"));
        game.Hand.Type(std::to_string(score));
        game.Press("okButton");
    };
    game.Press("leaderboardButton");
    enter("saveReplay");
    const auto written = game.UserFolder / "challengereplays" / (std::to_string(score) + ".txt");
    CHECK(game.Until([&] { return std::filesystem::exists(written); }));
    enter("loadReplay");
    REQUIRE(game.Reaches("level"));
    SceneSwitcher::Instance()->CloseExcerpt();
    REQUIRE(game.Reaches("main_menu"));

    game.OpenStore().Do(
        "INSERT INTO challenges SELECT 7, StartDate - 864000000000, StartDate, Province, Campaign, Level FROM "
        "challenges ORDER BY StartDate LIMIT 1");
    game.Press("leaderboardButton");
    game.Press("leftButtonChallenge");
    CHECK(game.Until([&] { return game.TextOf("noScoreText") == "Nobody has played this one."; }));
    game.Press("rightButtonChallenge");
    REQUIRE(game.Shows("entryContainer/0/replayButton"));
    const auto requestAgain = [&] {  // the administrator's switches take effect with the next request
        game.Press("leftButtonChallenge");
        game.Press("rightButtonChallenge");
        REQUIRE(game.Shows("entryContainer/0/banButton"));
    };
    game.Press("showBanButtons");
    requestAgain();
    game.Press("entryContainer/0/banButton");
    game.Press("cancelButton");  // this button deletes only the score
    game.Press("okButton");
    CHECK(game.Until([&] { return game.TextOf("noScoreText").starts_with("Nobody"); }));
    game.Press("showBannedScoresOnly");
    requestAgain();
    game.Press("entryContainer/0/banButton");
    game.Press("okButton");  // this button bans the player as well as the score
    REQUIRE(game.Until([&] { return game.OpenStore().Number("SELECT COUNT(*) FROM users WHERE Blocked") == 1; }));
    CHECK(game.GetLines() == "");
}
