#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/menus/hub/LobbyTexts.hpp"
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "client/menus/people/CosmeticsMenu.hpp"
#include "client/menus/people/FriendsList.hpp"
#include "client/menus/people/PlayerProfile.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/app/Clipboard.hpp"
#include "engine/maths/Random.hpp"
#include "engine/net/Http.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/OnlineIntroduction.hpp"
#include "tests/client/menus/OnlineClient.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere::Client;

namespace {

struct PeopleGame : OnlineClient {
    Engine::Scene& Scene = App.OpenEmptyScene("hub");
    Engine::Node& Canvas = MakeCanvas();

    Engine::Node& MakeCanvas() {
        Engine::Node& node = Scene.GetRoot().AddChild("canvas");
        node.Add<Engine::Canvas>();
        return node;
    }
    FriendsList& OpenFriends() {
        auto& page = Canvas.AddTemplate<FriendsList>("menus/people/friends");
        page.Init();
        Settle();
        return page;
    }
    void Click(std::string_view id) {
        Hand.Click(id);
        Settle();
    }
    void Type(std::string_view field, std::string_view text) {
        Hand.Click(field);
        Hand.Type(text);
        Settle();
    }
    std::string Read(std::string_view label) {
        const auto found = Canvas.FindAll(label);
        REQUIRE_MESSAGE(found.size() == 1, std::string(label));
        return found[0]->Require<Engine::Label>().Text;
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        const auto& list = *Canvas.FindAll("people")[0]->Get<Engine::List>();
        for (size_t i = 0; i < list.GetCount(); ++i)
            names.push_back(list.GetRow(i)->Get<Engine::Label>("nameText").Text);
        return names;
    }
};
using Names = std::vector<std::string>;

}  // namespace

TEST_CASE("friends are found by name and code, accept, and can be removed") {
    PeopleGame game;
    std::string code;
    int ada = game.Server.Session.UserID;
    game.As("Cyril", [&] { code = game.Server.Session.FriendCode; });
    game.As("Boris", [&] {
        game.Get(game.Server.Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(ada)}}));
    });
    game.As("Borislava", [] {});

    FriendsList& page = game.OpenFriends();
    CHECK(game.Names() == Names{"Boris"});
    CHECK(game.Read("friendsFilterLabel") == "Friends: 0");
    game.Click("people/0/yesButton");
    CHECK(game.Read("friendsFilterLabel") == "Friends: 1");

    game.Type("searchInput", "BORIS");
    game.Click("searchButton");
    CHECK(game.Names() == Names{"Boris", "Borislava"});
    CHECK(game.Read("friendsFilterLabel") == "Found: 2");  // the number of listed people, including friends
    game.Click("people/1/yesButton");
    CHECK(game.Names() == Names{"Borislava", "Boris"});
    CHECK(game.Read("people/0/infoText") == "hasn’t answered you yet");
    game.Click("people/0/noButton");
    CHECK(game.Names() == Names{"Boris"});

    Engine::SetClipboard("Mine is " + code);
    game.Click("addFriendFriendCodeButton");
    game.Click("clipboardButton");
    game.Click("found/yesButton");
    CHECK(game.Names() == Names{"Cyril", "Boris"});
    game.Click("addFriendFriendCodeButton");
    game.Type("friendCodeInputField", code);
    CHECK(game.Read("friendCodeSearchPopup/message") == "You’ve already asked. Now wait for an answer.");
    game.Hand.Type(Engine::Key::Escape);  // closes the popup at once, although the text field is active
    game.Hand.Step(2);
    CHECK_THROWS(game.Hand.Find("friendCodeSearchPopup"));

    std::string wanted;
    const auto listening = page.ProfileWanted.Subscribe([&](auto&, const Person& person) { wanted = person.Name; });
    game.Click("people/1/profile");
    CHECK(wanted == "Boris");
    game.Click("people/1/removeButton");
    game.Click("okButton");
    CHECK(game.Names() == Names{"Cyril"});
    CHECK_MESSAGE(game.Lines.empty(), game.GetLines());
}

TEST_CASE("a search on a server without other players explains how to meet friends") {
    PeopleGame game;
    game.OpenFriends();
    game.Type("searchInput", "Cyril");
    game.Click("searchButton");
    CHECK(game.Canvas.FindAll("noFriendsYet").at(0)->IsActive());
    CHECK(game.Read("noFriendsText").find("main menu") != std::string::npos);
    CHECK(GetBotName("ricardo") == "Ricardo");  // AI players use the names of rivals from the campaigns
}

TEST_CASE("the search button works again after a failed request") {
    PeopleGame game;
    std::string code;
    game.As("Cyril", [&] { code = game.Server.Session.FriendCode; });
    game.OpenFriends();
    const auto search = [&](const char* field, const std::string& text, const char* button) {
        const LoginSession session = game.Server.Session;
        Gallery::FakeServer::Open(game.App, {});  // replaces the server with one that never answers
        game.Server.Session = session;
        game.Type(field, text);
        game.Hand.Type(Engine::Key::Return);
        game.Settle();
        const auto isSeen = [](const Engine::Node* node) { return node->IsActiveInScene(); };
        if (std::ranges::any_of(game.App.GetOverlay().GetRoot().FindAll("okButton"), isSeen)) game.Click("okButton");
        game.App.Http.SetTransport(Gushmere::Server::InsideAddress, std::make_unique<PromptServer>(game.App.Options));
        game.Click(button);
    };
    search("searchInput", "Cyril", "searchButton");
    CHECK(game.Names() == Names{"Cyril"});
    game.Click("addFriendFriendCodeButton");
    search("friendCodeInputField", code, "friendCodeSearchPopup/again");
    game.Click("found/yesButton");
    CHECK(game.Names() == Names{"Cyril"});
}

TEST_CASE("cosmetics count as saved when the server has them; a name that is taken doesn't") {
    PeopleGame game;
    game.As("Boris", [] {});
    auto& page = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    int closed = 0;
    const auto listening = page.Closed.Subscribe([&](auto&, int) { ++closed; });
    game.Settle();
    CHECK_FALSE(page.HasChanges());
    game.Click("portraits/3");
    game.Click("frames/4");
    CHECK(page.HasChanges());

    game.Server.BaseURL = "local://nowhere";
    game.Hand.Click("confirmationButton");
    game.Settle();
    CHECK(page.HasChanges());
    game.Click("okButton");
    game.Server.BaseURL = Gushmere::Server::InsideAddress;
    game.Click("confirmationButton");
    CHECK_FALSE(page.HasChanges());
    const int own = game.Server.Session.UserID;
    CHECK(game.Get(CosmeticsManager::Instance()->GetCosmeticIds(own, true)) == CosmeticsManager::Ids{3, 16});

    page.usernameInput->Set("Boris");
    game.Type("usernameInput", "");
    game.Click("preview");
    CHECK(game.Read("usernameErrorText") == "Somebody already goes by that name.");
    CHECK_FALSE(page.HasChanges());
    game.Click("resetUsernameButton");
    CHECK(page.usernameInput->Text == "Ada");

    game.Click("portraits/1");
    page.CloseMenu();
    game.Settle();
    CHECK(closed == 0);
    game.Click("cancelButton");
    CHECK(closed == 1);
    CHECK_FALSE(page.HasChanges());
}

TEST_CASE("a name or frame that is chosen before the cosmetics are loaded doesn't change the portrait") {
    PeopleGame game;
    const int own = game.Server.Session.UserID;
    game.Get(game.Server.Ask(Endpoints::SetEquippedCosmetics, {}, {{3, 16}}));
    game.Server.BaseURL = "local://nowhere";
    auto& page = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    game.Settle();
    game.Server.BaseURL = Gushmere::Server::InsideAddress;
    const auto getLook = [&] { return game.Get(CosmeticsManager::Instance()->GetCosmeticIds(own, true)); };
    SUBCASE("a name") {
        page.usernameInput->Set("");
        game.Type("usernameInput", "Adele");
        game.Click("confirmationButton");
        game.Click("okButton");
        CHECK(game.Server.Session.Username == "Adele");
        CHECK(getLook() == CosmeticsManager::Ids{3, 16});
    }
    SUBCASE("a frame") {
        game.Click("frames/2");
        game.Click("confirmationButton");
        CHECK(getLook() == CosmeticsManager::Ids{3, 14});
    }
}

TEST_CASE("a click on Save during the check of a new name saves after the check") {
    PeopleGame game;
    auto& page = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    game.Settle();
    page.usernameInput->Set("");
    game.Hand.Click("usernameInput");
    game.Hand.Type("Adele");
    game.Hand.Click("confirmationButton");
    game.Settle();
    game.Click("okButton");  // confirms the notice that the name can't be changed again soon
    CHECK(game.Server.Session.Username == "Adele");
}

TEST_CASE("a friend's new cosmetics replace the old ones everywhere") {
    PeopleGame game;
    int boris = 0;
    game.As("Boris", [&] { boris = game.Server.Session.UserID; });
    auto& portrait = game.Canvas.AddTemplate<FrameCosmeticData>("widgets/portrait");
    portrait.UpdateCosmetics(boris);
    game.Settle();
    const auto* before = portrait.tenant->Picture;
    const int other = CosmeticsManager::GetUsualPortrait(boris + 1);
    game.As("Boris", [&] { game.Get(game.Server.Ask(Endpoints::SetEquippedCosmetics, {}, {{other, 16}})); });
    CosmeticsManager::Instance()->RefreshSeconds = 0;
    portrait.UpdateCosmetics(boris);
    game.Settle();
    CHECK(portrait.tenant->Picture != before);
}

TEST_CASE("a player without a name chooses one below the portrait, without a warning") {
    PeopleGame game;
    const Models::PostHalvaneUser stranger{"77", "secret", "gushmere", ""};
    game.Get(game.Server.Ask(Endpoints::RequestHalvaneUser, {}, stranger));
    game.Server.SetSession(game.Get(game.Server.Ask(Endpoints::AuthHalvaneUser, {}, {"77", "secret", "gushmere", ""})));
    auto& page = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    game.Settle();
    CHECK(page.usernameInput->Placeholder->IsActiveInScene());
    game.Type("usernameInput", "Zoe");
    game.Click("preview");
    game.Click("confirmationButton");
    CHECK(game.Server.Session.Username == "Zoe");
    CHECK_FALSE(page.HasChanges());
    CHECK_MESSAGE(game.Lines.empty(), game.GetLines());
}

TEST_CASE("unknown cosmetics are replaced by the default ones") {
    ClientGame game;
    const auto find = [](const CosmeticsManager::Ids& ids, CosmeticType type) {
        return CosmeticsManager::GetCosmeticWithType(ids, type).id;
    };
    struct Case {
        CosmeticsManager::Ids Ids;
        int Portrait, Frame;
    };
    for (const Case& known : std::vector<Case>{{{}, 0, 12}, {{-1, 999}, 0, 12}, {{15, 7, 3}, 7, 15}}) {
        CHECK(find(known.Ids, CosmeticType::PORTRAIT) == known.Portrait);
        CHECK(find(known.Ids, CosmeticType::PORTRAIT_FRAME) == known.Frame);
    }
    const auto& all = CosmeticsManager::GetDefinitions();
    for (size_t i = 0; i < all.size(); ++i) CHECK(all[i].id == static_cast<int>(i));
}

TEST_CASE("a profile shows the last requested player, even if older answers arrive later") {
    PeopleGame game;
    int boris = 0, cyril = 0;
    game.As("Boris", [&] { boris = game.Server.Session.UserID; });
    game.As("Cyril", [&] { cyril = game.Server.Session.UserID; });
    auto& page = game.Canvas.AddTemplate<PlayerProfile>("menus/people/profile");
    page.ShowPlayer(boris, "Boris");
    page.ShowPlayer(cyril, "Cyril");
    game.Settle();
    CHECK(game.Read("usernameText") == "Cyril");
    CHECK(game.Read("singleGamesPlayedText") == "of 0 played");
    game.Click("sendFriendRequestButton");
    CHECK(game.Get(game.Server.Ask(Endpoints::GetOpenOutgoingRequests)).at(0).UserID == cyril);
    page.ShowPlayer(game.Server.Session.UserID, "Ada");
    game.Settle();
    CHECK_FALSE(page.sendFriendRequestButton->GetNode().IsActiveInScene());
}

TEST_CASE("after a recording that was watched from a profile, the hub shows that profile again") {
    PeopleGame game;
    int boris = 0;
    game.As("Boris", [&] { boris = game.Server.Session.UserID; });
    SkipOnlineIntroduction();
    auto& before = SceneSwitcher::Instance()->HandOver.PreReplayMenuState;
    before = PreReplayMenuState::ProfileMenuState(boris, "Boris", ProfileMenuOpenedFrom::MP_MENU);
    game.Canvas.AddTemplate<MultiplayerMenu>("menus/hub/hub");
    game.Settle();
    CHECK(game.Read("profileMenu/usernameText") == "Boris");
    CHECK_FALSE(before);
    for (const char* tab : {"friendsTab", "cosmeticsTab", "helpTab", "lobbyTab"}) game.Click(tab);
    CHECK(game.Hand.Find("lobbyMenu").IsActiveInScene());
    CHECK_MESSAGE(game.Lines.empty(), game.GetLines());
}

// Clicks at random while the server answers, refuses or is unavailable.
TEST_CASE("random clicks don't break anything") {
    PeopleGame game;
    for (const char* name : {"Boris", "Cyril", "Dora"}) {
        const int ada = game.Server.Session.UserID;
        game.As(name, [&] {
            game.Get(game.Server.Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(ada)}}));
        });
    }
    auto& friends = game.Canvas.AddTemplate<FriendsList>("menus/people/friends");
    auto& profile = game.Canvas.AddTemplate<PlayerProfile>("menus/people/profile");
    auto& looks = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    Engine::Random random(ReadSeed(7));
    int questions = 0;
    const auto counting = game.Server.RequestStarted.Subscribe([&](auto&, const RequestHelper&) { ++questions; });
    for (int press = 0; press < 30000; ++press) {
        if (press % 100 == 0) {
            const int page = press / 100 % 3;
            friends.GetNode().SetActive(page == 0);
            profile.GetNode().SetActive(page == 1);
            looks.GetNode().SetActive(page == 2);
            game.Server.BaseURL = press / 300 % 3 == 2 ? "local://nowhere" : Gushmere::Server::InsideAddress;
            if (page == 0) friends.Init();
            if (page == 1) profile.ShowPlayer(game.Server.Session.UserID, "Ada");
            if (page == 2) looks.Initialize();
        }
        game.Hand.Click(Engine::PixelPoint{random.Range(0.f, 960.f), random.Range(0.f, 540.f)});
        if (press % 10 == 0) game.Hand.Type("a7");
        if (press % 25 == 0) game.Hand.Type(Engine::Key::Escape);
    }
    game.Settle();
    CHECK(questions > 300);
    CHECK(game.TakeLines("Error: ") == 0);
}

TEST_CASE("a player who has sent a friend request is offered an answer instead of a new request, everywhere") {
    PeopleGame game;
    const int ada = game.Server.Session.UserID;
    int boris = 0;
    std::string code;
    game.As("Boris", [&] {
        boris = game.Server.Session.UserID;
        code = game.Server.Session.FriendCode;
        game.Get(game.Server.Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(ada)}}));
    });
    auto& friends = game.OpenFriends();
    game.Click("addFriendFriendCodeButton");
    game.Type("friendCodeInputField", code);
    CHECK(game.Read("friendCodeSearchPopup/message") == "Already wants to be your friend: accept in the list.");
    friends.GetNode().SetActive(false);

    auto& page = game.Canvas.AddTemplate<PlayerProfile>("menus/people/profile");
    page.ShowPlayer(boris, "Boris");
    game.Settle();
    CHECK(page.friendRequestText->Text == "Accept request");
    game.Click("sendFriendRequestButton");
    CHECK(page.friendRequestText->Text == "You’re already friends.");
    CHECK(game.Get(game.Server.Ask(Endpoints::GetFriends)).size() == 1);

    page.GetNode().SetActive(false);
    friends.GetNode().SetActive(true);
    friends.InitForInvite([](const Person&) {}, {ada, boris});
    game.Settle();
    CHECK(game.Read("friendsFilterLabel").empty());
}

TEST_CASE("a typed name stays while the server checks it") {
    PeopleGame game;
    auto& page = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    int closed = 0;
    const auto listening = page.Closed.Subscribe([&](auto&, int) { ++closed; });
    game.Settle();
    page.usernameInput->Set("");
    game.Hand.Click("usernameInput");
    game.Hand.Type("Adele");
    game.Hand.Click("preview");
    page.CloseMenu();
    CHECK(closed == 0);
    game.Settle();
    game.Click("okButton");  // confirms that the changes should be saved
    CHECK(closed == 1);
    game.Click("okButton");  // confirms the notice that the name can't be changed again soon
    CHECK(game.Server.Session.Username == "Adele");
}

TEST_CASE("new cosmetics are saved even if the new name is taken") {
    PeopleGame game;
    game.As("Boris", [] {});
    auto& page = game.Canvas.AddTemplate<CosmeticsMenu>("menus/people/looks");
    game.Settle();
    const int own = game.Server.Session.UserID, other = CosmeticsManager::GetUsualPortrait(own + 1);
    game.Click("portraits/" + std::to_string(other));
    page.usernameInput->Set("");
    game.Hand.Click("usernameInput");
    game.Hand.Type("Boris");
    game.Hand.Click("preview");
    SUBCASE("the player leaves before the server has checked the name") {}
    SUBCASE("the player leaves after the server has refused the name") { game.Settle(); }
    page.CloseMenu();
    page.GetNode().SetActive(false);
    game.Settle();
    game.Click("okButton");  // confirms that the changes should be saved
    CHECK(game.Get(CosmeticsManager::Instance()->GetCosmeticIds(own, true)).at(0) == other);
    CHECK(game.Server.Session.Username == "Ada");
}
