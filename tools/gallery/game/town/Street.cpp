#include "client/foundation/looks/ImageEffects.hpp"
#include "client/foundation/looks/TransformAnimations.hpp"
#include "client/town/Animals.hpp"
#include "client/town/Train.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gushmere::Client;

namespace {

Node& AddPicture(Node& page, const char* picture, Vec2 place) {
    Node& node = page.AddChild();
    node.SetPosition(place);
    node.Add<Image>().Picture = page.GetScene().GetApp().Resources.GetSprite(picture);
    return node;
}

}  // namespace

// Animations that react to a touch: the bird before it lands, the cat, and the banjo's strings.
GALLERY_PAGE(street, "In the street  街上") {
    constexpr float Ground = -370;
    Node& street = Gallery::AddBox(page, {{40, 40}, {1880, 980}});
    street.SetClips(true);
    for (const char* half : {"levelbackgrounds/bkg_air_fertile_wide_1", "levelbackgrounds/bkg_air_fertile_wide_2"}) {
        AddPicture(street, half, {0, Ground}).SetScale(1.5f);
    }
    Node& cloud = AddPicture(street, "world/cloud_1", {-300, 330});
    cloud.Add<TransformPositionAnimation>([](TransformPositionAnimation& drift) {
        drift.EndPositionOffset = {500, 0};
        drift.duration = 20;
        drift.curve = {{0, 0}, {0.5f, 1}, {1, 0}};
    });
    for (int i = -2; i < 3; ++i) {
        AddPicture(street, "levelbackgrounds/grass_fertile", {512 * static_cast<float>(i), Ground - 20});
    }
    Node& earth = Gallery::AddBox(street, {{0, 0}, {1840, 470 + Ground - 36}});
    earth.Add<Image>().Tint = Color::FromHex("#734935");

    for (const Vec2 place : {Vec2{-40, 0}, {42, 0}, {0, 70}}) {
        AddPicture(street, "town/crate", place + Vec2{0, Ground});
    }
    AddPicture(street, "town/crate", {375, Ground}).SetScale(1.26f);
    AddPicture(street, "town/crate", {464, Ground});
    Node& vane = street.AddTemplate("town/wind_vane");
    vane.SetPosition({720, Ground});
    vane.SetScale(2.4f);
    Node& sign = AddPicture(street, "fx/coin", {464, Ground + 120});
    sign.Add<TransformScaleAnimation>();
    Node& banjo = street.AddTemplate("town/banjo");
    banjo.SetPosition({-740, Ground + 185});
    banjo.SetScale(1.8f);
    banjo.SetAngle(9);
    street.AddTemplate("town/horse").SetPosition({-360, Ground});

    auto& vulture = street.AddTemplate<Vulture>("town/vulture");
    vulture.vultureSpots = {{375, Ground + 82}, {464, Ground + 66}};

    auto& bird = street.AddTemplate<Bird>("town/bird");
    bird.GetNode().SetId("bird");
    bird.presence = 1;
    bird.landPosition = {0, Ground + 140};
    auto& cat = street.AddTemplate<Cat>("town/cat");
    cat.GetNode().SetPosition({0, Ground - 10});
    cat.GetNode().SetId("cat");
    cat.presence = 1;
    cat.windows = &page;
}

GALLERY_PAGE(decorations, "Things that move  会动的东西") {
    Gallery::AddPanel(page, {{40, 470}, {1880, 980}});
    const auto add = [&](const char* layout, Vec2 place, float scale) -> Node& {
        Node& node = page.AddTemplate(layout);
        node.SetPosition(place);
        node.SetScale(scale);
        return node;
    };
    add("town/compass", {-560, 185}, 1.5f);
    add("town/candle", {-180, 70}, 1.5f);
    AddPicture(page, "area/volcano", {530, 310}).SetScale(0.8f);
    page.GetChild(page.ChildCount() - 1).Add<LavaDistortion>();
    Node& rails = Gallery::AddBox(page, {{0, 70}, {1920, 290}});
    Gallery::AddBox(rails, {{0, -14}, {1920, 0}}).Add<Image>().Tint = Color::FromHex("#403d42");
    rails.AddTemplate<Locomotive>("town/train").StartEntrance();
}
