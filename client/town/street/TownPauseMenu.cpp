#include "client/town/street/TownPauseMenu.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TownPauseMenu);

void TownPauseMenu::Created() {
    Listen(resume->Clicked, &TownPauseMenu::Resume);
    Listen(close->Clicked, &TownPauseMenu::Resume);
    Listen(saveAndQuit->Clicked, &TownPauseMenu::ReturnToMenu);
}

void TownPauseMenu::Enabled() { pause = TimeManager::Of(GetScene()).Hold(); }

void TownPauseMenu::ReturnToMenu() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.showTownMsgs = true;
    CampaignManager::Instance()->SaveCurrentCampaign(true);
    scenes.LoadMenu(scenes.IsMultiplayer ? MenuState::MULTIPLAYER : MenuState::START);
}

}  // namespace Gushmere::Client
