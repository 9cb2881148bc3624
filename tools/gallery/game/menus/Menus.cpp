/*
 * Takes pictures of the start screen and of the online lobby while a fake server supplies the
 * answers. The helpers at the top build invitations, matches and campaigns, which the lobby block
 * turns into JSON for that server. The picture blocks set the answers before they open a scene,
 * then move through it with the stage's hand and save what is shown under a state name. Their
 * steps build on one another, as a click needs the page or popup that the lines before it opened.
 * Preferences, progress and the server address are shared, so a change to them also reaches the
 * steps that follow.
 */
#include "base/Binary.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/menus/StartupScreen.hpp"
#include "client/menus/hub/LobbyMenu.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/CopyPacking.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/menus/FakeSave.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Deadlines are counted in ticks, so this lets them be written as the current time plus a number
// of hours.
constexpr int64_t Hour = 3600 * DateTime::TicksPerSecond;

// The score belongs to Ada, and a score of 0 also clears the flag after isOver. While the match
// runs, Bo has 0 points and the fourth seat has -1 and no name; once it is over, Bo has 14200
// points and the seat is Cy's. Match 5 with 8000 points thus ends with 8000, 14200, 11050 and
// 3100, which puts Ada third.
Models::SingleGameInfo MakeSingleGame(int match, const char* area, int score, bool isOver) {
    const int64_t now = DateTime::Now().Ticks;
    Models::SingleGameInfo game{match, now + 20 * Hour, now + 30 * Hour, area, isOver, score != 0, "", {}, {}};
    game.PlayerResults = {{1, 1, score, false, "Ada"}, {2, 2, isOver ? 14200 : 0, false, "Bo"}};
    game.PlayerResults.push_back({3, 3, isOver ? 11050 : 9800, false, "石油大王"});
    game.PlayerResults.push_back({4, isOver ? 4 : -1, 3100, !isOver, isOver ? "Cy" : ""});
    return game;
}

Models::RoomInvitesResponse MakeInvites() {
    Models::RoomInvitesResponse invites;
    Models::MakePrivateSingleGame land;
    land.Province = "snow";
    land.OilSupply = 19500;
    land.RockAmount = 2;
    land.GasSupply = 2800;
    Models::RoomInvitesResponse::LobbyInfo open{
        {{"Ada", false, false}, {"Bo", true, false}, {"Cy", false, false}}, 7, "Bo", {}, land};
    invites.SingleGameLobbies = {open, open};
    // The second lobby starts as a copy and keeps the same land, so its id, users and creator are
    // replaced to tell the two apart. The ids 7, 8 and 9 stay distinct across both lists.
    invites.SingleGameLobbies[1].ID = 8;
    invites.SingleGameLobbies[1].Users = {{"Ada", true, false}, {"Bo", true, false}, {"Cy", false, true}};
    invites.SingleGameLobbies[1].CreatorName = "Ada";
    invites.Lobbies = {{{{"Ada", false, false}, {"Bo", true, false}}, 9, "Bo", {{20000, 20, 2880, "vantrel"}}, {}}};
    return invites;
}

// A user of -1 marks an AI, which sets the flag in the third place.
Models::PlayerStatus MakePlayer(int user, int occasion, int played) {
    return {user, user, user == -1, occasion, occasion, occasion, played, 0, 0, 20};
}

// Creates a campaign in which the second player is an AI and the third is still playing the level.
Models::ActiveCampaign MakeCampaign(int id, int occasion, bool needsPlayer, bool isOver) {
    Models::ActiveCampaign game;
    game.ID = id;
    game.DefinitionName = "gushmere_online";
    game.DefinitionVersion = 1;
    // Names, tenants and statuses belong together by position. The empty second name goes with the
    // status of user -1 below.
    game.PlayerNames = {"Ada", "", "石油大王", "Cy"};
    game.TenantNames = {"jill", "fred", "henry", "annabel"};
    // The player is one occasion further behind when it's their turn. With occasion 3 and
    // needsPlayer, the four players have played up to 1, 2, 1 and 2; without it, the first one
    // would be at 2 as well.
    game.PlayerStatuses = {MakePlayer(1, occasion, needsPlayer ? occasion - 2 : occasion - 1),
                           MakePlayer(-1, occasion, occasion - 1), MakePlayer(3, occasion, occasion - 2),
                           MakePlayer(4, occasion, occasion - 1)};
    game.PlayerStatuses[3].LatestStockOccasion = 0;
    // The negative amount lets the lobby also show a campaign in debt.
    game.Money = needsPlayer ? 18400 : -250;
    game.Stocks = 17;
    // The field holds eight bits, so the occasion must not exceed 127.
    game.PlayerOccasion = static_cast<int8_t>(occasion);
    game.GameFinished = isOver;
    game.TurnEnd = DateTime::Now().Ticks + 41 * Hour;
    game.TimeStamp.Bytes = Base::Bytes(8);
    return game;
}

}  // namespace

PICTURES(startup) {
    Gallery::FakeServer::Open(
        stage.App,
        {{"/version", {ToJson(Models::GameVersion{})}},
         {"/halvane/createuser", {ToJson(Models::RequestHalvaneUser{})}},
         {"/halvane/allowedusername", {"true"}},
         {"/halvane/authenticate",
          {ToJson(Models::HalvaneAuthUserResponse{"e30=.eyJleHAiOjk5OTk5OTk5OTl9.", "Ada", 1, false, "K7PM2XQA"})}}});
    stage.App.OpenScene(SceneNames::StartupSceneName);
    // The waits add up to moments of the opening titles: the pictures show them 1, 4 and 6 seconds
    // after the scene was opened. At 9 seconds the start screen is expected, so changing one wait
    // moves all pictures after it.
    stage.Hand.Wait(1);
    stage.Save("advice");
    stage.Hand.Wait(3);
    stage.Save("maker");
    stage.Hand.Wait(2);
    stage.Save("publisher");
    stage.Hand.Wait(3);
    stage.ClosePopups();  // closes the age reminder of the first start
    stage.Save("start");
    stage.Hand.Click("serverButton");
    stage.Save("server");
    stage.ClosePopups();
    stage.Hand.Click("ageReminderButton");
    stage.Save("age");
}

// The start screen's questions about a server that the player chose.
PICTURES(startup_question) {
    stage.App.Preferences.SetInt("playerpref_agewarning_firsttime", 1);  // the first start reminds of the age limit
    constexpr const char* Address = "https://games.example.org";
    const int version = Versions::Instance()->GameVersion;
    // Runs the start screen from the beginning for one state, with its own set of answers. States
    // that aren't wanted return before anything is opened, which saves their waiting time. The
    // scene is closed at the end, so that the next state opens it anew and asks the server again.
    const auto save = [&](const char* state, const Gallery::FakeServer::Answers& answers) {
        if (!stage.IsWanted(state)) return;
        stage.ClosePopups();
        Gallery::FakeServer::Open(stage.App, answers, Address);
        MultiplayerManager::Instance()->SetBaseURL(Address);  // otherwise the start screen uses the publisher's server
        stage.App.OpenScene(SceneNames::StartupSceneName);
        stage.Hand.Step(2);
        stage.Hand.Click(Engine::PixelPoint{400, 250});  // skips the opening titles
        stage.Hand.Wait(3);
        stage.Save(state);
        stage.App.FindScene(SceneNames::StartupSceneName)->Close();
        stage.Hand.Step();
    };
    CloudSaveData copy;
    copy.CampaignSaves = {Gallery::MakeSave("gushmere", 25, 48)};
    copy.CampaignSaveNames = {SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE};
    CampaignSave own = Gallery::MakeSave("gushmere", 4, 7);
    SavefileHelper::Instance()->SaveCampaign(own, copy.CampaignSaveNames[0]);
    // The copy is later than the local save by a single tick, and its game is also much further
    // on, so the two saves clearly differ.
    copy.CampaignSaves[0].Timestamp = {own.Timestamp.Ticks + 1};
    copy.CampaignSaves[0].SaveHistory = {{{1, 1}}};
    // Enters the current account both as the owner of the saves and as the last one installed, so
    // the local saves count as belonging to this account.
    for (const char* setting : {InstallationAccount::OwnerOfSaves, InstallationAccount::LastInstalled})
        stage.App.Preferences.SetString(setting, InstallationAccount::Open().UserId);
    // The copy is packed with this installation's own key and then sent as Base64 text, the form
    // in which the cloud save answer carries it.
    const Base::Bytes packed = PackCopy(copy, InstallationAccount::GetSealKey());
    Gallery::FakeServer::Answers answers{
        {"/version", {ToJson(Models::GameVersion{version, version, 1})}},
        {"/halvane/createuser", {ToJson(Models::RequestHalvaneUser{})}},
        {"/halvane/authenticate",
         {ToJson(Models::HalvaneAuthUserResponse{"e30=.eyJleHAiOjk5OTk5OTk5OTl9.", "Ada", 1, false, "K7PM2XQA"})}},
        {"/halvane/allowedusername", {"true"}},
        {"/cloudsave", {ToJson(Models::GetCloudSave{1, 1, Base::ToBase64(packed)})}}};
    save("saves", answers);
    // From here on, the answers are changed in place and the changes add up. The saves are tried
    // first with a server error, then with text that PackCopy didn't make, and this last answer
    // stays for the states that follow.
    answers["/cloudsave"] = {"", 500};
    save("unread_saves", answers);
    answers["/cloudsave"] = {ToJson(Models::GetCloudSave{1, 1, "bm90aGluZw=="})};
    save("damaged_saves", answers);
    // With game version 30, the first two numbers of the answer were 30 and 30 so far. They become
    // 30 and 31 for the newer state, then 31 and 31 for the too_new state, where even the first
    // one exceeds the running version.
    answers["/version"] = {ToJson(Models::GameVersion{version, version + 1, 1})};
    save("newer", answers);
    answers["/version"] = {ToJson(Models::GameVersion{version + 1, version + 1, 1})};
    save("too_new", answers);
    // Passes an empty set of answers and leaves the collected ones untouched for the next states.
    save("no_answer", {});
    // The version must match again, or the question about the version would still be part of the
    // next pictures.
    answers["/version"] = {ToJson(Models::GameVersion{version, version, 1})};
    answers["/halvane/authenticate"] = {"", 401};
    save("refused", answers);
    // Keeps a different key for the same address. This comes after the other states, so that they
    // run before the key is replaced.
    InstallationAccount::KeepServer("another's key", Address);
    save("another", answers);
    // Undoes the address that the states above have set, as the manager is shared.
    MultiplayerManager::Instance()->SetBaseURL(InternalServerAddress);
    SavefileHelper::Instance()->RemoveNotice("cloud_replaced");  // would reappear until somebody closes it
}

PICTURES(lobby) {
    auto& server = Gallery::FakeServer::Open(
        stage.App, {{"/privategame", {"{\"Lobbies\":[],\"SingleGameLobbies\":[]}"}}, {"/matchmaking/", {"[]"}}});
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    // An unseen intro makes the lobby start with its help pages, while the "mp" warning is entered
    // as already displayed.
    progress.SeenMultiplayerIntro = false;
    progress.DisplayedWarnings.emplace_back("mp");
    // Places count from 0 and agree with the scores of match 5 below: Bo leads with 14200 points
    // and has place 0, the third player has 1, Ada with 8000 has 2 and Cy has 3. Match 3 gets no
    // entry here.
    progress.MpSingleGameResults = {{5, {{1, 2}, {2, 0}, {3, 1}, {4, 3}}}};
    stage.App.OpenScene(SceneNames::MenuSceneName);
    stage.Hand.Step(3);
    stage.Hand.Click("online");
    stage.Hand.Step(3);
    stage.Save("help");
    // The help has seven pages, so six clicks reach the last one and the seventh leaves it.
    for (int page = 0; page < 7; ++page) {
        stage.Hand.Click("rightButton");
        stage.Hand.Step(3);
    }
    stage.Save("empty");
    // The reference leads to the answers in use, so emptying them takes effect without opening the
    // server again. The former answers are kept and put back after the picture.
    const auto lists = std::exchange(server, {});
    stage.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetAndShowGamesList();
    stage.Hand.Step(3);
    stage.ClosePopups();
    stage.Save("no_answer");
    server = lists;
    server["/privategame"] = {ToJson(MakeInvites())};
    server["/matchmaking/singlegames"] = {
        ToJson(std::vector{MakeSingleGame(1, "snow", 0, false), MakeSingleGame(2, "desert", 7350, false),
                           MakeSingleGame(3, "island", 12900, true), MakeSingleGame(5, "cliffs", 8000, true)})};
    // These are the full results of a match. Ada's 12900 points are the score of match 3, whose
    // recap is opened at the end.
    server["/singlegame/"] = {
        R"({"PlayerResults":[{"UserID":1,"PlayerID":1,"UserName":"Ada","Score":12900},{"UserID":2,"PlayerID":2,"UserName":"Bo","Score":14200,"Badge":"badge_clean"},
            {"UserID":3,"PlayerID":3,"UserName":"石油大王","Score":11050},{"UserID":4,"PlayerID":4,"UserName":"Cy","Score":-3100}]})"};
    stage.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetAndShowGamesList();
    stage.Hand.Step(3);
    stage.Save("games");
    stage.Hand.Click("notes/0/paper");
    stage.Hand.Step(3);
    stage.Save("invitation");
    stage.Hand.Click("invitePopup/window/close");
    stage.Hand.Click("notes/1/paper");
    stage.Hand.Step(3);
    stage.Save("invitation_to_level");
    stage.Hand.Click("invitePopup/window/close");
    server["/matchmaking/games"] = {ToJson(std::vector{
        MakeCampaign(21, 3, true, false), MakeCampaign(22, 5, false, false), MakeCampaign(23, 9, false, true)})};
    Models::GetCampaignDefinition definition;
    // Uses the real rules of the campaign that MakeCampaign names, so the definition name and this
    // path must be changed together.
    definition.CampaignDefinition = GetRuleText("Configs/campaign/gushmere_online");
    server["/campaigns"] = {ToJson(definition)};
    server["/campaign/"] = {"{}"};
    // The lobby doesn't learn of changed answers by itself, so the list is fetched again after the
    // campaigns have been added.
    stage.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetAndShowGamesList();
    stage.Hand.Step(5);
    stage.Hand.Click("notes/2/info");
    stage.Hand.Step(3);
    stage.Save("info");
    stage.Hand.Click("gameInfo/away");
    stage.Hand.Click("deleteToggle");
    stage.Hand.Step(3);
    stage.Save("leaving");
    // The second click on the toggle ends the mode for leaving games before the result is shown.
    stage.Hand.Click("deleteToggle");
    server["/matchmaking/games"] = {"[]"};
    // Gives the other three players of the match different looks; user 2 gets the ids 2 and 14,
    // user 4 gets 4 and 16.
    for (int user = 2; user < 5; ++user) CosmeticsManager::Instance()->SetCosmeticIds(user, {user, 12 + user});
    // Must be set before the list is fetched again, and must name a match that is over in the
    // answers, as match 3 is.
    SceneSwitcher::Instance()->SingleGameRecapToDisplay = 3;
    stage.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetAndShowGamesList();
    // Stops while the result is still on its way down; the longer wait after the picture lets it
    // come to rest.
    stage.Hand.Wait(2.3f);
    stage.Save("result_dropping");
    stage.Hand.Wait(4);
    stage.Save("result");
}
