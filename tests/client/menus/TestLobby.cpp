#include <filesystem>
#include <fstream>

#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/NotificationManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/MultiplayerDefinitions.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/hub/LobbyMenu.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/ui/Canvas.hpp"
#include "server/store/Database.hpp"
#include "server/store/Tables.hpp"
#include "tests/client/OnlineIntroduction.hpp"
#include "tests/client/menus/OnlineClient.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A player in an online campaign whose rules the game hasn't loaded yet.
struct CampaignLobby : OnlineClient {
    CampaignLobby() {
        Game = Get(Server.Ask(Endpoints::FindRoom)).GameID;
        MultiplayerCampaign::Instance()->LoadCampaign = [this](int id, const std::string& server, auto, auto& names) {
            Opened.push_back(id);
            CHECK(server == Server.BaseURL);
            CHECK((names.empty() || names.at(Server.Session.UserID) == "Ada"));
            return Engine::Promise<>::Resolved();
        };
        SkipOnlineIntroduction();
    }
    void Press(const char* id) {
        Hand.Click(id);
        Settle();
    }
    bool IsShown(const char* id) {
        return std::ranges::any_of(App.FindScene("main_menu")->GetRoot().FindAll(id), &Engine::Node::IsActiveInScene);
    }
    const LobbyGames& Games() { return Hand.Find("lobbyMenu").Require<LobbyMenu>().GetGames(); }

    int Game = 0;
    std::vector<int> Opened;
};

// A page that opens a match.
struct Page : Engine::Component {
    Engine::Routine Open(Models::SingleGameInfo match) {
        try {
            Engine::Routine opening = MultiplayerSingleGame::OpenGame(match);
            co_await opening;
        } catch (const std::exception& error) {
            DisplayRefusal(error);
        }
    }
};

// Simulates a slow connection to the internal server.
struct SlowServer : PromptServer {
    using PromptServer::PromptServer;
    void Send(std::shared_ptr<Engine::HttpCall> call) override { underWay.emplace_back(Frames, std::move(call)); }
    void Step() override {
        PromptServer::Step();
        std::erase_if(underWay, [this](auto& one) {
            if (one.first-- > 0) return !one.second->IsWanted();
            PromptServer::Send(one.second);
            return true;
        });
    }
    int Frames = 0;  // the delay of each answer, in frames

private:
    std::vector<std::pair<int, std::shared_ptr<Engine::HttpCall>>> underWay;
};

}  // namespace

TEST_CASE("The board shows the player's games over any slow connection") {
    for (const int seconds : {1, 9, 15}) {
        CAPTURE(seconds);
        CampaignLobby game;
        auto made = std::make_unique<SlowServer>(game.App.Options);
        SlowServer& server = *made;
        game.App.Http.SetTransport(InternalServerAddress, std::move(made));
        game.App.OpenScene("main_menu");
        game.Settle();
        server.Frames = seconds * 60;
        game.Hand.Click("online");
        int waited = 0;
        const auto isShown = [&] { return game.IsShown("lobbyMenu") && !game.Games().Notes.empty(); };
        for (; waited < 120 && !isShown(); ++waited) game.Hand.Wait(1);
        // The player waits for up to four answers: before the list appears, the game requests the version, the lists of
        // games and their rules, one after the other.
        CHECK(waited <= 4 * seconds + 4);
    }
}

TEST_CASE(
    "A campaign on the board: counted, opened with a click, explained by its help button, left after a question") {
    CampaignLobby game;
    game.App.OpenScene("main_menu");
    REQUIRE(game.Until([&] { return game.IsShown("newsCount"); }));
    CHECK(game.Hand.Find("newsCount").Require<Engine::Label>().Text == "1");
    game.Press("online");
    REQUIRE(game.Games().Notes.size() == 1);
    CHECK(game.Games().Notes[0].Urgency == LobbyNote::Priority::GameWithAction);
    game.Press("notes/0/paper");
    CHECK(game.Opened == std::vector{game.Game});

    game.Press("notes/0/info");
    CHECK(game.Hand.Find("gameInfo/card/facts").Require<Engine::List>().GetCount() == 3);
    game.Press("gameInfo/away");
    CHECK_FALSE(game.IsShown("gameInfo"));

    game.Press("deleteToggle");
    game.Press("notes/0/leave");
    game.Press("cancelButton");
    CHECK(game.Games().Notes.size() == 1);
    game.Press("deleteToggle");
    game.Press("notes/0/action");  // answering one invitation doesn't affect the others
    CHECK(game.Opened.size() == 2);

    const Engine::PixelPoint paper = game.Hand.FindVisibleCentre("notes/0/paper");
    game.Hand.Press(paper);  // players must be able to leave even while they hold the paper
    game.Hand.Wait(0.6f);
    game.Hand.Release(paper);
    game.Press("notes/0/leave");
    game.Press("okButton");
    CHECK(game.Games().Notes.empty());
    CHECK(game.Opened.size() == 2);
    CHECK(game.GetLines() == "");
}

TEST_CASE("A press on the board counts even if the login has expired, for example while the computer was asleep") {
    CampaignLobby game;
    game.KeepPublisherLogin("Ada");
    game.App.OpenScene("main_menu");
    game.Hand.Step(3);
    game.Press("online");
    game.Server.Session.Token = "expired";
    game.Press("playLevel");
    CHECK(game.Until([&] { return game.App.FindScene("level") != nullptr; }));
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty());
}

TEST_CASE("Campaign rules that couldn't be loaded are requested with the next list") {
    ClientGame game;
    auto& rules = Gallery::FakeServer::Open(game.App, {{"/campaigns?", {.Status = 500}}})["/campaigns?"];
    ListedRules listed;
    Models::ActiveCampaign campaign;
    campaign.DefinitionName = "gushmere_mpmap";
    for (int time = 1; time <= 2; ++time) {
        listed.Fetch(Engine::NoOwner, {campaign}, [] {});
        game.Hand.Step(3);
        CHECK(rules.TimesAsked == time);
    }
    CHECK(game.TakeLines("can't be listed") == 2);
}

TEST_CASE("A board that can't be loaded shows the reason, not an empty list") {
    struct Case {
        int Status;
        const char *Body, *Text;
    };
    const std::string unknown = ToJson(std::vector{Models::ActiveCampaign{.ID = 5, .DefinitionName = "lost"}});
    for (const auto& [status, body, text] :
         {Case{200, "[]", "lobby_empty"}, Case{403, "login_blocked", "login_blocked"}, Case{500, "", "online_refused"},
          Case{200, unknown.c_str(), "online_refused"}, Case{200, "?", "online_unusable"}}) {
        CAPTURE(status);
        CAPTURE(body);
        ClientGame game;
        auto& server = Gallery::FakeServer::Open(game.App, {});
        server["/privategame"] = {.Body = "{}"};
        server["/matchmaking/singlegames"] = {.Body = "[]"};
        server["/matchmaking/games"] = {.Body = body, .Status = status};
        server["/campaigns"] = {.Status = 404};
        Engine::Node& page = game.App.OpenEmptyScene("menu").GetRoot().AddChild("page");
        page.Add<Engine::Canvas>();
        const auto& lobby = page.AddTemplate<LobbyMenu>("menus/hub/lobby");
        game.Hand.Wait(1);
        CHECK(lobby.noGames->IsActive());
        CHECK(lobby.noGamesText->Text == Localization::GetString(text));
        game.TakeLines("");
    }
}

TEST_CASE("A friend's level only begins if the game knows its rules; otherwise the player is told") {
    for (const bool isNewer : {false, true}) {
        CAPTURE(isNewer);
        ClientGame game;
        auto& server = Gallery::FakeServer::Open(game.App, {});
        Models::SingleGameLevelInfo level{.MatchID = 5, .Seed = 7, .Province = "fertile"};
        level.LevelConfig = GetRuleText("Configs/level/classic");
        level.ReplayVersion = Level::LATEST_REPLAY_VERSION + isNewer;
        server["/matchmaking/singlegame/5"] = {.Body = ToJson(level)};
        auto& page = game.App.OpenEmptyScene("menu").GetRoot().AddChild().Add<Page>();
        page.StartRoutine(page.Open({.MatchID = 5}));
        game.Hand.Step(5);
        const auto popups = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        REQUIRE(popups.size() == (isNewer ? 1 : 0));
        CHECK((SceneSwitcher::Instance()->HandOver.Kind.Type == GameType::OnlineGame) != isNewer);
        if (isNewer) CHECK(popups[0]->noHeaderBodyText->Text == Localization::GetString("startup_newer_version"));
        game.TakeLines("follows the rules of version");
    }
}

TEST_CASE("An open campaign is one click away, and a second click leads to the same one") {
    CampaignLobby game;
    game.App.OpenScene("main_menu");
    game.Hand.Step(3);
    game.Press("online");
    for (int press = 0; press < 2; ++press) game.Press("playCampaign");
    CHECK(game.Opened == std::vector{game.Game, game.Game});
    CHECK(game.Games().Notes.size() == 1);
    CHECK(game.GetLines() == "");
}

TEST_CASE("A late answer opens nothing if the player has left the board") {
    for (const char* button : {"playLevel", "playCampaign"}) {
        CAPTURE(button);
        CampaignLobby game;
        auto made = std::make_unique<SlowServer>(game.App.Options);
        SlowServer& server = *made;
        game.App.Http.SetTransport(InternalServerAddress, std::move(made));
        game.App.OpenScene("main_menu");
        game.Hand.Step(3);
        game.Press("online");
        server.Frames = 5 * 60;
        game.Hand.Click(button);
        game.Hand.Wait(1);
        game.Hand.Click("helpTab");
        game.Hand.Wait(15);
        CHECK(game.Opened.empty());
        REQUIRE(game.IsShown("helpMenu"));
        game.Hand.Click("lobbyTab");
        server.Frames = 0;
        game.Settle();
        game.Press("playCampaign");  // the board accepts further presses
        CHECK(game.Opened == std::vector{game.Game});
    }
}

TEST_CASE("A player whose seat was taken by an AI is told once on the board") {
    CampaignLobby game;
    Gushmere::Server::Database store("sqlite3:" + (game.App.Options.UserFolder / "server/server.db").string());
    game.App.OpenScene("main_menu");
    game.Hand.Step(3);
    const auto isTold = [&](bool reads = true) {
        game.Press("online");
        const auto popups = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        for (GlobalPopup* popup : popups) {
            reads ? popup->closeButton->Clicked.Raise(*popup->closeButton, {}) : popup->GetNode().Destroy();
        }
        game.Settle();
        game.Press("exitButton");
        return !popups.empty();
    };
    CHECK_FALSE(isTold());
    store.Insert(Gushmere::Server::LostSeat{7, game.Server.Session.UserID});
    CHECK(isTold(false));  // simulates that the game ends before the player confirms the message
    CHECK(isTold());
    CHECK_FALSE(isTold());
    store.Insert(Gushmere::Server::LostSeat{8, game.Server.Session.UserID});
    MultiplayerCampaign::Instance()->HasAnnouncedLostSeat = true;
    CHECK_FALSE(isTold());
    CHECK_FALSE(isTold());
}

TEST_CASE("A clicked notification opens its campaign, or shows a level's result once") {
    CampaignLobby game;
    auto& notifications = *NotificationManager::Instance();
    notifications.CampaignToLoad = std::to_string(game.Game);
    notifications.SingleGameToLoad = "12 or so";
    game.App.OpenScene("main_menu");
    CHECK(game.Until([&] { return game.Opened == std::vector{game.Game}; }));
    CHECK(game.Server.LastActiveCampaigns.size() == 1);
    CHECK_FALSE(game.IsShown("multiplayerMenu"));

    notifications.CheckForPressedNotification();
    game.Settle();
    CHECK(game.Opened.size() == 1);

    // Pressing a notification has no effect while another game is opening. During a level, it opens the game that the
    // notification is about.
    notifications.CampaignToLoad = std::to_string(game.Game);
    notifications.CheckForPressedNotification();
    game.App.FindScene("main_menu")->Close();
    game.App.OpenEmptyScene("level");
    game.Settle();
    CHECK(game.Opened.size() == 1);
    notifications.CampaignToLoad = std::to_string(game.Game);
    notifications.CheckForPressedNotification();
    CHECK(game.Until([&] { return game.Opened.size() == 2; }));

    notifications.SingleGameToLoad = "12";
    notifications.CheckForPressedNotification();
    CHECK(SceneSwitcher::Instance()->SingleGameRecapToDisplay == 12);
    CHECK(game.Until([&] { return game.IsShown("multiplayerMenu"); }));
}

TEST_CASE("A server's campaign rules are loaded once, reloaded if the file is damaged, and stay in their folder") {
    ClientGame game;
    Models::GetCampaignDefinition answer;
    answer.CampaignDefinition = GetRuleText("Configs/campaign/gushmere_online");
    auto& server = Gallery::FakeServer::Open(game.App, {{"/campaigns", {ToJson(answer)}}});
    const auto folder = game.App.Options.UserFolder / "multiplayercache";
    const MultiplayerDefinitions definitions(folder);
    const auto isThere = [&](const char* name, int version) {
        const auto asked = definitions.GetCampaign(name, version);
        while (!asked.IsSettled()) game.Hand.Step();
        SavefileHelper::Instance()->FinishWriting();  // waits until the file is written
        try {
            return asked.Take()->NumPlayers > 0;
        } catch (const Engine::HttpError&) {
            return false;
        }
    };
    const auto countFiles = [&] {
        SavefileHelper::Instance()->FinishWriting();
        return std::ranges::count_if(std::filesystem::recursive_directory_iterator(game.App.Options.UserFolder),
                                     [](const auto& one) { return one.path().extension() == ".json"; });
    };
    const auto before = countFiles();
    CHECK(isThere("my_campaign", 3));
    CHECK(isThere("../../my_campaign", 3));
    CHECK(countFiles() == before + 1);
    server.clear();
    CHECK(isThere("my_campaign", 3));
    CHECK_FALSE(isThere("my_campaign", 4));

    // The game must refuse a file with invalid text, and also a valid definition that differs from the server's.
    std::string changed = answer.CampaignDefinition;
    changed.replace(changed.find("Occasion"), 1, "o");
    for (const std::string& damaged : {std::string("{"), changed}) {
        std::ofstream(folder / "campaigns/my_campaign_3.json") << damaged;
        CHECK_FALSE(isThere("my_campaign", 3));
        server["/campaigns"] = {ToJson(answer)};
        CHECK(isThere("my_campaign", 3));
        server.clear();
        CHECK(isThere("my_campaign", 3));
    }
    SavefileHelper::Instance()->ClearMultiplayerCache();
    CHECK(countFiles() == before);
}

TEST_CASE("The lobby's texts about a game and about leaving it") {
    ClientGame game;
    const auto texts = [](const std::vector<GameFact>& facts) {
        std::string all;
        for (const GameFact& fact : facts) all += fact.Text + "; ";
        return all;
    };
    CHECK(texts(DescribeCampaign({})) == "Hours per year: 48; ¥20'000 to start with; Machines: cunning; ");
    CHECK(texts(DescribeCampaign({500, 10, 90, {}})) == "Hours per year: 1; ¥5'000 to start with; Machines: gentle; ");
    CHECK(texts(DescribeCampaign({INT32_MAX, 7, INT32_MAX, {}})) ==
          "Hours per year: 336; ¥100'000 to start with; Machines: cunning; ");

    LobbyNote::Invite invite;
    invite.MpCampaignSettings = {500, 10, 90, "vantrel"};
    CHECK(FormatInvite(invite) == "Vantrel, 18 years");

    Models::SingleGameLevelInfo level;
    level.Province = "plains";
    level.OilSupply = 10000;
    level.RockAmount = 5;
    level.GasSupply = 2500;
    level.Upgrades = "mole,elbow_thermal";
    CHECK(texts(DescribeLand(level)) == "Oil; Rock; Gas; Thermal loops; ");  // only private games show amounts
    level.QueueType = Models::QueueType::Private;
    CHECK(texts(DescribeLand(level)) == "Oil: a trace; Rock: a lot; Gas: plenty; Thermal loops; ");
    level.Province = "island";
    CHECK(texts(DescribeLand(level)) == "Oil: plenty; Rock: plenty; Gas: plenty; Thermal loops; ");

    constexpr int64_t Day = 24 * 3600 * DateTime::TicksPerSecond;
    const DateTime now{100 * Day};
    const auto penalty = [&](int games, int64_t halfDays) {
        Models::GetAmountOfGamesLeft left;
        left.AmountOfGamesLeft = games;
        left.LeaverQueueLeftCount = 2;
        left.BannedLeftCount = 7;
        left.NormalQueueTime = now.Ticks + halfDays * Day / 2;
        return DescribeLeavePenalty(left, now);
    };
    CHECK(penalty(0, 5).empty());
    CHECK(penalty(2, 5).find("After 2,") != std::string::npos);
    CHECK(penalty(3, 5).find("for 2 more days. After 7 games") != std::string::npos);
    CHECK(penalty(3, 7).find("for 4 more days.") != std::string::npos);

    const auto ban = [&](double hours) {
        const int64_t end = now.Ticks + static_cast<int64_t>(hours * 3600 * DateTime::TicksPerSecond);
        return DescribeBan(ToJson(Models::FindRoomBanned{"banned", end}), now);
    };
    CHECK(ban(2.5).find("in 2 hours") != std::string::npos);
    CHECK(ban(-1).empty());
    CHECK(DescribeBan("campaign_is_over", now).empty());
}

TEST_CASE("The board says what a finished player is waiting for") {
    using enum LobbyNote::SeatState;
    ClientGame game;
    const auto say = [](std::vector<LobbyNote::Seat> others, bool isUnsent = false) {
        LobbyNote note{.Urgency = LobbyNote::Priority::SingleIdleGame, .HasPlayed = true, .IsNotSentYet = isUnsent};
        note.Others = std::move(others);
        note.Game = Models::SingleGameInfo{};
        return GetHeadline(note);
    };
    CHECK(say({{"Bob", Playing}, {"Cy", Playing}}) == "Others are digging");
    CHECK(say({{"Bob", Playing}, {"Cy", Done}}) == "Somebody is digging");
    CHECK(say({{"Bob", Done}, {}}) == "Seats fill up soon");
    CHECK(say({{"Bob", Done}}) == "Waiting for the result");
    CHECK(say({{"Bob", Playing}}, true) == "Result on its way");
}

TEST_CASE("A result without players is shown once") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("menu").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    auto& result = canvas.AddTemplate<MatchResult>("menus/hub/result");
    result.GetNode().SetActive(false);
    result.Show({.MatchID = 7}, {});
    game.Hand.Step(2);
    CHECK_FALSE(result.GetNode().IsActive());
    CHECK(game.Hand.Find("okButton").IsActiveInScene());
    CHECK(SavefileHelper::Instance()->Progress().MpSingleGameResults.contains(7));
}

TEST_CASE("A result shows badges and losses") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("menu").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    auto& result = canvas.AddTemplate<MatchResult>("menus/hub/result");
    result.Show({.MatchID = 7}, {{{1, 1, "Ada", -300, "badge_of_tomorrow"}, {2, 2, "Bo", 900, "badge_clean"}}});
    game.Hand.Wait(4);
    const auto badges = result.GetNode().FindAll("badge");
    const auto scores = result.GetNode().FindAll("score");
    REQUIRE(badges.size() == 2);
    CHECK_FALSE(badges[0]->IsActive());  // hidden, since this version of the game doesn't know the badge
    CHECK(badges[1]->IsActive());
    const auto laurels = result.GetNode().FindAll("laurel");
    CHECK_FALSE(laurels[0]->IsActive());
    CHECK(laurels[1]->IsActive());
    CHECK(scores[0]->Require<Engine::Label>().Tint != scores[1]->Require<Engine::Label>().Tint);
}

TEST_CASE("A result mentions friends who gave up, and a lone player without profit hasn't struck it rich") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("menu").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    auto& result = canvas.AddTemplate<MatchResult>("menus/hub/result");
    Models::SingleGameInfo info{.MatchID = 7, .PlayerResults = {{1, 1, 0, false, "Ada", true}, {2, -1, 0, true, ""}}};
    for (const auto queue : {Models::QueueType::Private, Models::QueueType::Regular}) {
        info.QueueType = queue;
        result.Show(info, {{{1, 1, "Ada", 0}}}, true);
        CHECK(result.missing->GetNode().IsActive() == (queue == Models::QueueType::Private));
        CHECK(result.GetNode().FindAll("watch").back()->IsActive());
    }
    CHECK(result.GetNode().FindAll("banner")[0]->Find<Engine::Label>("text")->Text == "First, at least");
}

TEST_CASE("Equal results have the same rank and medal") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("menu").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    auto& result = canvas.AddTemplate<MatchResult>("menus/hub/result");
    result.Show({.MatchID = 7}, {{{1, 1, "Ada", 900}, {2, 2, "Bo", 900}, {3, 3, "Cy", 500}}});
    game.Hand.Wait(6);
    const auto look = [&](const char* part) { return result.GetNode().FindAll(part); };
    const auto medal = [&](size_t i) { return look("medal")[i]->Require<Engine::Image>().Picture; };
    CHECK(medal(0) == medal(1));
    CHECK(medal(2) == game.App.Resources.GetSprite("board/medal_third"));
    CHECK(look("laurel")[0]->IsActive());
    CHECK(look("laurel")[1]->IsActive());
    const auto& kept = SavefileHelper::Instance()->Progress().MpSingleGameResults.at(7);
    CHECK((kept == std::vector<MpGameResult>{{1, 0}, {2, 0}, {3, 2}}));
}
