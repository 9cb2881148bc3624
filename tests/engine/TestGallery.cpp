#include "tests/engine/Game.hpp"
#include "tests/engine/Pictures.hpp"
#include "tools/gallery/Page.hpp"

TEST_CASE("the gallery looks as it did") {
    Game game(true, true);
    for (const Gallery::Page& page : Gallery::GetPages()) {
        Gallery::Show(game.App, page);
        game.Hand.Step(3);
        CheckPicture(game.App.Renderer.Capture(), "gallery/" + page.Name);
    }
}
