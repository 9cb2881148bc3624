#include "engine/render/Renderer.hpp"
#include "tests/engine/Game.hpp"
#include "tests/engine/Pictures.hpp"
#include "tools/gallery/Stage.hpp"

TEST_CASE("the gallery looks as before") {
    Game game(true, true);
    Gallery::Stage stage(game.App, game.Hand, [&](const std::string& name) {
        CheckPicture(game.App.Renderer.Capture(), "gallery/" + name);
    });
    for (const Gallery::Exhibit& one : Gallery::GetExhibits()) {
        if (one.IsPage) Gallery::Show(stage, one);
    }
}
