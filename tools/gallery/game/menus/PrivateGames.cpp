/*
 * Takes pictures of the help for online games and of the menu for a new private game, both reached
 * through the main menu. A common helper sets up the fake server, the looks and the progress, then
 * clicks its way into the lobby. Its flag decides whether the help appears on arrival or the lobby
 * is free to use at once.
 */
#include "client/app/SceneSwitcher.hpp"
#include "client/menus/hub/NewPrivateGameMenu.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere::Client;

namespace {

void OpenHub(Gallery::Stage& stage, bool isNewcomer) {
    Gallery::FakeServer::Open(
        stage.App,
        {{"/privategame", {"{\"Lobbies\":[],\"SingleGameLobbies\":[]}"}},
         {"/matchmaking/", {"[]"}},
         {"/friends/friendcode/find", {R"({"UserName":"Isidor","UserID":15,"FriendCode":"GU5HM3R3"})"}},
         {"/friends",
          {R"([{"Username":"Cy","UserID":5,"FriendCode":"M3N4B5V6"},{"Username":"石油大王","UserID":8,"FriendCode":"5TGB6YHN"}])"}}});
    // These are the players who can take a seat in the new game: the player, the two friends from
    // the answer above, and user 15, who is found by code.
    CosmeticsManager::Instance()->SetCosmeticIds(1, {2, 14});
    CosmeticsManager::Instance()->SetCosmeticIds(5, {5, 16});
    CosmeticsManager::Instance()->SetCosmeticIds(8, {9, 13});
    CosmeticsManager::Instance()->SetCosmeticIds(15, {7, 17});
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    progress.SeenMultiplayerIntro = !isNewcomer;
    progress.DisplayedWarnings.emplace_back("mp");
    stage.App.OpenScene(SceneNames::MenuSceneName);
    stage.Hand.Step(3);
    stage.Hand.Click("online");
    stage.Hand.Step(3);
}

}  // namespace

PICTURES(online_help) {
    OpenHub(stage, true);
    stage.Save("1");
    // The first page is already open, so six clicks lead through the remaining pages, and the page
    // number serves as the name of the picture.
    for (const char* page : {"2", "3", "4", "5", "6", "7"}) {
        stage.Hand.Click("rightButton");
        stage.Hand.Step(2);
        stage.Save(page);
    }
}

PICTURES(private_game) {
    const auto click = [&](const char* id) {
        stage.Hand.Click(id);
        stage.Hand.Step(4);
    };
    OpenHub(stage, false);
    click("inviteToGame");
    stage.Save("empty");
    click("guests/1/invite");
    stage.Save("invite");
    // The second seat goes to the first friend in the list, while the third is filled through a
    // friend code, so both ways of inviting are used before the level is chosen.
    click("people/0/yesButton");
    click("guests/2/invite");
    click("addFriendFriendCodeButton");
    click("friendCodeInputField");
    stage.Hand.Type("GU5HM3R3");
    // Typing doesn't go through the helper above, so the steps for the answer to arrive are needed
    // here.
    stage.Hand.Step(4);
    click("found/yesButton");
    click("areas/3/choose");
    stage.Save("level");
    click("campaignTab");
    stage.Save("campaign");
}
