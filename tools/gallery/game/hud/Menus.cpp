#include "client/app/LevelOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/hud/BuyButton.hpp"
#include "client/hud/menus/LevelIntro.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/PlacementMode.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// All menus of an ordinary level, and those that look different in deep mode.
PICTURES(menu) {
    for (const bool isDeep : {false, true}) {
        if (!stage.IsWanted("depthMenu") && isDeep) continue;
        Engine::Scene& scene = Gallery::PlayLevel(stage, isDeep ? "deepmode" : "fertile");
        MenuListener& menus = MenuListener::Of(scene);
        for (size_t i = 0; i < menus.GetNode().ChildCount(); ++i) {
            const std::string id = menus.GetNode().GetChild(i).GetId();
            // Only depthMenu needs a deep level: the other menus look the same there.
            if (isDeep != (id == "depthMenu")) continue;
            menus.OpenMenu(id);
            stage.Save(id);
            menus.CloseAll();
        }
    }
}

// The pause menu of an online level, which can't be saved by hand.
PICTURES(online_pause) {
    Engine::Scene& scene = Gallery::PlayLevel(stage);
    SceneSwitcher::Instance()->HandOver.Kind = {GameType::OnlineGame};
    MenuListener::Of(scene).OpenMenu("pauseMenu");
    stage.Save();
}

// Shows every object that the player buys by placing it, while it is being placed.
PICTURES(placing) {
    Engine::Scene& scene = Gallery::PlayLevel(stage);
    for (const BuyButton* button : scene.GetRoot().GetAllBelow<BuyButton>()) {
        const std::string& id = button->GetNode().GetId();
        if (!button->GetNode().IsActiveInScene() || !button->IsAvailable() || !stage.IsWanted(id)) continue;
        const Engine::PixelPoint at = stage.Hand.ToPixels({12, button->IsUnderground() ? -10.f : 2.f});
        stage.Hand.Click(id);
        stage.Hand.Press(at);
        stage.Hand.Wait(0.5f);
        stage.Save(id);
        PlacementMode::Of(scene).End();
        stage.Hand.Release(at);
    }
}

PICTURES(intro) {
    LevelIntro& intro = LevelIntro::Of(Gallery::PlayLevel(stage));
    for (const bool isOnline : {false, true}) {
        isOnline ? intro.ShowMpSingleGame() : intro.ShowChallenge();
        stage.Save(isOnline ? "online" : "challenge");
        intro.StartLevel();
    }
}
