#include <algorithm>
#include <array>

#include "base/Log.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/ground/Scenery.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {
constexpr float WorldWidth = 160;  // the width of the background picture
}

// Continues the painted sky upward in tall windows, by extending its topmost strip.
class SkyAbove : public Graphic {
public:
    const Sprite* Sky = nullptr;

    void Draw(Painter& painter) override {
        // A small part of the sky's picture. It is stretched to fill the space above the picture, and gradually covers
        // the picture's upper end.
        constexpr Rect Patch{{0.42f, 0.975f}, {0.45f, 0.995f}};
        constexpr int Steps = 16;
        constexpr float Blend = 9;
        const Rect above = GetBounds();
        painter.DrawSpritePart(Sky, Patch, above, {});
        for (int i = 0; i < Steps; ++i) {
            const float low = above.Min.Y - Blend * static_cast<float>(i + 1) / Steps;
            const float seen = 1 - static_cast<float>(i + 1) / (Steps + 1);
            painter.DrawSpritePart(Sky, {Patch.Min, {Patch.Max.X, Patch.Min.Y + 0.001f}},
                                   {{above.Min.X, low}, {above.Max.X, low + Blend / Steps}},
                                   Colors::White.WithAlpha(seen));
        }
    }

    Rect GetBounds() const override {
        constexpr float Height = 1000;  // enough for windows that are several times as high as wide
        const float top = (1 - Sky->Pivot.Y) * Sky->Size.Y / GetScene().PixelsPerUnit;
        return Rect::At({-WorldWidth / 2, top}, {WorldWidth, Height});
    }
};

// A cloud that moves across the sky and reappears on the other side.
class Cloud : public LevelComponent {
public:
    float Speed = 1;

    void Update() override {
        if (GetScene().IsPaused()) return;
        Vec2 at = GetNode().GetPosition();
        at.X += Speed * GetClock().Delta;
        if (at.X > WorldWidth / 2 + 10) at.X = -WorldWidth / 2 - 10;
        GetNode().SetPosition(at);
    }
};

// Draws the sky, the clouds and the grass at the surface.
class LevelBackground : public LevelComponent {
public:
    GUSHMERE_MEMBERS((int, minClouds, 6), (int, maxClouds, 9))

    void Created() override {
        const std::string& look = GetLevelScript().GetBackgroundName();
        Resources& resources = GetApp().Resources;
        const std::string air = "levelbackgrounds/bkg_air_" + look + "_wide_";
        for (const char* half : {"1", "2"}) {
            Image& image = GetNode().AddChild().Add<Image>();
            if (resources.HasSprite(air + half)) {
                image.ShowSprite(air + half);
            } else {
                Base::Log("LevelBackground").Error("Could not find background for province: {}", look);
            }
        }
        if (resources.HasSprite(air + "1"))
            GetNode().AddChild("above").Add<SkyAbove>().Sky = resources.GetSprite(air + "1");
        const std::string objects = "levelbackgrounds/prefabs/bgobjects_" + look;
        if (std::ranges::binary_search(resources.GetLayoutPaths(), objects)) GetNode().AddTemplate(objects);
        Node& grass = GetNode().AddChild("grass");
        grass.SetLayer("surface");
        grass.SetOrder(-10);
        const Sprite* blades = resources.GetSprite("levelbackgrounds/grass_" + look);
        grass.SetSize({WorldWidth, blades->Size.Y / GetScene().PixelsPerUnit});
        Image& image = grass.Add<Image>();
        image.Picture = blades;
        image.Shape = Image::Form::Tiled;
        if (look == "fertile" || look.starts_with("island")) AddClouds();
    }

private:
    void AddClouds() {
        static constexpr std::array Heights{110, 123, 137, 150};  // the clouds' heights above the ground, in game units
        // In clips, the clouds are the same in each repetition.
        Engine::Random random = MakeSceneryRandom(GetLevel().Data());
        const int count = random.Range(minClouds, maxClouds + 1);
        for (int i = 0; i < count; ++i) {
            Node& node = GetNode().AddChild("cloud");
            const float height = ToWorld(Fix32(random.Choose(Heights)));
            const float place = static_cast<float>(i) + random.Range(0.f, 0.5f);
            node.SetPosition({WorldWidth * (place / static_cast<float>(count) - 0.5f), height});
            const std::string picture = "world/cloud_" + std::to_string(random.Range(0, 4));
            node.Add<Image>().ShowSprite(picture);
            node.Add<Cloud>().Speed = random.Range(0.4f, 1.1f);
        }
    }
};
ENGINE_COMPONENT(LevelBackground);

}  // namespace Gushmere::Client
