#include "client/app/PlayerChanges.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/online/HalvaneHelper.hpp"

namespace Gushmere::Client {
namespace {

// Saves the open town. An open level saves itself when it is closed.
void SaveTown() {
    if (GetRunningApp().FindScene(SceneNames::TownSceneName)) CampaignManager::Instance()->SaveCurrentCampaign(false);
}

bool IsInStartScreen() { return GetRunningApp().FindScene(SceneNames::StartupSceneName); }

}  // namespace

PlayerChanges::PlayerChanges()
    : playerLeaving(HalvaneHelper::Instance()->playerLeaving.Subscribe([](auto&, auto&) {
          if (IsInStartScreen()) return;
          SaveTown();
          SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
          ServerConnection::Instance().ConnectIfIdle();
      })),
      loggedOut(HalvaneHelper::Instance()->logoutEvent.Subscribe([](auto&, auto&) {
          if (IsInStartScreen()) return;
          SaveTown();
          SceneSwitcher::Instance()->LoadStartupScreen(false);
      })) {}

}  // namespace Gushmere::Client
