#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/input/ClickGuard.hpp"
#include "tests/client/ClientGame.hpp"

// A game in the town of a campaign. To change the campaign's data, do so before calling OpenTown.
//
//   TownGame game("vantrel");
//   game.Data().Occasion = 3;
//   game.OpenTown();
//   game.Visit("bank");
struct TownGame : ClientGame {
    explicit TownGame(const std::string& campaign = "gushmere", bool hasWindow = false,
                      const std::string& language = "english")
        : ClientGame(language, hasWindow) {
        Gushmere::Client::Settings::ShowTutorials.Set(false);
        Campaigns.CurrentSaveName = "mine";
        Campaigns.StartCampaign(Campaigns.FindCampaign(campaign), 77, "");
        Scenes.Reset({Gushmere::Client::GameType::Campaign});
        Scenes.HandOver.Town.IsSameVisit = true;  // prevents characters from speaking on arrival
    }
    Gushmere::Campaign::CampaignData& Data() { return *Campaigns.CampaignData(); }
    Gushmere::Campaign::TenantData& Player() { return Data().ActivePlayer(); }
    Gushmere::Client::MainStreet& OpenTown() {
        Scene = &Scenes.LoadScene("town");
        Hand.Step(3);
        Engine::ClickGuard::Of(App).Forget();
        return Street();
    }
    Gushmere::Client::MainStreet& Street() { return Gushmere::Client::MainStreet::Of(*App.FindScene("town")); }
    // Clicks a building and waits until its shopkeeper has come out.
    void Visit(const std::string& building) {
        Street().BuildingClicked(Gushmere::Client::BuildingType::NONE);
        Hand.Step(2);
        Hand.Click("street/" + building);
        Hand.Wait(2);
    }

    Gushmere::Client::CampaignManager& Campaigns = *Gushmere::Client::CampaignManager::Instance();
    Gushmere::Client::SceneSwitcher& Scenes = *Gushmere::Client::SceneSwitcher::Instance();
    Engine::Scene* Scene = nullptr;
};
