#include "client/menus/hub/LobbyMenu.hpp"
#include "client/menus/hub/NewPrivateGameMenu.hpp"
#include "client/menus/hub/PrivateLevel.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/ui/TextField.hpp"
#include "tests/client/OnlineIntroduction.hpp"
#include "tests/client/menus/OnlineClient.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Host : OnlineClient {
    Host() {
        SkipOnlineIntroduction();
        const int ada = Server.Session.UserID;
        As("Bob", [&] { Get(Server.Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(ada)}})); });
        As("Bob", [&] { bo = Server.Session.UserID; });
        Get(Server.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(bo)}}));
        SkipOnlineIntroduction();
        App.OpenScene("main_menu");
        Press("online");
    }
    void Get(const Engine::Promise<>& answer) {
        REQUIRE(Answers(answer));
        answer.Take();
    }
    using OnlineClient::Get;
    void Press(const char* id) {
        Hand.Step(3);
        Hand.Click(id);
        Settle();
    }
    const LobbyGames& Games() { return Hand.Find("lobbyMenu").Require<LobbyMenu>().GetGames(); }
    int bo = 0;
};

}  // namespace

TEST_CASE("A level with a friend: chosen, sent, accepted, and on both boards") {
    Host game;
    game.Press("inviteToGame");
    game.Press("areas/3/choose");
    CHECK_FALSE(game.Hand.Find("startButton").Require<Engine::Button>().Interactable);
    game.Hand.Drag("resources/0/slider/knob", {500, 0});
    CHECK(game.Hand.Find("resources/0/amount").Require<Engine::Label>().Text == "plenty");
    game.Press("guests/1/invite");
    game.Press("people/0/yesButton");
    game.Press("startButton");
    REQUIRE(game.Games().Notes.size() == 1);
    CHECK(game.Games().Notes[0].Urgency == LobbyNote::Priority::AcceptedInvite);
    CHECK(game.Games().Notes[0].Province == "snow");
    CHECK(game.Games().Notes[0].Others == std::vector<LobbyNote::Seat>{{"Bob", LobbyNote::SeatState::Bidding}});
    CHECK(game.Games().Filter.Waiting);
    game.Press("readyFilter");  // replaces the filter that was selected before
    CHECK(game.Games().Filter.Ready);
    CHECK_FALSE(game.Games().Filter.Waiting);
    game.Press("readyFilter");
    CHECK_FALSE(game.Games().Filter.IsOn());

    game.LogIn("Bob");
    SkipOnlineIntroduction();
    game.Press("exitButton");
    game.Press("online");
    REQUIRE(game.Games().Notes.size() == 1);
    CHECK(game.Games().NumReady == 1);
    game.Press("notes/0/accept");
    REQUIRE(game.Games().Notes.size() == 1);
    CHECK(game.Games().Notes[0].Urgency == LobbyNote::Priority::SingleGameWithAction);
    CHECK(game.Games().Notes[0].IsPrivate);
    CHECK(game.GetLines() == "");
}

TEST_CASE("A private campaign has the chosen settings, and repeating it offers all of them again") {
    Host game;
    const auto send = [&] {
        game.Press("guests/1/invite");
        game.Press("people/0/yesButton");
        game.Press("startButton");
        const auto lobbies = game.Get(game.Server.Ask(Endpoints::GetRoomInvites)).Lobbies;
        REQUIRE(lobbies.size() == 1);
        const auto& settings = *lobbies[0].MpCampaignSettings;
        CHECK(settings.CampaignName.Value == "vantrel");
        CHECK(settings.Difficulty == 30);
        CHECK(settings.WithoutAI.Value);
        CHECK(settings.StartingMoney == 50000);
        CHECK(settings.TurnTimerMinutes == 0);
        return std::to_string(lobbies[0].ID);
    };
    game.Press("inviteToGame");
    game.Press("campaignTab");
    game.Press("campaigns/2/choose");
    game.Press("hard");
    const auto& bot = game.Hand.Find("guests/2/botName");
    CHECK(bot.IsActiveInScene());
    game.Press("aiEnabledToggle");
    CHECK_FALSE(bot.IsActiveInScene());
    for (const char* most : {"startingMoneySlider/knob", "turnTimerSlider/knob"}) game.Hand.Drag(most, {500, 0});
    const std::string lobby = send();
    game.As("Bob", [&] { game.Get(game.Server.Ask(Endpoints::DeclineInvite, {{"lobby", lobby}})); });
    game.Press("exitButton");
    game.Press("online");
    game.Press("notes/0/again");
    CHECK(game.Hand.Find("campaigns/2/chosen").IsActiveInScene());
    send();
    CHECK(game.GetLines() == "");
}

TEST_CASE("Former guests can become friends, even if the server answers that it has found no friends") {
    struct Friendless : PromptServer {
        using PromptServer::PromptServer;
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            if (!call->Request.Url.ends_with("/friends")) return PromptServer::Send(std::move(call));
            call->Answer({.Status = 404, .Body = ""});
        }
    };
    Host game;
    game.Press("inviteToGame");
    game.App.Http.SetTransport(Server::InsideAddress, std::make_unique<Friendless>(game.App.Options));
    game.Hand.Find("customGameMenu")
        .Require<NewPrivateGameMenu>()
        .Repeat({.Users = {{.Username = "Cora", .UserID = 99}}});
    game.Settle();
    CHECK(game.Hand.Find("guests/1/befriend").IsActiveInScene());
}

TEST_CASE("The tab shows invitations while another page is open; a declined one can be sent to others") {
    Host game;
    game.Press("friendsTab");
    const int ada = game.Server.Session.UserID;
    PrivateLevel level;
    level.SetSeed("1234562413");
    game.As("Bob", [&] { game.Get(game.Server.Ask(Endpoints::MakePrivateSingleGame, {}, level.ToRequest({ada}))); });
    game.Hand.Wait(13);
    game.Settle();
    CHECK(game.Hand.Find("lobbyNotificationCount").Require<Engine::Label>().Text == "1");
    game.Press("exitButton");
    CHECK(game.Hand.Find("newsCount").IsActiveInScene());
    CHECK(game.Hand.Find("newsCount").Require<Engine::Label>().Text == "1");
    game.Press("online");

    game.Press("lobbyTab");
    game.Press("notes/0/decline");
    game.LogIn("Bob");
    SkipOnlineIntroduction();
    game.Press("exitButton");
    game.Press("online");
    game.Press("notes/0/again");
    CHECK(game.Hand.Find("seedInput").Require<Engine::TextField>().Text == "1234562413");
    CHECK(game.GetLines() == "");
}

TEST_CASE("An invitation describes the game, which can begin when all others have answered") {
    Host game;
    const auto visit = [&](const char* player) {
        game.LogIn(player);
        SkipOnlineIntroduction();
        game.Press("exitButton");
        game.Press("online");
        REQUIRE(game.Games().Notes.size() == 1);
    };
    int cora = 0;
    game.As("Cora", [&] { cora = game.Server.Session.UserID; });
    PrivateLevel level;
    level.SetSeed("1234562413");
    game.Get(game.Server.Ask(Endpoints::MakePrivateSingleGame, {}, level.ToRequest({game.bo, cora})));

    visit("Bob");
    game.Press("notes/0/info");
    CHECK(game.Hand.Find("gameInfo/facts/0/text").IsActiveInScene());
    game.Press("away");
    game.Press("notes/0/paper");
    CHECK(game.Hand.Find("invitePopup/dialogText").Require<Engine::Label>().Text.find("Ada") != std::string::npos);
    game.Press("invitePopup/yesButton");
    CHECK(game.Games().Notes[0].Urgency == LobbyNote::Priority::AcceptedInvite);

    visit("Cora");
    game.Press("notes/0/paper");
    game.Press("invitePopup/noButton");
    CHECK(game.Games().Notes.empty());

    visit("Ada");
    game.Press("notes/0/anyway");
    REQUIRE(game.Games().Notes.size() == 1);
    CHECK(game.Games().Notes[0].Urgency == LobbyNote::Priority::SingleGameWithAction);
    CHECK(game.GetLines() == "");
}

TEST_CASE("A deleted invitation disappears for everybody") {
    Host game;
    PrivateLevel level;
    level.SetSeed("1234562413");
    game.Get(game.Server.Ask(Endpoints::MakePrivateSingleGame, {}, level.ToRequest({game.bo})));
    game.Press("exitButton");
    game.Press("online");
    game.Press("notes/0/trash");
    game.Press("okButton");
    CHECK(game.Games().Notes.empty());
    game.LogIn("Bob");
    SkipOnlineIntroduction();
    game.Press("exitButton");
    game.Press("online");
    for (const LobbyNote& note : game.Games().Notes) CHECK_FALSE(note.NeedsPlayer());
    CHECK(game.GetLines() == "");
}

TEST_CASE("Ten digits determine the land and its resources") {
    ClientGame game;
    PrivateLevel level;
    level.SetSeed("123456789");
    CHECK_FALSE(level.IsSeedValid());
    level.SetSeed("1234562413");
    CHECK(level.GetArea().provinceName == "snow");
    CHECK(level.GetAmount(PrivateLevel::Gas) == 2);
    CHECK(level.GetAmount(PrivateLevel::Rock) == 4);
    CHECK(level.GetAmount(PrivateLevel::Oil) == 1);
    const auto request = level.ToRequest({1, 2});
    CHECK(request.Seed == 1234562413);
    CHECK(request.OilSupply == 15250);
    CHECK(request.RockAmount == 8);
    level.SetSeed("1234560004");  // the seed of the island, which contains every kind of object
    CHECK(level.GetAmount(PrivateLevel::Oil) == 4);
    for (const char* typed : {"1234569993", "1234569999"}) {
        level.SetSeed(typed);
        CHECK(level.Seed == typed);  // the value must not change while it is being edited
        CHECK(level.GetAmount(PrivateLevel::Oil) == 4);
    }
}

TEST_CASE("In single games, the seed's digits set the amounts of oil, water, rock, and gas with lava") {
    ClientGame game;
    using Level = PrivateLevel;
    struct {
        const char *Seed, *Province;
        std::vector<Level::Resource> Sliders;
    } const cases[] = {{"1234503860", "fertile", {Level::Oil, Level::Rock}},
                       {"1234503863", "snow", {Level::Oil, Level::Rock, Level::Gas}},
                       {"1234503865", "volcano", {Level::Oil, Level::Rock, Level::Gas}},
                       {"1234503866", "valley", {Level::Oil, Level::Water, Level::Rock}},
                       {"1234503867", "cliffs", {Level::Oil, Level::Water, Level::Rock}},
                       {"1234503868", "deepmode", {Level::Water, Level::Rock, Level::Dynamite}}};
    for (const auto& [seed, province, sliders] : cases) {
        CAPTURE(province);
        PrivateLevel level;
        level.IsSinglePlayer = true;
        level.SetSeed("1234503869");
        level.Choose(static_cast<size_t>(seed[9] - '0'));
        CHECK(level.Seed == seed);
        CHECK(level.GetArea().provinceName == province);
        CHECK(level.GetResources() == sliders);
        const auto share = [&](Level::Resource one, int digit) {
            const auto& range = level.GetRange(one);
            return range.minValue + (range.maxValue - range.minValue) * digit / 8;
        };
        const auto input = level.ToInput();
        if (const auto* deep = std::get_if<DeepModeLevelGenInput>(&input)) {
            CHECK(deep->WaterSupplyPerCheckpoint == share(Level::Water, 6));
            CHECK(deep->RockSupplyPerCheckpoint == share(Level::Rock, 8));
            CHECK(level.GetTenantInput().OwnedDynamites == share(Level::Dynamite, 3));
            continue;
        }
        const auto& land = std::get<LevelGenInput>(input);
        CHECK(land.Seed == std::stoull(seed));
        CHECK(land.OilSupply == share(Level::Oil, 6));
        CHECK(land.WaterSupply == share(Level::Water, 8));
        CHECK(land.RockAmount == share(Level::Rock, 3));
        CHECK(land.HardRockAmount == share(Level::HardRock, 3));
        CHECK(land.GasSupply == share(Level::Gas, 0));
        CHECK(land.LavaAmount == share(Level::Lava, 0));
    }
}

TEST_CASE("Escape and the close button lead back to the previous page") {
    Host game;
    const auto opens = [&](const char* id) { return game.Hand.Find(id).IsActiveInScene(); };
    game.Press("inviteToGame");
    game.Press("guests/1/invite");
    game.Press("addFriendFriendCodeButton");
    for (const char* page : {"inviteFriends", "settings", "lobbyMenu", "menu"}) {
        game.Hand.Type(Engine::Key::Escape);
        game.Settle();
        CHECK_MESSAGE(opens(page), page);
    }
    CHECK_THROWS(game.Hand.Find("okButton"));  // the game leaves without asking for confirmation
    game.Press("online");
    game.Press("friendsTab");
    game.Press("people/0/profile");
    game.Settle();
    game.Press("exitButton");
    CHECK(opens("friendsMenu"));
    game.Press("cosmeticsTab");
    const int other = CosmeticsManager::GetUsualPortrait(game.Server.Session.UserID + 1);
    game.Press(("portraits/" + std::to_string(other)).c_str());
    game.Settle();
    game.Press("exitButton");
    CHECK(opens("cosmeticsMenu"));
    game.Press("cancelButton");
    CHECK(opens("menu"));
    CHECK(game.GetLines() == "");
}
