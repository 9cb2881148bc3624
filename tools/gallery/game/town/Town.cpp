#include "tools/gallery/game/town/Town.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Settings.hpp"

using namespace Gushmere::Client;

MainStreet& Gallery::OpenTown(Stage& stage, const std::string& campaign, int occasion,
                              const std::function<void(Gushmere::Campaign::CampaignData&)>& change) {
    stage.Clear();
    Settings::ShowTutorials.Set(false);
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.CurrentSaveName = "gallery";
    campaigns.StartCampaign(campaigns.FindCampaign(campaign), 77, "");
    campaigns.CampaignData()->Occasion = occasion;
    if (change) change(*campaigns.CampaignData());
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.Reset({GameType::Campaign});
    scenes.HandOver.Town.IsSameVisit = true;  // otherwise, the people in town would start speaking
    Engine::Scene& scene = scenes.LoadScene(SceneSwitcher::TownSceneName);
    stage.Hand.Wait(4);
    return MainStreet::Of(scene);
}
