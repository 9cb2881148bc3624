#pragma once
#include <string>
#include <vector>

#include "engine/scene/Scene.hpp"

// One file in pages/ is one page; it is found by itself:
//
//   GALLERY_PAGE(buttons, "Buttons") {
//       page.AddTemplate("widgets/price_button").SetPosition({200, 300});
//   }
//
// `page` is a canvas of 1920 x 1080 units with a table top; the heading is there already.
// Tests compare each page with its picture in tests/pictures/gallery: test_engine says how to keep a new one.
namespace Gallery {

struct Page {
    std::string Name, Heading;
    void (*Fill)(Engine::Node& page);
};
std::vector<Page>& GetPages();
struct Registration {
    explicit Registration(Page page) { GetPages().push_back(std::move(page)); }
};

// Closes the page that is open and shows this one.
void Show(Engine::App& app, const Page& page);

// A node that covers this rectangle, counted from the page's lower left.
Engine::Node& AddBox(Engine::Node& page, const Engine::Rect& area);

}  // namespace Gallery

#define GALLERY_PAGE(name, heading)                                                      \
    static void Fill_##name(Engine::Node& page);                                         \
    static const Gallery::Registration registered_##name({#name, heading, Fill_##name}); \
    static void Fill_##name(Engine::Node& page)
