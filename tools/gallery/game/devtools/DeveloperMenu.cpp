/*
 * Takes pictures of the developer menu and of panels over a level. Each exhibit opens its screen
 * first and then the panel, because OpenPanel works on top of what is there. The campaign and the
 * overrides belong to shared instances, so the exhibits that change them also reset them.
 */
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/level/LevelCheats.hpp"
#include "client/devtools/level/OverrideEditor.hpp"
#include "client/level/LevelScript.hpp"
#include "tools/gallery/game/devtools/Panels.hpp"
#include "tools/gallery/game/level/Played.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Clicks a point that is given by its distances from the left and the upper edge.
void Click(Gallery::Stage& stage, float left, float top) {
    // Window pixels count upwards from the lower edge: in a window 1080 high, a top distance of
    // 104 becomes y 976.
    stage.Hand.Click(Engine::PixelPoint{left, static_cast<float>(stage.App.Screen.Height) - top});
    stage.Hand.Step(2);
}

}  // namespace

PICTURES(developer_menu) {
    Gallery::FakeServer::Open(stage.App, {});
    stage.App.OpenScene(SceneNames::MenuSceneName);
    stage.Hand.Wait(1.6f);
    Panels::Begin();
    stage.Hand.Step(2);
    // The height is a share of the window less a fixed distance: 865.6 pixels from the top if the
    // window is 1080 high.
    Click(stage, 40, static_cast<float>(stage.App.Screen.Height) * 0.82f - 20);
    stage.Save();
    Gallery::OpenPanel(stage, "Start a campaign");
    stage.Save("campaigns");
}

PICTURES(developer_level) {
    Gallery::PlayLevel(stage);
    Gallery::OpenPanel(stage, "Cheats");
    stage.Save("cheats");
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign("gushmere"), 7, "");
    // Needs both the campaign started above and the level that is still open, whose statistics
    // stand in for the totals.
    campaigns.CampaignData()->TotalCampaignStats = *FindOpenLevel()->level->Stats;
    Gallery::OpenPanel(stage, "Campaign totals");
    Click(stage, 221, 104);
    stage.Save("totals");
    campaigns.CampaignSave.reset();
}

PICTURES(developer_overrides) {
    Gallery::PlayLevel(stage, "deepmode");
    ConfigOverrides& overrides = SceneSwitcher::Instance()->configOverrides;
    // Set before the panel opens, so that it has entries to show.
    overrides.GetOverrides<LevelConfig>()["MolePrice"] = Fix32(17.5);
    overrides.GetOverrides<LevelConfig>()["FreeWaterMole"] = Fix32(1);
    Gallery::OpenPanel(stage, "Rule overrides");
    stage.Save();
    // `overrides` is a reference, so this empties the switcher's own overrides and later levels
    // play by the normal rules.
    overrides = {};
}
