#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/menus/hub/LobbyMenu.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "tests/client/OnlineIntroduction.hpp"
#include "tests/client/menus/OnlineClient.hpp"

namespace Gushmere::Client {
namespace {

using Priority = LobbyNote::Priority;

// Simulates friends who share a device. Each logs in and opens the list of games.
struct Friends : OnlineClient {
    Friends() { App.OpenScene("main_menu"); }
    void OpenOnlineMenuAs(const std::string& name) {
        if (IsOpen()) Press("exitButton");
        LogIn(name);
        SkipOnlineIntroduction();
        Press("online");
    }
    bool IsOpen() { return App.FindScene("main_menu")->GetRoot().FindAll("multiplayerMenu").at(0)->IsActive(); }
    void Press(const char* id) {
        CAPTURE(id);
        Hand.Step(3);
        Hand.Click(id);
        Settle();
    }
    void Type(const char* field, const std::string& text) {
        Press(field);
        Hand.Type(text);
        Settle();
    }
    std::string Read(const char* label) { return Hand.Find(label).Require<Engine::Label>().Text; }
    LobbyMenu& Lobby() { return Hand.Find("lobbyMenu").Require<LobbyMenu>(); }
    Priority GetUrgency() {
        REQUIRE(Lobby().GetGames().Notes.size() == 1);
        return Lobby().GetGames().Notes[0].Urgency;
    }

    void BecomeFriends() {
        OpenOnlineMenuAs("Bob");
        const std::string code = Server.Session.FriendCode;
        OpenOnlineMenuAs("Ada");
        Press("friendsTab");
        Press("addFriendFriendCodeButton");
        Type("friendCodeInputField", code);
        Press("found/yesButton");
        OpenOnlineMenuAs("Bob");
        CHECK(Read("friendsNotificationCount") == "1");
        Press("friendsTab");
        Press("people/0/yesButton");
    }
    void InviteBob() {
        OpenOnlineMenuAs("Ada");
        Press("inviteToGame");
        Press("guests/1/invite");
        Press("people/0/profile");
    }
    void PlayLevel(int rigs) {
        Press("notes/0/paper");
        REQUIRE(Reaches("level"));
        Hand.Step(5);
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        for (int i = 0; i < rigs; ++i) CHECK(level.BuyRig(Fix32(150 * i)));
        level.EndNow();
        while (!level.Data().Done) level.DoTick();
        REQUIRE(Reaches("report/excerpt"));
        Press("leaveButton");
        REQUIRE(Reaches("main_menu"));
    }
    // Opens the match's result as this user and returns its rows as text. The user's own row must show the name that is
    // stored on the server.
    std::string ReadResult(const std::string& name) {
        OpenOnlineMenuAs(name);
        REQUIRE(Until([&] { return GetUrgency() == Priority::SingleGameWithAction; }));
        Press("notes/0/paper");
        std::map<std::string, std::string> ranking;
        const Engine::Node& sheets = Hand.Find("matchResult/rows");
        for (size_t i = 0; i < sheets.ChildCount(); ++i) {
            const auto read = [&](const char* part) { return sheets.GetChild(i).Find<Engine::Label>(part)->Text; };
            const std::string who = read("name");
            ranking[read("rank")] =
                (who == Localization::GetString("lobby_you") ? name : who) + " " + read("score") + "\n";
        }
        Press("matchResult/close");
        std::string result;
        for (const auto& [rank, line] : ranking) result += line;
        return result;
    }
};

}  // namespace

TEST_CASE("friends find each other by code, play a private level, and both see the winner") {
    Friends game;
    game.BecomeFriends();
    game.InviteBob();
    game.Press("areas/1/choose");
    game.Press("startButton");
    CHECK(game.GetUrgency() == Priority::AcceptedInvite);
    game.OpenOnlineMenuAs("Bob");
    game.Press("notes/0/accept");
    game.PlayLevel(2);
    game.OpenOnlineMenuAs("Ada");
    game.PlayLevel(1);
    const std::string result = game.ReadResult("Ada");
    CAPTURE(result);
    CHECK(result.starts_with("Ada "));  // Ada has the better result, because Bob has paid for one more rig
    CHECK(game.ReadResult("Bob") == result);
    CHECK(game.GetLines() == "");
}

TEST_CASE("a campaign among friends begins when all have accepted, and not if one declines") {
    Friends game;
    game.BecomeFriends();
    const auto invite = [&] {
        game.InviteBob();
        game.Press("campaignTab");
        game.Press("campaigns/2/choose");
        game.Press("hard");
        game.Press("startButton");
        CHECK(game.GetUrgency() == Priority::AcceptedInvite);
        game.OpenOnlineMenuAs("Bob");
    };
    invite();
    game.Press("notes/0/decline");
    CHECK(game.Lobby().GetGames().Notes.empty());
    game.OpenOnlineMenuAs("Ada");
    CHECK(game.GetUrgency() == Priority::AbortedPrivateGame);
    game.Press("notes/0/trash");

    invite();
    game.Press("notes/0/accept");
    for (const char* name : {"Bob", "Ada"}) {
        game.OpenOnlineMenuAs(name);
        CHECK(game.GetUrgency() == Priority::GameWithAction);
        const LobbyNote& note = game.Lobby().GetGames().Notes[0];
        CHECK(std::get<Models::ActiveCampaign>(note.Game).DefinitionName == "vantrel_online");
        CHECK(note.Money == 20000);
        CHECK(note.Others.size() == 3);
    }
    CHECK(game.GetLines() == "");
}

}  // namespace Gushmere::Client
