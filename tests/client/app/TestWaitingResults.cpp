#include <fmt/format.h>

#include <filesystem>
#include <map>
#include <random>
#include <set>
#include <tuple>

#include "base/Binary.hpp"
#include "base/Keys.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/Sites.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"
#include "tests/FullDisk.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

using Kind = WaitingResults::Kind;

enum class Trouble {
    None,
    ServerIsAway,
    AnswerIsLost,
    BadRequestPage,
    NotFoundPage,
    LoginPage,
    AnswersLate,
    SeatIsLost
};

// A simulated server behind a proxy. Records the results that it receives.
struct Server {
    std::string Address;
    std::map<std::string, std::set<std::string>> Booked{};  // results by player and game
    Trouble Line = Trouble::None;
    std::string Reason{};  // why the server refuses all results; empty if it accepts them
};

class Proxy : public Engine::HttpTransport {
public:
    explicit Proxy(Server& server) : server(server) {}
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        calls.push_back({std::move(call), server.Line == Trouble::AnswersLate ? 200 : 1});
    }
    void Step() override {
        std::erase_if(calls, [this](Waiting& one) {
            if (--one.Steps > 0) return !one.Call->IsWanted();
            one.Call->Answer(Answer(one.Call->Request));
            return true;
        });
    }

private:
    Engine::HttpResponse Answer(const Engine::HttpRequest& request) {
        const std::string page = "<html>Who are you?</html>", path = request.Url.substr(server.Address.size());
        if (request.Method == "GET") return {.Status = 200, .Body = Tell(path)};
        switch (server.Line) {
            case Trouble::ServerIsAway:
                return {.Body = "away", .Failure = Engine::HttpFailure::NotSent};
            case Trouble::BadRequestPage:
                return {.Status = 400, .Body = page};
            case Trouble::NotFoundPage:
                return {.Status = 404, .Body = page};
            case Trouble::SeatIsLost:
                return {.Status = 404, .Body = ""};
            case Trouble::LoginPage:
                return {.Status = 200, .Body = page};
            default:
                break;
        }
        if (!server.Reason.empty()) return {.Status = 400, .Body = server.Reason};
        for (const auto& [name, value] : request.Headers) {
            if (name == "Authorization") server.Booked[value + path].insert(request.Body);
        }
        if (server.Line == Trouble::AnswerIsLost) return {.Body = "lost", .Failure = Engine::HttpFailure::Lost};
        return {.Status = 200, .Body = ""};
    }
    std::string Tell(const std::string& path) const {
        const bool hasSeats = server.Line != Trouble::SeatIsLost;
        if (path == "/matchmaking/games" && hasSeats) return R"([{"ID":1},{"ID":2},{"ID":3}])";
        if (path == "/matchmaking/singlegames" && hasSeats) return R"([{"MatchID":1},{"MatchID":2},{"MatchID":3}])";
        if (!path.starts_with("/halvane")) return path.starts_with("/version") ? "{}" : "[]";
        const Base::SigningKey key(server.Address);
        const std::string signature =
            key.Sign(Multiplayer::MakeLoginText(Multiplayer::NormalizeAddress(server.Address), "who?"));
        return ToJson(Models::LoginQuestion{key.Public, "who?", signature});
    }
    struct Waiting {
        std::shared_ptr<Engine::HttpCall> Call;
        int Steps;
    };
    Server& server;
    std::vector<Waiting> calls;
};

struct Account {
    Server* At;
    int ID;
    std::string GetToken() const {
        const std::string claims = fmt::format(R"({{"exp":4000000000,"user":"{}"}})", ID);
        return "a." + Base::ToBase64({reinterpret_cast<const uint8_t*>(claims.data()), claims.size()}) + ".b";
    }
};

struct Guest : ClientGame {
    explicit Guest(std::vector<Server>& servers) {
        for (Server& server : servers) App.Http.SetTransport(server.Address, std::make_unique<Proxy>(server));
        App.OpenEmptyScene(SceneNames::MenuSceneName);
    }
    void LogIn(const Account& player) {
        MultiplayerManager& online = *MultiplayerManager::Instance();
        online.LogOut();
        online.SetBaseURL(player.At->Address);
        const Trouble line = std::exchange(player.At->Line, Trouble::None);
        const auto version = online.Ask(Endpoints::GetLatestGameVersion, {{"platform", "0"}});
        while (!version.IsSettled()) Hand.Step();
        player.At->Line = line;
        Saves.SetUserID(player.ID);  // simulates a change of the account
        online.SetSession({player.GetToken(), "Ada", player.ID, false, "", false});
    }
    // Finishes a level as the game does: saves the result, then sends it.
    void Finish(Kind kind, int game, int score) {
        LevelProgressData level;
        level.IsFinishedLevel = true;
        level.ReplayVersion = Level::LATEST_REPLAY_VERSION;
        level.Origin = PackOrigin({});
        level.Score = score;
        level.Occasion = 3;
        const ChallengeSubmission challenge{
            .ChallengeID = game, .Profit = score, .ReplayVersion = level.ReplayVersion, .ReplayCommands = {}};
        for (int i = 0; i < 2 && kind == Kind::Match; ++i) {  // the level's end and its report both save the result
            Saves.SaveSingleGameSave({SingleGameSaveType::MultiplayerSingleGame, {}, level}, game);
        }
        if (kind == Kind::Challenge) Saves.SaveChallengeSubmission(challenge);
        if (kind == Kind::CampaignYear) {
            CampaignSave save;
            save.LevelProgressData = level;
            Saves.SaveMultiplayerCampaign(save, game, false);
        }
        const auto sent = kind == Kind::Challenge ? Results().Send({kind, game}, challenge)
                                                  : Results().Send({kind, game, GetServer()}, level);
        sent.Catch(Engine::NoOwner, [](const std::exception&) {});
    }
    // Requests the list of matches, as the leaderboards do every few seconds.
    void RequestMatchList() {
        std::vector<Models::SingleGameInfo> matches(3);
        std::vector<Models::ActiveCampaign> campaigns(3);
        for (int i = 0; i < 3; ++i) {
            matches[i].MatchID = campaigns[i].ID = i + 1;
            matches[i].ServerAddress = campaigns[i].CampaignServerUrl = GetServer();
            campaigns[i].PlayerStatuses.emplace_back().UserID = MultiplayerManager::Instance()->Session.UserID;
        }
        Results().SendListed(matches);
        Results().SendListed(campaigns);
        Results().SendChallenge();
    }
    bool IsWaiting(Kind kind, int game) {
        if (kind == Kind::Challenge) return WaitingResults::IsChallengeWaiting(game);
        if (kind == Kind::Match) return WaitingResults::FindMatch(game).has_value();
        return CampaignManager::Instance()->FindFinishedLevel(game).has_value();
    }
    static std::string GetServer() { return MultiplayerManager::Instance()->BaseURL; }
    static WaitingResults& Results() { return *WaitingResults::Instance(); }
    SavefileHelper& Saves = *SavefileHelper::Instance();
    // Waits for the disk in each frame, because the simulated seconds pass faster than real ones.
    Base::Subscription Writing = App.FrameBegan.Subscribe([this](auto&, float) { Saves.FinishWriting(); });
};

constexpr Kind Kinds[]{Kind::Challenge, Kind::Match, Kind::CampaignYear};

}  // namespace

TEST_CASE("A waiting result is only deleted for a reason that the game's server names") {
    struct Case {
        const char* Name;
        Trouble Line;
        std::string Reason;
        bool Waits;
    };
    const Case cases[] = {{"booked", Trouble::None, "", false},
                          {"refused", Trouble::None, "level_not_accepted", false},
                          {"a request that the server doesn't understand", Trouble::None, "bad_request", true},
                          {"a game that its host can repair", Trouble::None, "game_is_damaged", true},
                          {"an unknown reason", Trouble::None, "because", true},
                          {"a proxy's error page with status 400", Trouble::BadRequestPage, "", true},
                          {"a proxy's error page with status 404", Trouble::NotFoundPage, "", true},
                          {"a network's login page", Trouble::LoginPage, "", true}};
    for (const Kind kind : Kinds) {
        for (const auto& [name, line, reason, waits] : cases) {
            CAPTURE(static_cast<int>(kind));
            CAPTURE(name);
            std::vector<Server> servers{{"https://one.example", {}, line, reason}};
            Guest game(servers);
            game.LogIn({&servers[0], 7});
            game.Finish(kind, 2, 100);
            game.Hand.Wait(1);
            CHECK(game.IsWaiting(kind, 2) == waits);
            // A refused match can be played again from the start.
            if (kind == Kind::Match)
                CHECK(game.Saves.SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, 2) == waits);
            const bool isTold = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == 1;
            CHECK(isTold == (reason == "level_not_accepted"));
            servers[0] = {"https://one.example"};
            game.Hand.Wait(3);  // enough time for the game to send the saved result by itself
            CHECK_FALSE(game.IsWaiting(kind, 2));
        }
    }
}

TEST_CASE("A player who has lost the seat is told so once, and the result isn't sent again") {
    for (const auto& [kind, text] :
         {std::pair(Kind::Match, "singlegame_time_is_up"), std::pair(Kind::CampaignYear, "mp_seat_lost")}) {
        std::vector<Server> servers{{"https://one.example", {}, Trouble::SeatIsLost}};
        Guest game(servers);
        game.LogIn({&servers[0], 7});
        game.Finish(kind, 2, 100);
        game.Hand.Wait(1);
        CHECK_FALSE(game.IsWaiting(kind, 2));
        const auto popups = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        REQUIRE(popups.size() == 1);
        CHECK(popups[0]->noHeaderBodyText->Text == Localization::GetString(text));
    }
}

TEST_CASE("A handler that fails doesn't leave anybody waiting for a result") {
    std::vector<Server> servers{{"https://one.example"}};
    Guest game(servers);
    game.LogIn({&servers[0], 7});
    const auto failing = game.Results().Settled.Subscribe([](auto&, auto&) { throw std::runtime_error("broken"); });
    const auto sent = game.Results().Send({Kind::Match, 2, game.GetServer()}, LevelProgressData{});
    game.Hand.Wait(1);
    CHECK(sent.IsSettled());
    sent.Watch();
    game.Lines.clear();
}

TEST_CASE("A player who logs out while a result is being saved sends it after the next login, without a message") {
    for (const Kind kind : Kinds) {
        CAPTURE(static_cast<int>(kind));
        std::vector<Server> servers{{"https://one.example"}};
        Guest game(servers);
        game.LogIn({&servers[0], 7});
        game.Finish(kind, 2, 100);
        const auto sent = game.Results().Send({kind, 2, game.GetServer()}, LevelProgressData{});
        game.LogIn({&servers[0], 8});
        game.Hand.Wait(1);
        REQUIRE(sent.IsSettled());
        CHECK_FALSE(sent.Take());
        CHECK(servers[0].Booked.empty());
        game.LogIn({&servers[0], 7});
        game.RequestMatchList();
        game.Hand.Wait(1);
        CHECK(servers[0].Booked.size() == 1);
        CHECK(game.GetLines() == "");
    }
}

// Two players have the same user and game numbers on both servers. Connections fail in every way, and the game is
// killed at random moments.
TEST_CASE("With any connection errors, each result is recorded for its own player on the right server") {
    namespace fs = std::filesystem;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        CAPTURE(seed);
        std::mt19937 random(seed);
        const auto draw = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
        std::vector<Server> servers{{"https://one.example"}, {"https://two.example"}};
        std::vector<Account> players;
        for (Server& server : servers) players.insert(players.end(), {{&server, 7}, {&server, 8}});
        std::map<std::tuple<size_t, Kind, int>, int> played;  // the score by player, kind and game
        std::map<const Server*, size_t> expected;

        auto game = std::make_unique<Guest>(servers);
        size_t now = 0;
        game->LogIn(players[now]);
        for (int step = 0; step < 60; ++step) {
            for (Server& server : servers) server.Line = static_cast<Trouble>(draw(7));
            const Kind kind = Kinds[draw(3)];
            const int which = kind == Kind::Challenge ? 1 : 1 + draw(3);
            switch (draw(6)) {
                case 0:
                    game->LogIn(players[now = static_cast<size_t>(draw(4))]);
                    break;
                case 1:
                    game->RequestMatchList();
                    break;
                case 2:
                    Game::KeptFolder =
                        fs::temp_directory_path() / fmt::format("gushmere-results-{}-{}", ::getpid(), step);
                    game->Saves.FinishWriting();  // waits until all files are written
                    fs::copy(game->UserFolder, Game::KeptFolder, fs::copy_options::recursive);
                    game.reset();
                    game = std::make_unique<Guest>(servers);
                    Game::KeptFolder.clear();
                    game->LogIn(players[now]);
                    break;
                default:
                    if (played.contains({now, kind, which})) break;
                    ++expected[players[now].At];
                    game->Finish(kind, which, played[{now, kind, which}] = 1000 + step);
            }
            game->Hand.Wait(static_cast<float>(draw(40)) / 10);
        }
        for (Server& server : servers) server.Line = Trouble::None;
        for (const Account& player : players) {
            game->LogIn(player);
            game->RequestMatchList();
            game->Hand.Wait(70);
        }
        for (const auto& [one, earned] : played) {
            const auto& [place, kind, which] = one;
            const Account& player = players[place];
            const char* path = kind == Kind::Challenge ? "/challenge"
                               : kind == Kind::Match   ? "/singlegame/"
                                                       : "/campaign/";
            const std::string begin =
                "bearer " + player.GetToken() + path + (kind == Kind::Challenge ? "" : std::to_string(which));
            const auto booked = player.At->Booked.lower_bound(begin);
            CAPTURE(begin);
            REQUIRE(booked != player.At->Booked.end());
            CHECK(booked->first.starts_with(begin));
            REQUIRE(booked->second.size() == 1);
            CHECK(booked->second.begin()->find(std::to_string(earned)) != std::string::npos);
        }
        for (const Server& server : servers) CHECK(server.Booked.size() == expected[&server]);
    }
}

TEST_CASE("A waiting result is only called safe if it could be saved") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const std::runtime_error lost("The line is cut.");
    {
        const FullDisk full;
        REQUIRE(saves.SaveChallengeSubmission({.ChallengeID = 7}));
        CHECK_FALSE(saves.FinishWriting());
        CHECK(WaitingResults::DescribeDelay(lost) == Localization::GetString("result_unsaved"));
    }
    CHECK(saves.FinishWriting());
    CHECK(WaitingResults::DescribeDelay(lost) == Localization::GetString("result_kept"));
    game.Lines.clear();
}
