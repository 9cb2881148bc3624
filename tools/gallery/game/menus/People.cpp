/*
 * Takes pictures of the friends list, the player profile and the menu for looks, without the lobby
 * around them. A shared helper opens a fake server with a small circle of players, and another
 * puts the page under test on a cork board like that of the online menu. The blocks then load the
 * page, let a few steps pass for the answers to arrive, and save. They can replace single answers
 * between two pictures, as the helper returns the server's answers by reference.
 */
#include "client/menus/people/CosmeticsMenu.hpp"
#include "client/menus/people/FriendsList.hpp"
#include "client/menus/people/PlayerProfile.hpp"
#include "engine/resources/Resources.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere::Client;

namespace {

// The returned reference leads to the answers in use, so a caller can change or add some at any
// time. A page shows the change when it asks the server again.
Gallery::FakeServer::Answers& OpenServerWithPeople(Gallery::Stage& stage) {
    CosmeticsManager& looks = *CosmeticsManager::Instance();
    // The first id stays within 0 to 11 and the second within 12 to 19; user 5 gets 29 % 12 = 5
    // and 12 + 15 % 8 = 19. As 5 and 12 share no divisor, and neither do 3 and 8, neighbouring
    // users look different and no pair of ids occurs twice among these users.
    for (int user = 1; user < 20; ++user) looks.SetCosmeticIds(user, {(user * 5 + 4) % 12, 12 + user * 3 % 8});
    // Details are given for user 5 alone, so another profile needs its own entries. The search
    // names 3 matches of 27 in total, so the page has more matches than it can list. A new name
    // passes the first check but is turned down by the second with status 400. The friends list
    // spells its key Username, while the requests and matches use UserName.
    return Gallery::FakeServer::Open(
        stage.App,
        {{"/friends/outgoing", {R"([{"UserName":"Mathilda","UserID":4,"FriendCode":"AB12CD34"}])"}},
         {"/friends/incomming",
          {R"([{"UserName":"Bo","UserID":2,"FriendCode":"QX9T41LM"},{"UserName":"老王","UserID":3,"FriendCode":"7HHK2P0V"}])"}},
         {"/friends",
          {R"([{"Username":"Cy","UserID":5,"FriendCode":"M3N4B5V6"},{"Username":"Delphine_III","UserID":6,"FriendCode":"1QAZ2WSX"},
               {"Username":"Ezra","UserID":7,"FriendCode":"3EDC4RFV"},{"Username":"石油大王","UserID":8,"FriendCode":"5TGB6YHN"},
               {"Username":"Florence","UserID":9,"FriendCode":"7UJM8IKO"},{"Username":"Gwen","UserID":10,"FriendCode":"9OLP0QWE"},
               {"Username":"Humphrey","UserID":11,"FriendCode":"ZXCVB123"}])"}},
         {"/friends/find?",
          {R"({"Matches":[{"UserName":"Eleanor","UserID":12,"FriendCode":"T3T3T3T3"},{"UserName":"Elias","UserID":13,"FriendCode":"P0P0P0P0"},
               {"UserName":"Elvira","UserID":14,"FriendCode":"L1L1L1L1"}],"TotalMatches":27})"}},
         {"/friends/friendcode/find", {R"({"UserName":"Isidor","UserID":15,"FriendCode":"GU5HM3R3"})"}},
         {"/users/5", {R"({"SteamID":0,"FriendCode":"M3N4B5V6","DisplayName":"Cy","Blocked":false})"}},
         {"/users/5/stats",
          {R"({"UserID":5,"DisplayName":"Cy","Stats":[{"Label":"campaign_first_total","Value":12},{"Label":"campaign_second_total","Value":7},
               {"Label":"campaign_third_total","Value":3},{"Label":"single_games_won","Value":41},{"Label":"single_games_played","Value":96}]})"}},
         {"/users/5/topchallenges", {R"({"UserID":5,"RankedChallengeScores":[
               {"ChallengeID":1,"Province":"snow","StartDate":639079200000000000,"EndDate":639080064000000000,"Depth":0,"Money":48210,"Position":1},
               {"ChallengeID":2,"Province":"deepmode","StartDate":639085248000000000,"EndDate":639087840000000000,"Depth":8450,"Money":9120,"Position":14},
               {"ChallengeID":3,"Province":"desert","StartDate":639095616000000000,"EndDate":639096480000000000,"Depth":0,"Money":31755,"Position":208}]})"}},
         {"/users/canchangeusername", {"true"}},
         {"/halvane/UsernameChangeValid", {"already_in_use", 400}}});
}

// Opens a page on the board of the online menu.
template <class Page>
Page& OpenOnBoard(Gallery::Stage& stage, const char* layout) {
    // The page type must be the component that the layout carries, as it is returned by reference
    // for the caller to drive.
    Engine::Node& canvas = stage.OpenCanvas();
    Engine::Node& board = canvas.AddChild("board");
    board.SetAnchors({0, 0}, {1, 1});
    board.SetSize({800, 800});
    auto& cork = board.Add<Engine::Image>();
    cork.Picture = stage.App.Resources.GetSprite("board/cork");
    cork.Shape = Engine::Image::Form::Tiled;
    Engine::Node& place = canvas.AddChild("place");
    place.SetAnchors({0, 0}, {1, 1});
    // The anchors span the whole canvas, so the size is a difference from it: a canvas of 1280 by
    // 720 leaves 1200 by 524 for the page. Together with the shift by 58, this keeps more room
    // free on one side than on the other.
    place.SetSize({-80, -196});
    place.SetPosition({0, -58});
    return place.AddTemplate<Page>(layout);
}

}  // namespace

PICTURES(friends) {
    auto& server = OpenServerWithPeople(stage);
    auto& page = OpenOnBoard<FriendsList>(stage, "menus/people/friends");
    // The list is loaded by this call, and calling it again further down loads it anew.
    page.Init();
    stage.Hand.Step(5);
    stage.Save();
    stage.Hand.Click("searchInput");
    stage.Hand.Type("el");
    stage.Hand.Click("searchButton");
    stage.Hand.Step(5);
    stage.Save("search");
    stage.Hand.Click("addFriendFriendCodeButton");
    stage.Hand.Step(2);
    stage.Save("code");
    stage.Hand.Click("friendCodeInputField");
    // The code is typed in small letters, although the answer has it in capitals. No button
    // follows, as the lookup starts from the typing itself.
    stage.Hand.Type("gu5hm3r3");
    stage.Hand.Step(5);
    stage.Save("code_found");
    stage.Hand.Click("window/close");
    // The assignments run from right to left, so all three lists become empty. The help for a
    // player without friends needs all of them to be so.
    server["/friends"] = server["/friends/incomming"] = server["/friends/outgoing"] = {"[]"};
    page.Init();
    stage.Hand.Step(5);
    stage.Save("none");
}

PICTURES(profile) {
    auto& server = OpenServerWithPeople(stage);
    // User 1 is the player. The statistics and challenges are copied from user 5, so these entries
    // must already exist in the shared answers.
    server["/users/1"] = {R"({"SteamID":0,"FriendCode":"K7PM2XQA","DisplayName":"Ada","Blocked":false})"};
    server["/users/1/stats"] = server["/users/5/stats"];
    server["/users/1/topchallenges"] = server["/users/5/topchallenges"];
    auto& page = OpenOnBoard<PlayerProfile>(stage, "menus/people/profile");
    page.ShowPlayer(5, "Cy");
    stage.Hand.Step(5);
    stage.Save();
    page.ShowPlayer(1, "Ada");
    stage.Hand.Step(5);
    stage.Save("own");
    // The icon for editing is used on the player's own profile, so this must follow the second
    // ShowPlayer.
    stage.Hand.Click("EditIcon");
    stage.Hand.Step(5);
    stage.Save("renaming");
}

PICTURES(looks) {
    OpenServerWithPeople(stage);
    OpenOnBoard<CosmeticsMenu>(stage, "menus/people/looks");
    stage.Hand.Step(5);
    stage.Save();
    stage.Hand.Click("portraits/8");
    stage.Hand.Click("frames/5");
    stage.Hand.Click("usernameInput");
    stage.Hand.Type("lope");
    // Clicking outside the input field ends the typing before the picture is taken.
    stage.Hand.Click("preview");
    stage.Hand.Step(5);
    stage.Save("changed");
}
