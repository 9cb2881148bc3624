#include "client/menus/MainMenu.hpp"

#include "client/app/CampaignWords.hpp"
#include "client/app/NotificationManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/menus/StartupScreen.hpp"
#include "client/menus/hub/SelectUsername.hpp"
#include "client/online/LoginManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MainMenu);

void MainMenu::Created() {
    Listen(campaign->Clicked, [] { PlayCampaign({}); });
    Listen(level->Clicked, [] { SceneSwitcher::Instance()->ContinueSingleGame(); });
    Listen(online->Clicked, &MainMenu::OpenOnline);
    Listen(server->Clicked, [] { StartupScreen::AskForAnotherServer(); });
    server->GetNode().Find("label")->Require<Engine::Label>().Text = NameServer();
    Listen(quit->Clicked, [this] { GetApp().Quit(); });
    ShowNews();
    Listen(NotificationManager::Instance()->OnlineMenuWanted, [this] {
        ShowOnline(false);  // it begins with the games again
        OpenOnline();
    });
    Listen(multiplayerMenu->Closed, [this] { ShowOnline(false); });
}

void MainMenu::Start() {
    Engine::Audio& audio = GetApp().Audio;
    music = audio.Play(audio.GetSound("music/main_menu"), {.Loops = true});
    level->GetNode().SetActive(SavefileHelper::Instance()->SingleGameSaveExists(SingleGameSaveType::SingleGame));
    const MenuState state = std::exchange(SceneSwitcher::Instance()->MenuState, MenuState::START);
    AskForNews();
    if (state == MenuState::MULTIPLAYER) OpenOnline();
    NotificationManager::Instance()->CheckForPressedNotification();
}

void MainMenu::Update() {
    constexpr float RefreshSeconds = 12;
    sinceNews += GetClock().RealDelta;
    if (sinceNews > RefreshSeconds) AskForNews();
    const Engine::Input& input = GetApp().Input;
    const bool isBack = input.WentDown(Engine::Key::Escape) || input.WentDown(Engine::Key::Back);
    if (!isBack || DeactivateWithEscape::AnyInStack()) return;
    CloseApplicationDialog::Show();
}

void MainMenu::Disabled() { GetApp().Audio.Stop(music, 1); }

void MainMenu::OpenOnline() {
    LoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool isLoggedIn) {
        if (isLoggedIn) EnterOnline();
    });
}

void MainMenu::EnterOnline() {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    const Versions& versions = *Versions::Instance();
    if (versions.ServerGameVersion > 0 && !versions.CheckGameVersionUpToDate()) return;
    if (server.Session.Blocked)
        return static_cast<void>(GlobalPopup::Display(Localization::GetString("login_blocked")));
    if (server.BaseURL == ServerInside) return ShowOnline(true);  // nobody else is there who could ask for a name
    SelectMultiplayerUsername(this, [this] { ShowOnline(true); });
}

void MainMenu::ShowOnline(bool isShown) {
    menu->SetActive(!isShown);
    multiplayerMenu->IsAwaited = games.NumReady > 0;
    multiplayerMenu->GetNode().SetActive(isShown);
    if (!isShown) AskForNews();
}

// ---- Whether others wait for the player. The board asks by itself while it is shown.

void MainMenu::AskForNews() {
    sinceNews = 0;
    MultiplayerManager& online = *MultiplayerManager::Instance();
    if (!menu->IsActive() || !online.LoggedIn()) return;
    const auto ask = [&](const auto& endpoint, auto& answer) {
        online.Ask(endpoint, {}, {}, {.ShowSpinner = false})
            .Then(this,
                  [this, &answer](const auto& given) {
                      answer = given;
                      ShowNews();
                  })
            .Catch(this, [](const std::exception&) {});  // the board tells of a lost connection
    };
    ask(Endpoints::GetRoomInvites, invites);
    ask(Endpoints::GetActiveSingleGames, singleGames);
}

void MainMenu::ShowNews() {
    const LoginSession& session = MultiplayerManager::Instance()->Session;
    games.UserID = session.UserID;
    games.UserName = session.Username;
    games.Now = DateTime::Now();
    games.KeptResults = kept.Send(this, singleGames);
    games.Show(invites, {}, singleGames, SavefileHelper::Instance()->Progress());
    Engine::Node& news = *online->GetNode().Find("news");
    news.SetActive(games.NumReady > 0);
    news.Find("newsCount")->Require<Engine::Label>().Text = std::to_string(games.NumReady);
}

}  // namespace Gushmere::Client
