#include "client/town/street/TownPauseMenu.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/running/FreezeScene.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "client/town/OnlineSeats.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TownPauseMenu);

// Gives up the player's seat in the online campaign, then calls `leave`. If the server isn't available, the player
// stays in town and gets a message.
static void GiveUpSeat(const std::function<void()>& leave) {
    LoadingOverlay::During([] {
        MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        return online.LeaveGame(CampaignManager::Instance()->MultiplayerGameID, online.CampaignServerUrl);
    }).Then(NoOwner, [leave](const Models::LeaveGameResponse&) {
          leave();
      }).Catch(NoOwner, DisplayRefusal);
}

void TownPauseMenu::Created() {
    Listen(resume->Clicked, &TownPauseMenu::Resume);
    Listen(close->Clicked, &TownPauseMenu::Resume);
    Listen(saveAndQuit->Clicked, [this] { BackToMenu(false); });
    Listen(closeGame->Clicked, [] { CloseApplicationDialog::Show(); });
    Listen(leaveGame->Clicked, &TownPauseMenu::LeaveGame);
    // Players who can give up their seat have an additional button. The window grows by the button's height, so that
    // all other buttons keep their positions.
    if (const auto town = TownState::Now(); town && town->HasSeat()) {
        window->SetSize(window->GetSize() + Vec2{0, leaveGame->GetNode().GetSize().Y});
        window->SetPosition({});
    }
    Listen(mpLeaveMenu->toGameButton->Clicked, [this] { mpLeavePanel->SetActive(false); });
    Listen(mpLeaveMenu->toMenuButton->Clicked, [this] {
        if (!kicks) return ReturnToMenu();
        mpLeavePanel->SetActive(false);
        GiveUpSeat([menu = Handle<TownPauseMenu>(*this)] {
            if (menu) menu->ReturnToMenu();
        });
    });
}

void TownPauseMenu::Enabled() {
    pause = TimeManager::Of(GetScene()).Hold();
    frozen = FreezeScene(GetScene());
    const auto town = TownState::Now();
    kicks = town && town->IsSeatLostOnLeaving();
    closeGame->GetNode().SetActive(kicks);
    leaveGame->GetNode().SetActive(town && town->HasSeat() && !kicks);
    saveAndQuit->GetNode().Find<TextLocalizer>("label")->Show(kicks ? "pause_free_seat" : "pause_save_and_quit");
}

void TownPauseMenu::ReturnToMenu() {
    CampaignManager::Instance()->SaveCurrentCampaign(true);
    UnsavedSign::Leave([] { SceneSwitcher::Instance()->BackToMenu(); });
}

void TownPauseMenu::BackToMenu(bool forced) {
    const auto town = TownState::Now();
    kicks = town->IsSeatLostOnLeaving();
    const std::string warning = GetLeaveWarning(*town);
    if (warning.empty() || (forced && !kicks)) return ReturnToMenu();
    Warn(warning);
}

void TownPauseMenu::Warn(const std::string& text) {
    mpLeavePanel->SetActive(true);
    mpLeaveMenu->description->Text = text;
    mpLeaveMenu->toMenuButton->GetNode().Find<TextLocalizer>("label")->Show(kicks ? "multiplayer_leave_game_yes"
                                                                                  : "leave_game_to_menu");
    mpLeaveMenu->TimedLeaveLock();
    Resume();
}

void TownPauseMenu::LeaveGame() {
    Resume();
    GlobalPopup::Ask(GlobalPopupConfig::Question(Localization::GetString("multiplayer_leave_game_confirmation"),
                                                 "multiplayer_leave_game_yes", "multiplayer_leave_game_no"),
                     {this, [] { GiveUpSeat([] { SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER); }); }});
}

}  // namespace Gushmere::Client
