/*
 * Shows ten particle effects, each in its own captioned panel, from a table of examples. Every
 * entry becomes either a Particles component with the named recipe or, for the explosion, a whole
 * template. Entries marked as repeating also get Again, which plays everything below its node over
 * and over.
 */
#include <string>
#include <string_view>

#include "engine/app/App.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

namespace {

// Repeats effects that consist of a single burst.
class Again : public Component {
public:
    float Pause = 1.6f;
    void Start() override { StartRoutine(Repeat()); }

private:
    // Runs without end and waits before it plays, so the first repetition comes 1.6 seconds after
    // Start. The particles are looked up anew each time, which also covers those added later.
    Routine Repeat() {
        for (;;) {
            co_await Seconds{Pause};
            for (Particles* particles : GetNode().GetAllBelow<Particles>()) particles->Play();
        }
    }
};

// Name picks the recipe, while English and Chinese are just the caption. Height is how far above
// the panel's lower edge the effect starts: drops begin at 260 because they fall.
struct Example {
    const char *Name, *English, *Chinese;
    float Height = 60;
    bool Repeats = false;
    Color Tint{};
};

}  // namespace

GALLERY_PAGE(particles, "Particles  粒子") {
    Resources& resources = page.GetScene().GetApp().Resources;
    const Example examples[] = {
        {"smoke", "smoke", "烟"},
        {"smoke", "sooty smoke", "黑烟", 60, false, {0.16f, 0.12f, 0.12f, 0.8f}},
        {"steam", "steam", "蒸汽"},
        {"gusher", "gusher", "井喷"},
        {"drops", "drops", "水滴", 260, false, {0.35f, 0.65f, 0.85f, 1}},
        {"dust", "dust", "尘土", 90, true},
        {"sparks", "sparks", "火花", 120},
        {"coins", "coins", "金币", 60, true},
        {"explosion", "explosion", "爆炸", 150, true},
        {"earth", "earth", "泥土", 150, true},
    };
    float left = 60, bottom = 515;
    for (const Example& example : examples) {
        Node& panel = AddPanel(page, {{left, bottom}, {left + 350, bottom + 450}});
        panel.SetClips(true);
        panel.Require<Image>().Picture = resources.GetSprite("ui/panel_dark");
        Label& name = AddBox(page, {{left, bottom + 14}, {left + 350, bottom + 54}}).Add<Label>();
        name.Text = std::string(example.English) + "  " + example.Chinese;
        name.FontSize = 26;
        name.Tint = resources.GetColor("cream");
        Node& place = panel.AddChild();
        place.SetAnchors({0.5f, 0}, {0.5f, 0});
        place.SetPosition({0, example.Height});
        const auto add = [&](const char* recipe) {
            place.AddChild().Add<Particles>([&](Particles& made) {
                made.Recipe = recipe;
                made.StartTint = example.Tint;
                made.WarmUp = example.Repeats ? 0.25f : 3;
            });
        };
        // The view compares the letters; comparing the bare pointers would not. The template
        // brings its own particles, so Tint and the warm-up do not reach it.
        if (std::string_view(example.Name) == "explosion") {
            place.AddTemplate("effects/explosion");
        } else {
            add(example.Name);
        }
        // Added to the parent of the particles, because Again searches below its own node.
        if (example.Repeats) place.Add<Again>();
        left += 362;
        // The fifth panel starts at 1508 and the next would start at 1870, so the row changes
        // there. Two rows of five are all there is room for.
        if (left > 1700) left = 60, bottom = 40;
    }
}
