#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/tutorials/level/Lesson.hpp"

// Opens a level of a campaign with all its lessons. Year 0 is the guided land before the first year.
struct SchoolYear {
    int Year = 0;
    std::vector<std::string> Upgrades = {};
    const char* Campaign = "gushmere";
    int Land = 0;  // index among the estates that are for sale this year

    Engine::Scene& Open() const {
        using namespace Gushmere::Client;
        Settings::ShowTutorials.Set(true);
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.CurrentSaveName = "school";
        campaigns.StartCampaign(campaigns.FindCampaign(Campaign), 77, "");
        campaigns.CampaignSave->TutorialData.IsInitialTutorial = Year == 0;
        Gushmere::Campaign::CampaignData& data = *campaigns.CampaignData();
        if (Year > 0) {
            data.Occasion = Year;
            const auto first =
                std::ranges::find(data.Estates, data.GetCurrentAreaIndex(), &Gushmere::Campaign::Estate::AreaIndex);
            data.ActivePlayer().CurrentEstateID = (first + Land)->ID;
            data.ActivePlayer().OwnedUpgrades = Upgrades;
        }
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        scenes.Reset({Gushmere::Client::GameType::Campaign});
        return scenes.LoadLevel();
    }
};

// Returns whether a lesson is currently shown.
inline bool IsInLesson(Engine::App& app) {
    Engine::Scene* level = app.FindScene("level");
    return level && level->Find("lesson")->Get<Gushmere::Client::Lesson>();
}
