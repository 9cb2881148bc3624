#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/helpers/Settings.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/level/Pupil.hpp"

using namespace Gushmere::Client;

// Each message of the guided land, as somebody sees it who does what he is told.
PICTURES(lesson_first) {
    SetBool("Settings.ShowTutorials", true);
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.CurrentSaveName = "school";
    campaigns.StartCampaign(campaigns.FindCampaign("gushmere"), 77, "");
    campaigns.CampaignSave->TutorialData.IsInitialTutorial = true;
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.Reset();
    scenes.IsCampaign = true;
    scenes.LoadLevel();
    Pupil pupil(stage.App, stage.Hand);
    int count = 0;
    pupil.Reads = [&](const std::string&) {
        stage.Hand.Wait(0.45f);  // the finger comes down
        stage.Save(std::to_string(++count));
    };
    for (int i = 0; i < 600 && campaigns.IsInitialTutorial(); ++i) {
        if (!pupil.Act()) stage.Hand.Wait(0.25f);
    }
}
