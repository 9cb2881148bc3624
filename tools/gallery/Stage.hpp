#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/input/Hand.hpp"
#include "engine/scene/Scene.hpp"

// All that can be seen registers its own pictures, found by themselves wherever the file lies here:
//
//   PICTURES(saloon) {
//       auto& saloon = stage.OpenCanvas().AddTemplate<Saloon>("town/saloon");
//       stage.Save("empty");                         // the picture saloon-empty
//       for (const SaloonOffer& offer : AllOffers()) {
//           saloon.Show(offer);
//           stage.Save(offer.Name);
//       }
//   }
//
// `gallery` shows them in a window, `pictures --album` saves them in all languages and sizes, and a test looks whether
// anything is complained of. game/level/Played.hpp opens played levels.
namespace Gallery {

class Stage {
public:
    using Saver = std::function<void(const std::string& name)>;
    // Only pictures with this in their name.
    Stage(Engine::App& app, Engine::Hand& hand, Saver saver, std::string only = {})
        : App(app), Hand(hand), saver(std::move(saver)), only(std::move(only)) {}

    Engine::App& App;
    Engine::Hand& Hand;

    // An empty scene's canvas of 1920 x 1080 units.
    Engine::Node& OpenCanvas();
    void ClosePopups();
    void Clear();  // nothing is open any more: what the last scene stood on may go
    // What is seen now is a picture. Things that have one state need no name for it.
    void Save(const std::string& state = {});
    // For states that take long to bring about.
    bool IsWanted(const std::string& state = {}) const;

private:
    friend void Show(Stage& stage, const struct Exhibit& exhibit);
    std::string GetName(const std::string& state) const { return state.empty() ? shown : shown + "-" + state; }

    Saver saver;
    std::string only, shown;
};

struct Exhibit {
    std::string Name;
    void (*Fill)(Stage& stage);
    bool IsPage = false;  // of widgets on a table top: see Page.hpp
};
// By name. Those with this in their name or in one of their states' names; all, if only playing them can tell.
std::vector<Exhibit> GetExhibits(const std::string& only = {});

// Closes what is open and shows this, picture by picture.
void Show(Stage& stage, const Exhibit& exhibit);

struct Registration {
    explicit Registration(Exhibit exhibit);
};

}  // namespace Gallery

#define GALLERY_EXHIBIT(name, isPage)                                                   \
    static void Show_##name(Gallery::Stage& stage);                                     \
    static const Gallery::Registration registered_##name({#name, Show_##name, isPage}); \
    static void Show_##name(Gallery::Stage& stage)
#define PICTURES(name) GALLERY_EXHIBIT(name, false)
