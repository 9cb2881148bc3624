#include <algorithm>
#include <cstdio>
#include <exception>

#include "base/Chance.hpp"
#include "base/Files.hpp"
#include "base/Home.hpp"
#include "base/Log.hpp"
#include "client/app/CampaignOptions.hpp"
#include "client/app/Game.hpp"
#include "client/app/LevelOptions.hpp"
#include "client/app/OnlineOptions.hpp"
#include "client/app/RuntimeInitialization.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/app/StoredWindow.hpp"
#include "client/devtools/Panels.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Logging.hpp"
#include "client/foundation/start/Start.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/mpcampaign/CampaignLoader.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/app/FolderLock.hpp"
#include "engine/app/Window.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/Chance.hpp"
#include "engine/scene/Scene.hpp"
#include "server/inside/InsideServer.hpp"

using namespace Gushmere;

// Tells the player that the game is already running, if it doesn't answer. A second instance must not start, because it
// would overwrite the saves.
static int ReportRunningGame(Engine::AppOptions options, const Client::StartOptions& start) {
    options.HasWindow = false;
    Engine::App app(options);
    Client::Begin(app, start);
    const std::string text = Client::Localization::GetString("game_is_open");
    std::fprintf(stderr, "%s\n", text.c_str());
    Engine::ShowSystemMessage(options.Title, text);
    return 1;
}

// Returns the options for the game that is already running. Throws if one of them would open a campaign or a land,
// because that would interrupt the current game.
static std::vector<std::string> SelectForwardedOptions(char** first, char** last) {
    const std::vector<std::string> all(first, last);
    std::vector<std::string> words = all;
    Client::ReadStartOptions(words);
    Client::ReadOnlineOptions(words);
    if (!words.empty()) {
        throw std::runtime_error("The game is already running. " + words.front() +
                                 " only works when the game starts, so close it first.");
    }
    return all;
}

int main(int count, char** arguments) {
    Base::ConfigureLogging(Client::EngineLogTarget("engine"));
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        if (std::ranges::count(words, "--help")) {
            std::fputs(Base::ReadText(Client::FindData() / "help/gushmere.txt").c_str(), stdout);
            return 0;
        }
        Client::StartOptions start = Client::ReadStartOptions(words);
        start.SystemLanguages = Engine::Device::GetLanguages();
        Engine::AppOptions options = Client::GameOptions();
        Engine::FolderLock claim(options.UserFolder);
        if (!claim.IsHeld() && claim.RaiseRunningGame(SelectForwardedOptions(arguments + 1, arguments + count)))
            return 0;
        if (!claim.IsHeld()) return ReportRunningGame(options, start);
        options.FitsDisplay = true;
        Client::StoredWindow::Restore(options);
        // The name includes the folder, because games with different folders can run at the same time and must not
        // share secrets.
        options.SecretsOwner = "Gushmere in " + options.UserFolder.string();
        options.StateFolder = Base::FindStateFolder("gushmere").value_or("");
        const std::string serverFolder = options.UserFolder / "server", dataFolder = options.DataFolder;
        Engine::App app(std::move(options));
        claim.AnswerOtherStarts(app, Client::HandleSecondStart);
        const auto tell = [](const char* text) { Client::GlobalPopup::Display(Client::Localization::GetString(text)); };
        app.Http.SetTransport(Server::InsideAddress,
                              Server::MakeInsideServer(serverFolder, dataFolder, tell, start.IsDeveloper));
        app.Members.Add<Engine::Chance>(Base::RandomBits);
        app.GetOverlay().Random.State = Base::RandomBits();  // the overlay is older than Chance
        Client::Begin(app, start);
        if (!start.Language.empty()) Client::LanguageSettings::Instance()->SetLanguage(start.Language);
        Client::RuntimeInitialization::Run();
        if (start.IsDeveloper) Client::Panels::Begin();
        Client::StoredWindow::Instance()->Follow();
        Client::CampaignLoader::Begin();
        const Client::CampaignOptions campaign = Client::ReadCampaignOptions(words);
        const bool asksForLevel = Client::ReadLevelOptions(words);
        const Client::OnlineOptions online = Client::ReadOnlineOptions(words);
        if (!words.empty())
            throw std::runtime_error("Unknown option " + words.front() + ". Use --help for a list of all options.");
        Client::GoOnline(online);
        Client::SceneSwitcher& scenes = *Client::SceneSwitcher::Instance();
        if (asksForLevel) {
            Client::PlayLevel(campaign.StartsNew);
        } else if (campaign.HasAny()) {
            Client::PlayCampaign(campaign);
        } else {
            scenes.LoadStartupScreen(true);
        }
        // Otherwise, the start screen connects to the server.
        if (asksForLevel || campaign.HasAny()) Client::ServerConnection::Instance().Connect();
        app.Run();
        claim.StopAnswering();
        Client::SavefileHelper::Instance()->Close();
        Client::CloudSaver::Instance()->CopyBeforeEnd();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
