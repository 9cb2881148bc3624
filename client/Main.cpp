#include <cstdio>
#include <exception>
#include <random>

#include "base/Log.hpp"
#include "client/app/CampaignWords.hpp"
#include "client/app/Game.hpp"
#include "client/app/KeptWindow.hpp"
#include "client/app/LevelWords.hpp"
#include "client/app/NotificationManager.hpp"
#include "client/app/RuntimeInitialization.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/devtools/Panels.hpp"
#include "client/foundation/running/Logging.hpp"
#include "client/foundation/start/Start.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/mpcampaign/CampaignLoader.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/Chance.hpp"
#include "server/inside/InsideServer.hpp"

using namespace Gushmere;

// gushmere [--language NAME] [--server ADDRESS] [--campaign NAME] [--character NAME] [--anew] [--seed N]
//          [--province NAME] [--campaign-to-load ID] [--single-game-to-load ID] [--developer]
// Begins with the start screen. A campaign, a seed or a province lead there at once. Language and server are kept.
// Who was told of an online game by its ID gets there as soon as he is past the start screen.
int main(int count, char** arguments) {
    Base::ConfigureLogging(Client::EngineLogTarget("engine"));
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        Client::StartOptions start = Client::ReadStartOptions(words);
        start.SystemLanguages = Engine::Device::GetLanguages();
        Engine::AppOptions options = Client::GameOptions();
        options.FitsDisplay = true;
        Client::KeptWindow::Restore(options);
        options.SecretsOwner = "Gushmere in " + options.UserFolder.string();  // several may run side by side
        const std::string serverFolder = options.UserFolder / "server", dataFolder = options.DataFolder;
        Engine::App app(std::move(options));
        app.Http.SetTransport(Server::InsideAddress, Server::MakeInsideServer(serverFolder, dataFolder));
        app.Members.Add<Engine::Chance>([] { return uint64_t{std::random_device{}()}; });
        Client::Begin(app, start);
        if (!start.Language.empty()) Client::LanguageSettings::Instance()->SetLanguage(start.Language);
        Client::RuntimeInitialization::Run();
        if (start.IsDeveloper) Client::Panels::Begin();
        Client::KeptWindow::Instance()->Follow();
        Client::CampaignLoader::Begin();
        const Client::CampaignWords campaign = Client::ReadCampaignWords(words);
        const bool asksForLevel = Client::ReadLevelWords(words);
        const std::string server = Client::TakeValue(words, "--server");
        auto& notifications = *Client::NotificationManager::Instance();
        notifications.CampaignToLoad = Client::TakeValue(words, "--campaign-to-load");
        notifications.SingleGameToLoad = Client::TakeValue(words, "--single-game-to-load");
        if (!words.empty()) throw std::runtime_error("What does " + words.front() + " mean?");
        if (!server.empty() && !Client::MultiplayerManager::Instance()->SetBaseURL(server)) {
            throw std::runtime_error("Accounts can't travel safely to the server " + server);
        }
        Client::SceneSwitcher& scenes = *Client::SceneSwitcher::Instance();
        if (asksForLevel) {
            scenes.LoadLevel();
        } else if (campaign.AreGiven()) {
            Client::PlayCampaign(campaign);
        } else {
            scenes.LoadScene(Client::SceneNames::StartupSceneName);
        }
        app.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
