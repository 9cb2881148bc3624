#include "client/app/NotificationManager.hpp"

#include <utility>

#include "base/ParseNumber.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

static bool IsOpen(const char* scene) { return GetRunningApp().FindScene(scene) != nullptr; }

// Returns whether the game's version allows online games. While the server's version isn't known yet, returns true.
static bool MayPlayOnline() {
    const Versions& versions = *Versions::Instance();
    return versions.ServerGameVersion <= 0 || versions.CheckGameVersionUpToDate();
}

NotificationManager::NotificationManager()
    : focusGained(GetRunningApp().FocusGained.Subscribe([this](auto&, auto&) {
          if (!IsOpen(SceneNames::StartupSceneName)) CheckForPressedNotification();
      })) {}

void NotificationManager::CheckForPressedNotification() {
    if (const auto id = Base::ParseNumber<int>(std::exchange(CampaignToLoad, {})))
        HandleMultiplayerCampaignGameTurnAvailableNotificationPressed(*id);
    if (const auto id = Base::ParseNumber<int>(std::exchange(SingleGameToLoad, {})))
        HandleSingleGamNotificationPressed(*id);
}

void NotificationManager::HandleMultiplayerCampaignGameTurnAvailableNotificationPressed(int campaignID) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    if (!MayPlayOnline()) return;
    if (!server.LoggedIn() || IsOpen(SceneNames::TownSceneName)) return OpenOnlineMenu();
    // Notifications are handled in the menu. If a game is open, the menu is opened first; an open level is saved when
    // it closes.
    if (!IsOpen(SceneNames::MenuSceneName)) {
        CampaignToLoad = std::to_string(campaignID);
        return SceneSwitcher::Instance()->LoadMenu(MenuState::START);
    }
    // Requests the list of games again, because the game may be newer than the last list.
    server.Ask(Endpoints::GetActiveCampaigns)
        .Then(Engine::NoOwner,
              [&server, campaignID](const std::vector<Models::ActiveCampaign>&) {
                  return server.Ask(Endpoints::GetActiveGame, {{"id", std::to_string(campaignID)}});
              })
        .Then(Engine::NoOwner,
              [](const Models::CampaignInfo& game) {
                  // Does nothing if the player has opened another game in the meantime.
                  if (!IsOpen(SceneNames::MenuSceneName)) return Engine::Promise<>::Resolved();
                  return MultiplayerCampaign::Instance()->LoadCampaign(game.ID, game.CampaignServerURL, game.QueueType,
                                                                       {});
              })
        .Catch(Engine::NoOwner, [](const std::exception& error) { DisplayRefusal(error); });
}

void NotificationManager::HandleSingleGamNotificationPressed(int gameID) {
    if (!MayPlayOnline()) return;
    SceneSwitcher::Instance()->SingleGameRecapToDisplay = gameID;
    OpenOnlineMenu();
}

// Opens the online menu, even from a running level: the level is saved when it closes.
void NotificationManager::OpenOnlineMenu() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    if (IsOpen(SceneNames::MenuSceneName)) return OnlineMenuWanted.Raise(*this, 0);
    if (IsOpen(SceneNames::TownSceneName)) CampaignManager::Instance()->SaveCurrentCampaign(true);
    scenes.LoadMenu(MenuState::MULTIPLAYER);
}

}  // namespace Gushmere::Client
