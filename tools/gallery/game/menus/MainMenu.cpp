#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Desktop.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/menus/FakeChallenges.hpp"
#include "tools/gallery/game/menus/OpenMenu.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

void KeepCampaign(const char* name, int occasion) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign(name), 7, "");
    campaigns.CampaignData()->Occasion = occasion;
    SavefileHelper::Instance()->SaveCampaign(*campaigns.CampaignSave, name);
    campaigns.CampaignSave.reset();
}

struct Pages {
    Gallery::Stage& Stage;
    void Click(const char* id) {
        Stage.Hand.Click(id);
        Stage.Hand.Wait(0.6f);
    }
};

// Deletes all saves and the player's progress, as if the game had never been played.
void BeginAnew() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    for (const CampaignKind& kind : CampaignKinds) saves.DeleteCampaignSave(kind.SaveName);
    saves.DeleteSingleGameSave(SingleGameSaveType::SingleGame);
    saves.Progress() = {};
}

}  // namespace

PICTURES(main_menu) {
    auto& server = Gallery::FakeServer::Open(stage.App, {});
    Gallery::FakeChallenge{.Count = 2000}.Tell(server);
    BeginAnew();
    Gallery::OpenMenu(stage);
    stage.Save("newcomer");
    KeepCampaign("gushmere", 4);
    Gallery::OpenMenu(stage);
    stage.Save("one_save");
    Desktop::Instance()->IsDesktop = false;
    Gallery::OpenMenu(stage);
    stage.Save("phone");
    Desktop::Instance()->IsDesktop = true;
    KeepCampaign("underground", 7);
    Gallery::OpenMenu(stage);
    stage.Save("underground");
    KeepCampaign("vantrel", 2);
    Gallery::OpenMenu(stage);
    stage.Save("vantrel");
    server["/motd"] = {
        R"({"MotdItems":[{"Message":"Sunday at eight:#everybody on the island!","VisibleUntil":3155378975999999999}]})"};
    Gallery::OpenMenu(stage);
    stage.Save("message");
    stage.Hand.Click("settings");
    stage.Hand.Wait(0.6f);
    stage.Save("settings");
    BeginAnew();
    OpenMenu(stage);
    stage.Hand.Click("online");
    stage.Hand.Wait(0.6f);
    stage.Save("before_online");
    stage.ClosePopups();
}

PICTURES(new_campaign) {
    Gallery::FakeServer::Open(stage.App, {});
    BeginAnew();
    Gallery::OpenMenu(stage);
    Pages pages{stage};
    pages.Click("firstCampaign");
    stage.Save("choice");
    pages.Click("kinds/1/choose");
    stage.Save("warning");
    stage.ClosePopups();
    pages.Click("kinds/0/choose");
    stage.Save("characters");
    pages.Click("leftCharacters/0/choose");
    stage.Save("left");
    pages.Click("rightCharacters/1/choose");
    stage.Save("right");
    KeepCampaign("gushmere", 4);
    KeepCampaign("underground", 11);
    SavefileHelper::Instance()->Progress().HasWonGushmere = true;
    Gallery::OpenMenu(stage);
    pages.Click("continueCampaign");
    stage.Save("continue");
    pages.Click("back");
    pages.Click("newCampaign");
    pages.Click("kinds/0/choose");
    stage.Save("difficulty");
    pages.Click("expertDifficulty");
    stage.Save("anew");
    pages.Click("okButton");
    stage.Save("expert");
    BeginAnew();
}

PICTURES(single_game) {
    Gallery::FakeServer::Open(stage.App, {});
    BeginAnew();
    Gallery::OpenMenu(stage);
    Pages pages{stage};
    pages.Click("singleGame");
    stage.Save("locked_lands");
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    progress.HasWonGushmere = true;
    progress.HighestGushmereArea = progress.HighestVantrelArea = progress.HighestUndergroundArea = 9;
    pages.Click("singleGameMenu/back");
    pages.Click("singleGame");
    pages.Click("landPanels/6/choose");
    stage.Save("all_open");
    pages.Click("singleGameMenu/seedInput");
    stage.Hand.Type(Engine::Key::Backspace);
    stage.Hand.Step(3);
    stage.Save("short_number");
    SingleGameSave left;
    left.LevelProgressData.emplace();
    left.LevelProgressData->ReplayVersion = Level::LATEST_REPLAY_VERSION;
    left.LevelProgressData->Origin = PackOrigin({});
    left.LevelProgressData->SingleGameLevelInput.emplace();
    left.LevelProgressData->SingleGameLevelInput->Province = "snow";
    SavefileHelper::Instance()->SaveSingleGameSave(left);
    Gallery::OpenMenu(stage);
    pages.Click("singleGame");
    stage.Save("left_land");
    stage.ClosePopups();
    BeginAnew();
}
