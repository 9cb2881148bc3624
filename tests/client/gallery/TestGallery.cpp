#include "client/foundation/start/DisplaySettings.hpp"
#include "engine/render/Renderer.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/engine/Pictures.hpp"
#include "tools/gallery/game/Inspector.hpp"
#include "tools/gallery/game/level/Objects.hpp"

TEST_CASE("the gallery's pages for the game look as before, in both languages") {
    for (const std::string language : {"chinese", "english"}) {
        ClientGame game(language, true);
        Gallery::Stage stage(game.App, game.Hand, [&](const std::string& name) {
            CheckPicture(game.App.Renderer.Capture(), "gallery/" + name + "_" + language);
        });
        for (const Gallery::Exhibit& one : Gallery::GetExhibits()) {
            if (one.IsPage) Gallery::Show(stage, one);
        }
        CHECK(game.Lines == std::vector<std::string>{});
    }
}

// This test uses the readable font, because it has the widest letters.
TEST_CASE("all game objects can be shown with all their pictures and readable texts") {
    ClientGame game;
    Gushmere::Client::DisplaySettings::SetReadableFont(true);
    Engine::Hand hand(game.App, 0.1f);
    Gallery::Inspector inspector(game.App);
    int pictures = 0;
    Gallery::Stage stage(game.App, hand, [&](const std::string& name) {
        ++pictures;
        for (const auto& [what, more] : inspector.Look()) FAIL_CHECK(name << ": " << what << ": " << more);
    });
    for (const Gallery::Exhibit& one : Gallery::GetExhibits()) {
        if (one.IsPage) continue;
        pictures = 0;
        REQUIRE_NOTHROW_MESSAGE(Gallery::Show(stage, one), one.Name);
        CHECK_MESSAGE(pictures > 0, one.Name);
        for (const std::string& line : game.Lines) FAIL_CHECK(one.Name << ": " << line);
        game.Lines.clear();
    }
}

TEST_CASE("every kind of level object has its pictures") {
    for (const auto& file : std::filesystem::directory_iterator(SourceFolder + "/data/layouts/level")) {
        const std::string kind = file.path().stem().string();
        CHECK_MESSAGE(std::ranges::count(Gallery::GetShownKinds(), kind) > 0, kind);
    }
}
