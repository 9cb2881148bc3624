#include "client/menus/hub/LobbyMenu.hpp"
#include "client/menus/hub/PrivateLevel.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/ui/TextField.hpp"
#include "tests/client/menus/OnlineClient.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Host : OnlineClient {
    Host() {
        SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
        const int ada = Server.Session.UserID;
        As("Bob", [&] { Get(Server.Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(ada)}})); });
        As("Bob", [&] { bo = Server.Session.UserID; });
        Get(Server.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(bo)}}));
        SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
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
    CHECK(game.Hand.Find("resources/0/amount").Require<Engine::Label>().Text == "plenty");
    game.Press("guests/0/invite");
    game.Press("people/0/yesButton");
    game.Press("startButton");
    REQUIRE(game.Games().Notes.size() == 1);
    CHECK(game.Games().Notes[0].Urgency == LobbyNote::Priority::AcceptedInvite);
    CHECK(game.Games().Notes[0].Province == "snow");
    CHECK(game.Games().Notes[0].Others == std::vector<LobbyNote::Seat>{{"Bob", LobbyNote::SeatState::Bidding}});
    CHECK(game.Games().Filter.Waiting);
    game.Press("readyFilter");  // in its place
    CHECK(game.Games().Filter.Ready);
    CHECK_FALSE(game.Games().Filter.Waiting);
    game.Press("readyFilter");
    CHECK_FALSE(game.Games().Filter.IsOn());

    game.LogIn("Bob");
    SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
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

TEST_CASE("An invitation shows on the tab of whoever is on another page; a declined one can be sent to others") {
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
    SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
    game.Press("exitButton");
    game.Press("online");
    game.Press("notes/0/again");
    CHECK(game.Hand.Find("seedInput").Require<Engine::TextField>().Text == "1234562413");
    CHECK(game.GetLines() == "");
}

TEST_CASE("Ten digits say which land, and how much lies there") {
    ClientGame game;
    PrivateLevel level;
    level.SetSeed("123456789");
    CHECK_FALSE(level.IsSeedValid());
    level.SetSeed("1234562413");
    CHECK(level.GetArea().provinceName == "snow");
    CHECK(level.Amounts[PrivateLevel::Gas] == 2);
    CHECK(level.Amounts[PrivateLevel::Rock] == 4);
    CHECK(level.Amounts[PrivateLevel::Oil] == 1);
    const auto request = level.ToRequest({1, 2});
    CHECK(request.Seed == 1234562413);
    CHECK(request.OilSupply == 15250);
    CHECK(request.RockAmount == 8);
    level.SetSeed("1234569994");  // the island, where all there is lies
    CHECK(level.Seed == "1234564444");
}

TEST_CASE("Who looks at other lands and comes back finds the number that he was told") {
    ClientGame game;
    PrivateLevel level;
    level.LandCount = AreaDefinitions::Get().size();
    for (size_t own = 0; own < level.LandCount; ++own) {
        level.SetSeed("123457203" + std::to_string(own));
        const std::string told = level.Seed;
        for (size_t other = 0; other < level.LandCount; ++other) level.Choose(other);
        level.Choose(own);
        CHECK(level.Seed == told);
    }
}

TEST_CASE("The same digits are the same land, whatever lies there") {
    ClientGame game;
    for (size_t area = 0; area < PrivateLevel::AreaCount; ++area) {
        PrivateLevel chosen, told;
        chosen.SetSeed("1234500000");
        chosen.Amounts = {1, 2, 3, 4};
        chosen.WriteSeed();
        chosen.Choose(area);
        told.SetSeed(chosen.Seed);
        const auto here = chosen.ToRequest({}), there = told.ToRequest({});
        CAPTURE(here.Province);
        CHECK(there.Province == here.Province);
        CHECK(std::tuple(there.OilSupply, there.RockAmount, there.GasSupply, there.LavaAmount) ==
              std::tuple(here.OilSupply, here.RockAmount, here.GasSupply, here.LavaAmount));
    }
}

TEST_CASE("Escape and the close button lead back to where the player came from") {
    Host game;
    const auto opens = [&](const char* id) { return game.Hand.Find(id).IsActiveInScene(); };
    game.Press("inviteToGame");
    game.Press("guests/0/invite");
    game.Press("addFriendFriendCodeButton");
    for (const char* page : {"inviteFriends", "settings", "lobbyMenu", "menu"}) {
        game.Hand.Type(Engine::Key::Escape);
        game.Settle();
        CHECK_MESSAGE(opens(page), page);
    }
    CHECK_THROWS(game.Hand.Find("okButton"));  // nobody is asked whether he wants to leave the game
    game.Press("online");
    game.Press("friendsTab");
    game.Press("people/0/profile");
    game.Press("exitButton");
    CHECK(opens("friendsMenu"));
    game.Press("cosmeticsTab");
    game.Press("portraits/5");
    game.Press("exitButton");
    CHECK(opens("cosmeticsMenu"));
    game.Press("cancelButton");
    CHECK(opens("menu"));
    CHECK(game.GetLines() == "");
}
