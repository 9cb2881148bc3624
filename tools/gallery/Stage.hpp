#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/input/Hand.hpp"
#include "engine/scene/Scene.hpp"

// Everything that can be seen in the game registers its own pictures. Files in this folder are found automatically:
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
// `gallery` shows them in a window, `pictures --album` saves them in all languages and sizes, and a test checks that
// none of them logs an error. game/level/Played.hpp opens levels in progress.
namespace Gallery {

class Stage {
public:
    using Saver = std::function<void(const std::string& name)>;
    // `only` selects the pictures whose names contain this text.
    Stage(Engine::App& app, Engine::Hand& hand, Saver saver, std::string only = {})
        : App(app), Hand(hand), saver(std::move(saver)), only(std::move(only)) {}

    Engine::App& App;
    Engine::Hand& Hand;

    // Opens an empty scene and returns its canvas of 1920 x 1080 units.
    Engine::Node& OpenCanvas();
    void ClosePopups();
    void Clear();  // closes all scenes; resources of the last scene may be released
    // Takes a picture of the current screen. An exhibit with a single picture needs no state name.
    void Save(const std::string& state = {});
    // Returns whether this picture is selected. Lets exhibits skip states that take long to set up.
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
    bool IsPage = false;  // true if the exhibit is a page with several widgets: see Page.hpp
};
// Returns the exhibits in alphabetical order. `only` selects exhibits with this text in their name or in a state's
// name. If an exhibit's states aren't known in advance, the exhibit is included.
std::vector<Exhibit> GetExhibits(const std::string& only = {});

// Closes everything and shows the exhibit, picture by picture.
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
