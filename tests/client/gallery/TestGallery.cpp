#include "tests/client/ClientGame.hpp"
#include "tests/engine/Pictures.hpp"
#include "tools/gallery/Page.hpp"

TEST_CASE("the game's pages of the gallery look as they did, in both languages") {
    for (const std::string language : {"chinese", "english"}) {
        ClientGame game(language, true);
        for (const Gallery::Page& page : Gallery::GetPages()) {
            Gallery::Show(game.App, page);
            game.Hand.Step(3);
            CheckPicture(game.App.Renderer.Capture(), "gallery/" + page.Name + "_" + language);
        }
        CHECK(game.Lines == std::vector<std::string>{});
    }
}
