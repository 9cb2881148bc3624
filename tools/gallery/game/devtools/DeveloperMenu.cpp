#include "client/foundation/running/SceneNames.hpp"
#include "tools/gallery/game/devtools/Panels.hpp"
#include "tools/gallery/game/menus/MadeUpServer.hpp"

using namespace Gushmere::Client;

PICTURES(developer_menu) {
    Gallery::MadeUpServer::Open(stage.App, {});
    stage.App.OpenScene(SceneNames::MenuSceneName);
    stage.Hand.Wait(1.6f);
    Panels::Begin();
    stage.Hand.Step(2);
    stage.Hand.Click(Engine::PixelPoint{40, static_cast<float>(stage.App.Screen.Height) / 2});
    stage.Save();
}
