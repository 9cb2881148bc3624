/*
 * Reads the command-line options for online games and applies them, at the first start or in a
 * game that is already running. GoOnline leaves the ids with NotificationManager, which acts on
 * them when CheckForPressedNotification is called, and changes the server if one is named.
 */
#include "client/app/OnlineOptions.hpp"

#include <stdexcept>

#include "base/Options.hpp"
#include "client/app/NotificationManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/start/Start.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/ServerAddress.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

OnlineOptions ReadOnlineOptions(std::vector<std::string>& words) {
    // An option that wasn't given becomes an empty text, which skips the address check here and
    // the server change in GoOnline.
    OnlineOptions online{Base::TakeOption(words, "--server").value_or(""),
                         Base::TakeOption(words, "--campaign-to-load").value_or(""),
                         Base::TakeOption(words, "--single-game-to-load").value_or("")};
    if (!online.Server.empty() && !IsValidUrl(NormalizeServerAddress(online.Server))) {
        throw std::runtime_error(
            online.Server +
            " can't be used as a server address. Outside your own network, it must begin with https://.");
    }
    return online;
}

void GoOnline(const OnlineOptions& words) {
    NotificationManager& notifications = *NotificationManager::Instance();
    // Assigned even if empty, so that ids from an earlier start don't remain.
    notifications.CampaignToLoad = words.CampaignToLoad;
    notifications.SingleGameToLoad = words.SingleGameToLoad;
    if (words.Server.empty()) return;
    Engine::App& app = GetRunningApp();
    MultiplayerManager& server = *MultiplayerManager::Instance();
    // A copy, because SetBaseURL changes the original.
    const std::string before = server.BaseURL;
    const bool isOpen = app.GetScenes().size() > 1;  // whether any scene is open besides the overlay, which always is
    if (isOpen) app.FocusLost.Raise(app, 0);         // saves everything, as when the game loses focus
    server.SetBaseURL(words.Server);
    // Without an open scene, setting the address is enough. The start screen is needed only if a
    // running game really changes its server.
    if (!isOpen || server.BaseURL == before) return;
    GlobalPopup::CloseQuestions();
    SceneSwitcher::Instance()->LoadStartupScreen(false);
}

void HandleSecondStart(std::vector<std::string> words) {
    const StartOptions start = ReadStartOptions(words);
    if (!start.Language.empty()) LanguageSettings::Instance()->SetLanguage(start.Language);
    // If this throws because of the address, the language has already changed, but the ids and the
    // server haven't.
    GoOnline(ReadOnlineOptions(words));
    // During startup the ids simply wait until the main menu opens and checks for them.
    if (!GetRunningApp().FindScene(SceneNames::StartupSceneName))
        NotificationManager::Instance()->CheckForPressedNotification();
}

}  // namespace Gushmere::Client
