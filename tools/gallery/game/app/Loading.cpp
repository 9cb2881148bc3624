/*
 * Takes a picture of the loading screen with each tip, and then one after loading has finished. An
 * unanswered promise separates the two phases.
 */
#include "client/app/LoadingScreenManager.hpp"
#include "client/app/LoadingTips.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/running/Settings.hpp"
#include "tools/gallery/Stage.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(loading) {
    // The setting outlives this exhibit, so its value is kept and put back at the end.
    const bool wasSkipped = Settings::SkipLoadingScreen.IsOn();
    Settings::SkipLoadingScreen.Set(false);
    LoadingScreenManager& screen = LoadingScreenManager::Instance();
    Engine::Promise<> answer;
    // Added before LoadMenu, so that loading stays pending while the tips are shown.
    screen.AddLoadingPromise([answer] { return answer; });
    SceneSwitcher::Instance()->LoadMenu(MenuState::START);
    for (const Tip& tip : TipList::Get()) {
        screen.ShowTip(&tip);
        if (tip.IsReplay()) stage.Hand.Wait(4);  // waits until the clip has something to show
        stage.Save(tip.NameLocalizationKey);
    }
    // Must follow the loop, as it lets loading finish.
    answer.Resolve();
    stage.Hand.Step(3);
    stage.Save("continue");
    LoadingScreenManager::Deactivate();
    Settings::SkipLoadingScreen.Set(wasSkipped);
}
