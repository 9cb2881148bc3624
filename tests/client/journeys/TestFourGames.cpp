#include <map>
#include <set>
#include <sstream>

#include "base/Files.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/LandAuction.hpp"
#include "core/level/BinaryRecords.hpp"
#include "tests/client/journeys/Evening.hpp"
#include "tests/core/multiplayer/Game.hpp"
#include "tests/server/ServerProcess.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

struct Leaver : Guest {
    using Guest::Guest;
    bool DoExtraAction() override {
        if (Year() != 4 || !IsIn("town")) return false;
        if (!PressAny({"leaveGame"})) return Street().IsCalm() && PressAny({"leave"});
        Expect(PressAny({"okButton"}), "be asked");
        Expect(Until([&] { return IsIn(SceneSwitcher::MenuSceneName); }), "leave");
        Write("left");
        return true;
    }
};

// Simulates a player whose campaign is moved to another server just before certain requests.
struct Mover : Guest {
    using Guest::Guest;
    bool DoExtraAction() override { return GoShopping(); }
    void Sends(const Engine::HttpRequest& request) override {
        Guest::Sends(request);
        for (const char* deed : {"buyupgrade", "status", "submitgame"}) {
            if (!IsRequestTo(request, deed) || Year() < 2 || HasWritten(std::string("moved at ") + deed)) continue;
            Write(std::string("moved at ") + deed);
            const bool isAtHome = Online().CampaignServerUrl == Party.Server;
            Gushmere::Server::Database(Party.Database)
                .Do("UPDATE games SET Owner = ? WHERE ID = ?", isAtHome ? Party.OtherServer : Party.Server,
                    CampaignManager::Instance()->MultiplayerGameID);
        }
    }
};

struct Cheat : Guest {
    using Guest::Guest;
    bool PlayLand() override {
        if (Year() == 3 && !HasWritten("cheated in the level")) {
            ExpectRefusal("400 campaign_submitgame_no_estate", Endpoints::SubmitReplay, {{"occasion", "3"}},
                          MakeCheatSubmission());
            ExpectRefusal("400 campaign_submitgame_no_estate", Endpoints::SubmitReplay, {{"occasion", "3"}},
                          PlayRivalLand());
            ExpectRefusal("400 campaign_submitgame_no_estate", Endpoints::SubmitReplay, {{"occasion", "4"}},
                          MakeCheatSubmission());
            ExpectRefusal("400 campaign_no_more_loans", Endpoints::LoanMoney, {{"units", "-3"}});
            ActAsStranger();
            Write("cheated in the level");
        }
        return Guest::PlayLand();
    }
    bool PlayScreen(TownScreen& screen) override {
        if (dynamic_cast<LandAuction*>(&screen) && Year() == 4 && !HasWritten("cheated in the auctions")) {
            const int price =
                Campaign::LandAuctionHelper::FirstValidBid(Campaign::LandAuctionConfig::Classic(), 500'000);
            const auto bid = [](const Campaign::Estate& land, int money) {
                return Models::LandAuctionBid{{{land.ID, money, 0}}};
            };
            const auto find = [this](bool isSold) {
                return *std::ranges::find_if(Data().Estates, [&](const Campaign::Estate& land) {
                    return land.AreaIndex == Data().GetCurrentAreaIndex() && land.Played() == isSold;
                });
            };
            ExpectRefusal("400 campaign_bad_bid", Endpoints::OfferOnEstates, {}, bid(find(false), price));
            ExpectRefusal("400 campaign_bad_bid", Endpoints::OfferOnEstates, {}, bid(find(true), 2000));
            ExpectRefusal("400 campaign_bad_bid", Endpoints::StockAuctionOffer, {{"occasion", "4"}}, {price});
            Write("cheated in the auctions");
        }
        return Guest::PlayScreen(screen);
    }

    template <class Request, class Answer>
    void ExpectRefusal(const std::string& expected, const Multiplayer::Endpoint<Request, Answer>& endpoint,
                       Multiplayer::Parameters parameters, const std::type_identity_t<Request>& sent = {}) {
        const std::string before = Look();
        parameters.emplace_back("game", std::to_string(CampaignManager::Instance()->MultiplayerGameID));
        const auto asked = MpCampaignRequestClientWrapper::Ask(endpoint, parameters, sent);
        Expect(Answers(asked), "get an answer");
        std::string answer = "done";
        try {
            asked.Take();
        } catch (const Engine::HttpError& error) {
            answer = std::to_string(error.Response.Status) + " " + error.Response.Body;
        }
        if (answer != expected) throw std::runtime_error(std::string(endpoint.Name) + ": " + answer);
        if (Look() != before) throw std::runtime_error(std::string(endpoint.Name) + " changed " + before);
    }
    // Describes the player's own money and land, to check that a refused request hasn't changed them. Other players'
    // money and land may change at any time, so they are only checked at the end.
    std::string Look() {
        const auto now = Get(Online().GetOccasionData());
        std::string seen = std::to_string(now.PlayerMoney) + " " + std::to_string(now.PlayerLoanUnits);
        for (const auto& land : now.AuctionedEstates) {
            seen += " " + std::to_string(land.CampaignPlayerID) + ":" + std::to_string(land.EstateIndex);
        }
        return seen;
    }
    Models::SubmitGameModel MakeCheatSubmission() {
        const std::vector<LevelCommand> commands{{1, CommandIDs::CHEATMONEY, -1, {Fix32(30000)}}};
        return Submit(30000, commands);
    }
    Models::SubmitGameModel PlayRivalLand() {
        const auto& rival = Data().Tenants.at(1);
        const auto& land = Data().Estates.at(static_cast<size_t>(rival.LastEstateID));
        const auto level = Level::Create(Data().CreateLevelConfig(Data().ActivePlayer()), LevelGenConfig::Classic(),
                                         land.ToLevelGenInput(*Data().Campaign), TenantLevelInput{}, true, true, false,
                                         Level::LATEST_REPLAY_VERSION);
        const int profit = Gushmere::PlayLevel(*level, *FindPlayStyle("sound"));
        level->StoreWagonAssignmentCommands();
        return Submit(profit, level->Replay->Commands);
    }
    static Models::SubmitGameModel Submit(int profit, const std::vector<LevelCommand>& commands) {
        Models::SubmitGameModel submission;
        submission.Profit = profit;
        submission.ReplayCommandsBase64 = ToBase64(commands);
        submission.ReplayVersion = Level::LATEST_REPLAY_VERSION;
        return submission;
    }
    // Sends requests in the name of a user who isn't in the game.
    void ActAsStranger() {
        Get(Server.Ask(Endpoints::RequestHalvaneUser, {}, {"77", "secret", "gushmere", ""}));
        const std::string own = Server.Session.Token;
        Server.Session.Token =
            Get(Server.Ask(Endpoints::AuthHalvaneUser, {}, {"77", "secret", "gushmere", ""})).AuthToken;
        const std::string game = std::to_string(CampaignManager::Instance()->MultiplayerGameID);
        const auto asked = MpCampaignRequestClientWrapper::Ask(Endpoints::LoanMoney, {{"game", game}, {"units", "1"}});
        const bool isAnswered = Answers(asked);
        Server.Session.Token = own;
        Expect(isAnswered, "get an answer");
        try {
            asked.Take();
        } catch (const Engine::HttpError& error) {
            if (error.Response.Status == 404) return;
        }
        throw std::runtime_error("a stranger has borrowed");
    }
};

// Simulates a player whose game is killed once a year at a random moment, and then restarted.
struct Mortal : Guest {
    using Guest::Guest;
    enum Moment {
        InLevel,
        BeforeResult,
        AfterResult,
        InRecap,
        AfterLandBid,
        AfterStockBid,
        AfterPurchase,
        BeforeLandBid,
        Count
    };

    bool IsDue(Moment moment) { return Year() % Count == moment && !HasWritten("died in " + std::to_string(Year())); }
    void Reach(Moment moment) {
        if (!IsDue(moment)) return;
        Write("died in " + std::to_string(Year()));
        ::kill(::getpid(), SIGKILL);
    }
    bool DoExtraAction() override { return GoShopping(); }
    bool PlayLand() override {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        const bool hasBegun = level.Data().CurrentTick > 1000;
        if (hasBegun && !level.Data().Done) Write("went on with his level");
        if (IsDue(InLevel) && !level.Data().Done) {
            ScriptedPlayer player(level, *FindPlayStyle("sound"));
            for (int i = 0; i < 1500 && !level.Data().Done; ++i) {
                player.Play();
                level.DoTick();
            }
            Hand.Wait(0.1f);
            FinishSaving();
            Reach(InLevel);
        }
        return Guest::PlayLand();
    }
    bool PlayScreen(TownScreen& screen) override {
        if (dynamic_cast<YearRecap*>(&screen)) Reach(InRecap);
        return Guest::PlayScreen(screen);
    }
    void Sends(const Engine::HttpRequest& request) override {
        Guest::Sends(request);
        if (IsRequestTo(request, "submitgame")) Reach(BeforeResult);
        if (IsRequestTo(request, "landauction") && request.Method == "POST") Reach(BeforeLandBid);
    }
    void HandleAnswered(const Engine::HttpRequest& request) override {
        if (request.Method != "POST") return;
        if (IsRequestTo(request, "submitgame")) Reach(AfterResult);
        if (IsRequestTo(request, "landauction")) Reach(AfterLandBid);
        if (IsRequestTo(request, "stockauction")) Reach(AfterStockBid);
        if (IsRequestTo(request, "buyupgrade")) Reach(AfterPurchase);
    }
};

// Two servers with different addresses that share a database.
struct TwoServers {
    explicit TwoServers(const std::string& folder) : Folder(folder) {
        fs::create_directories(folder + "/second");
        for (auto* server : {&First, &Second}) {
            std::ofstream(server->Folder + "/settings.json")
                << R"({"LoginsPerMinute": 1000, "AccountsPerMinute": 1000, "PublicAddress": ")" << server->Address()
                << "\"}";
        }
        First.Start();
        fs::copy(folder + "/server.key", folder + "/second/server.key");
        Second.Start();
    }
    const std::string Folder, Database = "sqlite3:" + Folder + "/server.db";
    Testing::ServerProcess First{Folder, Database, Testing::FindFreePort()},
        Second{Folder + "/second", Database, Testing::FindFreePort()};
};

}  // namespace

TEST_CASE("four devices play a campaign with a leaving player, a moving server, a cheater and a crashing one") {
    const std::string folder = (fs::temp_directory_path() / ("gushmere-party-" + std::to_string(::getpid()))).string();
    fs::remove_all(folder);
    const TwoServers servers(folder);
    const Party party{folder, servers.First.Address(), servers.Second.Address(), servers.Database};
    const std::map<std::string, Way> ways{
        {"Ada", Send<Mover>}, {"Bob", Send<Mortal>}, {"Cyd", Send<Cheat>}, {"Dot", Send<Leaver>}};
    const int deaths = RunPlayers(party, ways, {"Bob"});
    CHECK(deaths > 3);  // about 15, fewer on a slow disk

    const Multiplayer::MpCampaign campaign = ReadCampaign(party);
    std::set<std::string> ends;
    for (const auto& [name, way] : ways) {
        CAPTURE(name);
        std::istringstream diary(Base::ReadText(party.GetLogPath(name)));
        int user = 0, levels = 0;
        for (std::string line; std::getline(diary, line);) {
            CAPTURE(line);
            std::istringstream words(line);
            std::string what;
            words >> what;
            if (what == "user") words >> user;
            if (what == "end,") ends.insert(line);
            if (what != "level") continue;
            int year = 0, score = 0;
            words >> year >> score;
            const auto player =
                std::ranges::find(campaign.CampaignPlayers, user,
                                  name == "Dot" ? &Multiplayer::MpPlayer::OldUserID : &Multiplayer::MpPlayer::UserID);
            REQUIRE(player != campaign.CampaignPlayers.end());
            CHECK(player->LevelProfits.at(year) == score);
            ++levels;
        }
        CHECK(levels >= 3);
    }
    for (const auto& [name, deed] : std::multimap<std::string, std::string>{{"Ada", "moved at buyupgrade"},
                                                                            {"Ada", "moved at status"},
                                                                            {"Ada", "moved at submitgame"},
                                                                            {"Cyd", "cheated in the level"},
                                                                            {"Cyd", "cheated in the auctions"},
                                                                            {"Bob", "went on with his level"},
                                                                            {"Dot", "left"},
                                                                            {"Ada", "heard of the leaver"},
                                                                            {"Bob", "heard of the leaver"},
                                                                            {"Cyd", "heard of the leaver"}}) {
        CAPTURE(name);
        CAPTURE(deed);
        CHECK(Base::ReadText(party.GetLogPath(name)).find(deed + "\n") != std::string::npos);
    }
    for (const auto& player : campaign.CampaignPlayers) {
        CAPTURE(player.PlayerID);
        if (player.InGame()) CHECK(player.Money == Testing::ComputeRecordedMoney(campaign, player));
    }
    REQUIRE(!ends.empty());
    CHECK(*ends.begin() == *ends.rbegin());
    fs::remove_all(folder);
}

}  // namespace Gushmere::Client
