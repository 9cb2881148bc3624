#include "client/app/PlayerChanges.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/online/HalvaneHelper.hpp"

namespace Gushmere::Client {

PlayerChanges::PlayerChanges()
    : playerLeaving(HalvaneHelper::Instance()->playerLeaving.Subscribe([](auto&, auto&) { Leave(); })),
      loggedOut(HalvaneHelper::Instance()->logoutEvent.Subscribe([](auto&, auto&) { Leave(); })) {}

void PlayerChanges::Leave() {
    const Engine::App& app = GetRunningApp();
    if (app.FindScene(SceneNames::TownSceneName)) CampaignManager::Instance()->SaveCurrentCampaign(false);
    if (!app.FindScene(SceneNames::StartupSceneName))
        // Opens the start screen. An open level saves itself when it is closed.
        SceneSwitcher::Instance()->LoadStartupScreen(false);
}

}  // namespace Gushmere::Client
