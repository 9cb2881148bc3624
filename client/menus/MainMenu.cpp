#include "client/menus/MainMenu.hpp"

#include "client/app/CampaignWords.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/waiting/LoadingOverlay.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MainMenu);

void MainMenu::Created() {
    Listen(campaign->Clicked, [] { PlayCampaign({}); });
    Listen(level->Clicked, [] { SceneSwitcher::Instance()->ContinueSingleGame(); });
    Listen(online->Clicked, &MainMenu::OpenOnline);
    Listen(quit->Clicked, [this] { GetApp().Quit(); });
    Listen(multiplayerMenu->Closed, [this] { ShowOnline(false); });
}

void MainMenu::Start() {
    Engine::Audio& audio = GetApp().Audio;
    music = audio.Play(audio.GetSound("music/main_menu"), {.Loops = true});
    level->GetNode().SetActive(SavefileHelper::Instance()->SingleGameSaveExists(SingleGameSaveType::SingleGame));
    const MenuState state = std::exchange(SceneSwitcher::Instance()->MenuState, MenuState::START);
    if (state == MenuState::MULTIPLAYER) OpenOnline();
}

void MainMenu::Update() {
    const Engine::Input& input = GetApp().Input;
    const bool isBack = input.WentDown(Engine::Key::Escape) || input.WentDown(Engine::Key::Back);
    if (!isBack || DeactivateWithEscape::AnyInStack()) return;
    menu->IsActive() ? CloseApplicationDialog::Show() : ShowOnline(false);
}

void MainMenu::Disabled() { GetApp().Audio.Stop(music, 1); }

void MainMenu::OpenOnline() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    if (server.LoggedIn()) return ShowOnline(true);
    const Engine::Handle<Engine::Node> overlay = LoadingOverlay::Display();
    server.LogIn()
        .Finally(this,
                 [overlay] {
                     if (overlay) overlay->Destroy();
                 })
        .Then(this, [this] { ShowOnline(true); })
        .Catch(this, [](const std::exception& error) { TellRefusal(error); });
}

void MainMenu::ShowOnline(bool isShown) {
    menu->SetActive(!isShown);
    multiplayerMenu->GetNode().SetActive(isShown);
}

}  // namespace Gushmere::Client
