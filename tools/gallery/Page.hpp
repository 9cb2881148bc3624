#pragma once
#include "tools/gallery/Stage.hpp"

// Widgets side by side on a table top are one page, and one picture:
//
//   GALLERY_PAGE(buttons, "Buttons") {
//       page.AddTemplate("widgets/price_button").SetPosition({200, 300});
//   }
//
// `page` is a canvas of 1920 x 1080 units with a table top; the heading is there already.
// Tests compare each page with its picture in tests/pictures/gallery and say how to keep a new one.
namespace Gallery {

Engine::Node& OpenPage(Stage& stage, const std::string& heading);

// A node that covers this rectangle, counted from the page's lower left.
Engine::Node& AddBox(Engine::Node& page, const Engine::Rect& area);

}  // namespace Gallery

#define GALLERY_PAGE(name, heading)                     \
    static void Fill_##name(Engine::Node& page);        \
    GALLERY_EXHIBIT(name, true) {                       \
        Fill_##name(Gallery::OpenPage(stage, heading)); \
        stage.Hand.Step();                              \
        stage.Save();                                   \
    }                                                   \
    static void Fill_##name(Engine::Node& page)
