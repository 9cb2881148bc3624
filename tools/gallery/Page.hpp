#pragma once
#include "tools/gallery/Stage.hpp"

// A page is a picture with several widgets side by side:
//
//   GALLERY_PAGE(buttons, "Buttons") {
//       page.AddTemplate("widgets/price_button").SetPosition({200, 300});
//   }
//
// `page` is a canvas of 1920 x 1080 units with a background and a heading. Tests compare each page with its picture in
// tests/pictures/gallery, and explain how to accept a new one.
namespace Gallery {

Engine::Node& OpenPage(Stage& stage, const std::string& heading);

// Adds a node that covers this rectangle, relative to the page's lower left corner.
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
