#include "engine/input/Touchable.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"

using namespace Engine;

namespace {

// Counts sales. Serves as an example of a complete component.
class Counter : public Component {
public:
#define COUNTER_FIELDS(F) F(Child<Button>, buy, {}) F(Child<Label>, sold, {})
    GUSHMERE_FIELDS(COUNTER_FIELDS)

    void Created() override { Listen(buy->Clicked, &Counter::Sell); }

private:
    void Sell() { sold->Text = std::to_string(++count) + " sold"; }
    int count = 0;
};
ENGINE_COMPONENT(Counter);

}  // namespace

TEST_CASE("a scene is loaded from its layout, can be clicked by name, and saved as a picture") {
    Game game(true);
    Scene& shop = game.App.OpenScene("shop");
    game.Hand.Step(2);
    game.Hand.Click("buy");
    game.Hand.Click("buy");
    CHECK(shop.Find<Label>("sold")->Text == "2 sold");

    const auto file = game.UserFolder / "shop.png";
    game.Hand.Save(file);
    const Picture picture = Picture::Load(file);
    REQUIRE(picture.Width == 960);
    const auto colorAt = [&](int x, int y) {
        const uint8_t* pixel = picture.At(x, y);
        return std::to_string(pixel[0]) + "," + std::to_string(pixel[1]) + "," + std::to_string(pixel[2]);
    };
    CHECK(colorAt(5, 5) == "127,176,200");    // the camera's background colour
    CHECK(colorAt(840, 515) == "138,75,42");  // the button at the lower right is visible
    // Checks the upper half of the crate, because a picture that is upside down would have another colour there.
    CHECK(colorAt(318, 262) == "240,214,150");
    if (const char* folder = std::getenv("LOOK")) picture.Save(std::filesystem::path(folder) / "shop.png");

    SUBCASE("a lost graphics context is rebuilt, and a still screen isn't drawn again") {
        game.Hand.Step(3);
        const uint64_t drawn = game.App.Renderer.GetDevice().DrawnFrames;
        game.Hand.Step(10);
        CHECK(game.App.Renderer.GetDevice().DrawnFrames == drawn);
        game.App.Renderer.Rebuild();
        game.Hand.Step();
        CHECK(game.App.Renderer.GetDevice().DrawnFrames == drawn + 1);
        CHECK(Picture::Difference(game.App.Renderer.Capture(), picture) == 0);
    }
}

TEST_CASE("nodes that players can't reach can't be clicked by name either") {
    Game game;
    Scene& shop = game.App.OpenScene("shop");
    game.Hand.Step();
    CHECK_THROWS_WITH(game.Hand.Click("sell"), "there is no \"sell\"");
    Node& buy = *shop.Find("buy");
    Node& cover = buy.GetParent()->AddChild("cover");
    cover.SetAnchors({0, 0}, {1, 1});
    cover.Add<Image>();
    game.Hand.Step();
    CHECK_THROWS_WITH_AS(game.Hand.Click("buy"), doctest::Contains("covered by"), std::runtime_error);
    cover.Destroy();
    game.Hand.Click("buy");
    buy.SetActive(false);
    CHECK_THROWS_WITH(game.Hand.Click("buy"), "hidden: \"buy\"");
    int taps = 0;
    const auto tapping = shop.Find<Touchable>("crate")->Clicked.Subscribe([&](auto&, auto&) { ++taps; });
    game.Hand.Click("crate");  // clicks an object in the world instead of one on the screen
    CHECK(taps == 1);
}
