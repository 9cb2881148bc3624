#include "client/town/street/TownPauseMenu.hpp"

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Refusals.hpp"
#include "client/town/OnlineSeats.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TownPauseMenu);

namespace {

// Who isn't heard still holds his seat: he stays, and is told.
void GiveUpSeat(const std::function<void()>& leave) {
    const Handle<Node> overlay = LoadingOverlay::Display();
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    online.LeaveGame(CampaignManager::Instance()->MultiplayerGameID, online.CampaignServerUrl)
        .Finally(NoOwner,
                 [overlay] {
                     if (overlay) overlay->Destroy();
                 })
        .Then(NoOwner, [leave](const Models::LeaveGameResponse&) { leave(); })
        .Catch(NoOwner, [](const std::exception& error) { TellRefusal(error); });
}

}  // namespace

void TownPauseMenu::Created() {
    Listen(resume->Clicked, &TownPauseMenu::Resume);
    Listen(close->Clicked, &TownPauseMenu::Resume);
    Listen(saveAndQuit->Clicked, [this] { BackToMenu(false); });
    Listen(leaveGame->Clicked, &TownPauseMenu::LeaveGame);
    const bool isOnline = GameKind::Now().IsMultiplayer();
    leaveGame->GetNode().SetActive(isOnline);
    if (isOnline) window->SetSize(window->GetSize() + Vec2{0, leaveGame->GetNode().GetSize().Y});
    Listen(mpLeaveMenu->toGameButton->Clicked, [this] { mpLeavePanel->SetActive(false); });
    Listen(mpLeaveMenu->toMenuButton->Clicked, [this] {
        if (!kicks) return ReturnToMenu();
        mpLeavePanel->SetActive(false);
        GiveUpSeat([menu = Handle<TownPauseMenu>(*this)] {
            if (menu) menu->ReturnToMenu();
        });
    });
}

void TownPauseMenu::Enabled() { pause = TimeManager::Of(GetScene()).Hold(); }

void TownPauseMenu::ReturnToMenu() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.showTownMsgs = true;
    CampaignManager::Instance()->SaveCurrentCampaign(true);
    scenes.LoadMenu(GameKind::Now().IsMultiplayer() ? MenuState::MULTIPLAYER : MenuState::START);
}

void TownPauseMenu::BackToMenu(bool forced) {
    if (!GameKind::Now().IsMultiplayer()) return ReturnToMenu();
    const LeaveWarning warning = GetLeaveWarning(*TownState::Now());
    if (warning.Text.empty() || (forced && !warning.KickOnLeave)) return ReturnToMenu();
    Warn(warning.Text, warning.KickOnLeave);
}

void TownPauseMenu::Warn(const std::string& text, bool kickOnLeave) {
    kicks = kickOnLeave;
    mpLeavePanel->SetActive(true);
    mpLeaveMenu->description->Text = text;
    mpLeaveMenu->TimedLeaveLock();
    Resume();
}

void TownPauseMenu::LeaveGame() {
    Resume();
    auto config = GlobalPopupConfig::Question(Localization::GetString("multiplayer_leave_game_confirmation"));
    config.OkButtonText = Localization::GetString("multiplayer_leave_game_yes");
    config.CancelButtonText = Localization::GetString("multiplayer_leave_game_no");
    config.IsGrave = true;
    config.OkButtonCallback = {this, [] {
                                   GiveUpSeat([] {
                                       SceneSwitcher::Instance()->showTownMsgs = true;
                                       SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
                                   });
                               }};
    GlobalPopup::Display(std::move(config));
}

}  // namespace Gushmere::Client
