/*
 * Shows four image effects side by side on a panel, each with its name below. The picture is a
 * still, taken after one step by GALLERY_PAGE and two by Save, so the durations and speeds set
 * here decide how far an effect has got by then.
 */
#include "client/foundation/looks/ImageEffects.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Gushmere::Client;

GALLERY_PAGE(image_effects, "Effects on images  图片效果") {
    Gallery::AddPanel(page, {{60, 320}, {1860, 900}});
    // Adds two children to the page, first the image and then its label, and returns the image's
    // node for the effect.
    const auto add = [&](float x, const char* picture, const char* name) -> Engine::Node& {
        Engine::Node& node = Gallery::AddBox(page, {{x, 540}, {x + 200, 740}});
        auto& image = node.Add<Engine::Image>();
        image.Picture = page.GetScene().GetApp().Resources.GetSprite(picture);
        image.KeepsAspect = true;
        // The label is wider than the image but has the same middle: for x 240 they span 180 to
        // 500 and 240 to 440, both around 340.
        auto& label = Gallery::AddBox(page, {{x - 60, 420}, {x + 260, 480}}).Add<Engine::Label>();
        label.Text = Localization::GetString(name);
        label.Tint = page.GetScene().GetApp().Resources.GetColor("ink");
        return node;
    };
    add(240, "hud/rig", "gallery_at_rest").Add<ImageGlow>([](ImageGlow& glow) { glow.outlineSize = 6; });
    Engine::Node& pulsing = add(640, "hud/rig", "gallery_pulses");
    pulsing.Add<ImageColorPulser>([](ImageColorPulser& pulser) { pulser.duration = 0.1f; });
    add(1040, "ui/ring", "gallery_loads").Add<CircularLoader>([](CircularLoader& loader) { loader.FillSpeed = 4000; });
    // The last child is the label just added, so the one before it is the ring. This breaks if
    // `add` creates its nodes in another order.
    page.GetChild(page.ChildCount() - 2).Require<Engine::Image>().Tint = Engine::Color::FromHex("#b9822a");
    add(1440, "ui/spinner", "gallery_turns").Add<Rotator>();
}
