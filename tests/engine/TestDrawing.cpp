#include <algorithm>
#include <array>
#include <chrono>
#include <future>
#include <random>
#include <set>

#include "base/Log.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"
#include "tests/engine/Pictures.hpp"

using namespace Engine;

namespace {

Image& AddImage(Node& parent, const Sprite* picture, const Rect& place) {
    Node& node = parent.AddChild();
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPosition(place.Centre());
    node.SetSize(place.Size());
    return node.Add<Image>([&](Image& image) { image.Picture = picture; });
}

std::string ColorAt(const Picture& picture, int x, int y) {
    const uint8_t* pixel = picture.At(x, y);
    return std::to_string(pixel[0]) + "," + std::to_string(pixel[1]) + "," + std::to_string(pixel[2]);
}

}  // namespace

TEST_CASE("everything that can be drawn, on one page") {
    Game game(true);
    Scene& scene = game.App.OpenEmptyScene("drawing");
    Node& page = scene.GetRoot().AddChild("page");
    page.Add<Canvas>();
    AddImage(page, nullptr, {{0, 0}, {1920, 1080}}).Tint = Color::FromHex("#f3e3bd");
    const Sprite* crate = game.App.Resources.GetSprite("crate");
    Sprite frame = *crate;
    frame.BorderLeft = frame.BorderRight = frame.BorderTop = frame.BorderBottom = 8;

    // Draws pictures: plain, mirrored, framed, in a frame that is too small, tiled and filled.
    const auto cell = [](float column, float row) {
        return Rect::At({40 + column * 230, 820 - row * 250}, {200, 200});
    };
    AddImage(page, crate, cell(0, 0));
    AddImage(page, crate, cell(1, 0)).FlipY = true;
    AddImage(page, &frame, cell(2, 0));
    AddImage(page, &frame, Rect::At(cell(3, 0).Min, {200, 5}));
    AddImage(page, crate, Rect::At(cell(3, 0).Min + Vec2{0, 30}, {200, 90})).KeepsAspect = true;
    AddImage(page, crate, cell(4, 0)).Shape = Image::Form::Tiled;
    Image& bar = AddImage(page, crate, cell(5, 0));
    bar.Shape = Image::Form::Filled;
    bar.Fill = 0.6f;
    Image& clock = AddImage(page, crate, cell(6, 0));
    clock.Shape = Image::Form::Filled;
    clock.FillFrom = Image::From::Round;
    clock.Fill = 0.7f;

    // Draws pictures with effects.
    AddImage(page, crate, cell(0, 1)).Effect = Effect::Hole({{-50, -50}, {80, 20}});
    AddImage(page, crate, cell(1, 1)).Effect = Effect::Distortion(nullptr, 1, {0.03f, 0.03f});
    AddImage(page, crate, cell(2, 1)).Effect = Effect::Blur(6);
    AddImage(page, crate, cell(3, 1)).Effect = Effect::Glow({1, 0.3f, 0, 1}, 4);
    Node& fan = page.AddChild();
    fan.SetAnchors({0, 0}, {0, 0});
    fan.SetPosition(cell(4, 1).Centre());
    MeshGraphic& wave = fan.Add<MeshGraphic>();
    const uint32_t middle = wave.Mesh.AddPoint({}, {}, {0.5f, 1});
    for (int i = 0; i < 24; ++i) wave.Mesh.AddPoint(Vec2{100, 0}.Rotated(static_cast<float>(i) * 15), {}, {0, 0});
    for (uint32_t i = 0; i < 24; ++i) wave.Mesh.AddTriangle(middle, 1 + i, 1 + (i + 1) % 24);
    wave.Effect = Effect::Wave(Color::FromHex("#e8a33a"), Color::FromHex("#8a4b2a"), Color::FromHex("#fff2c0"), 0.25f);

    // Draws an open line with sharp corners and coinciding points, and a closed line.
    Node& lines = page.AddChild();
    lines.SetAnchors({0, 0}, {0, 0});
    lines.SetPosition(cell(5, 1).Min);
    const std::vector<Vec2> zigzag{{0, 0}, {60, 180}, {60, 180}, {80, 0}, {200, 100}};
    MeshGraphic& line = lines.Add<MeshGraphic>();
    line.Mesh.AddLine(zigzag, 14, Color::FromHex("#2f1b13"));
    const std::vector<Vec2> ring{{250, 20}, {400, 20}, {400, 180}, {250, 180}};
    line.Mesh.AddLine(ring, 20, Color::FromHex("#2a7f7a"), true);

    // Draws objects that are clipped, transparent or rotated, and one that is drawn above later objects of the tree.
    Image& window = AddImage(page, nullptr, cell(0, 2));
    window.Tint = Color::FromHex("#2a7f7a");
    window.GetNode().SetClips(true);
    AddImage(window.GetNode(), crate, {{100, 100}, {300, 300}});
    Image& ghost = AddImage(page, crate, cell(1, 2));
    ghost.GetNode().SetOpacity(0.4f);
    ghost.GetNode().SetAngle(20);
    Image& lifted = AddImage(page, nullptr, cell(2, 2));
    lifted.Tint = Color::FromHex("#b8402a");
    lifted.GetNode().SetOrder(1);
    AddImage(page, crate, {cell(2, 2).Min + Vec2{60, 60}, cell(2, 2).Max + Vec2{60, 0}});

    // Draws a large mesh, which stays in the graphics card's memory, and a blurred picture of it as its shadow.
    Mesh ground;
    for (int y = 0; y < 20; ++y) {
        for (int x = 0; x < 40; ++x) {
            const Vec2 at{static_cast<float>(x), static_cast<float>(y)};
            const bool dark = (x * 7 + y * 13) % 5 == 0;
            if ((x + y) % 9 != 0) ground.AddQuad(Rect::At(at, {1, 1}), Color::FromHex(dark ? "#4d2526" : "#734935"));
        }
    }
    RenderTarget sharp(400, 200), soft(400, 200);
    const auto bake = [&] {
        game.App.Renderer.Bake(sharp, {{0, 0}, {40, 20}}, [&](Painter& painter) {
            painter.DrawMesh(ground, nullptr, {0, 0, 0, 1});
        });
        game.App.Renderer.Bake(soft, {{0, 0}, {1, 1}}, [&](Painter& painter) {
            painter.SetEffect(Effect::Blur(12));
            painter.DrawSprite(sharp.GetSprite(), {{0, 0}, {1, 1}}, {});
        });
    };
    bake();
    const Base::Subscription rebaking = game.App.Renderer.PicturesLost.Subscribe([&](auto&, auto&) { bake(); });
    AddImage(page, soft.GetSprite(), Rect::At({830, 60}, {480, 240}));
    Node& groundNode = page.AddChild();
    groundNode.SetAnchors({0, 0}, {0, 0});
    groundNode.SetPosition({1380, 60});
    groundNode.SetScale(12);
    MeshGraphic& shown = groundNode.Add<MeshGraphic>();
    for (int y = 0; y < 20; ++y) {
        for (int x = 0; x < 40; ++x) {
            const Vec2 at{static_cast<float>(x), static_cast<float>(y)};
            shown.Mesh.AddQuad(Rect::At(at, {0.9f, 0.9f}), Color{at.X / 40, at.Y / 20, 0.4f, 1});
        }
    }
    game.Hand.Step(2);
    const Picture first = game.App.Renderer.Capture();
    CheckPicture(first, "engine/drawing");

    game.App.Renderer.Rebuild();
    game.Hand.Step();
    CHECK(Picture::Difference(first, game.App.Renderer.Capture()) == 0);
}

TEST_CASE("a damaged picture is logged once, and the rest is drawn") {
    Game game(true);
    Node& page = game.App.OpenEmptyScene("broken").GetRoot().AddChild();
    page.Add<Canvas>();
    const Texture broken(8, 8, []() -> std::shared_ptr<const Picture> { throw std::runtime_error("no picture"); });
    Sprite sprite;
    sprite.Parts.push_back({&broken, {{0, 0}, {1, 1}}, {{0, 0}, {1, 1}}});
    AddImage(page, &sprite, {{0, 0}, {960, 1080}});
    AddImage(page, game.App.Resources.GetSprite("crate"), {{0, 0}, {200, 200}});
    AddImage(page, nullptr, {{960, 0}, {1920, 1080}}).Tint = {0, 1, 0, 1};
    std::vector<std::string> lines;
    Base::ConfigureLogging([&](auto, std::string_view line) { lines.emplace_back(line); }, Base::LogLevel::Warn);
    game.Hand.Step(3);
    CHECK(ColorAt(game.App.Renderer.Capture(), 700, 270) == "0,255,0");
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
    CHECK(lines == std::vector<std::string>{"[Graphics] Error: A texture is missing: no picture"});
}

TEST_CASE("a game with a fixed frame rate continues while a picture loads, and shows nothing incomplete") {
    Game game(true);
    Scene& scene = game.App.OpenEmptyScene("slow");
    Node& page = scene.GetRoot().AddChild();
    page.Add<Canvas>();
    std::promise<void> read;
    Texture slow(8, 8, [until = read.get_future().share()] {
        until.wait();
        auto picture = std::make_shared<Picture>(8, 8);
        std::ranges::fill(picture->Pixels, uint8_t{255});
        return picture;
    });
    slow.IsFile = true;
    slow.MipLevels = 2;
    game.Hand.Step(2);
    const uint64_t drawn = game.App.Renderer.GetDevice().DrawnFrames;
    Sprite sprite;
    sprite.Parts.push_back({&slow, {{0, 0}, {1, 1}}, {{0, 0}, {1, 1}}});
    AddImage(page, &sprite, {{0, 0}, {1920, 1080}});
    game.App.Renderer.LoadsInBackground = true;
    const double before = scene.Clock.Time;
    game.Hand.Step(30);
    CHECK(game.App.Renderer.IsWaiting());
    CHECK(game.App.Renderer.GetDevice().DrawnFrames == drawn);
    CHECK(scene.Clock.Time - before < 0.1);
    read.set_value();
    while (game.App.Renderer.IsWaiting()) game.Hand.Step();
    CHECK(game.App.Renderer.GetDevice().DrawnFrames == drawn + 1);
    CHECK(ColorAt(game.App.Renderer.Capture(), 700, 270) == "255,255,255");
}

TEST_CASE("A small window only loads small versions of a picture, until it becomes larger") {
    Game game(true);
    RenderTarget film(64, 64);
    Node& root = game.App.OpenEmptyScene("detail").GetRoot();
    root.AddChild().Add<Camera>([&](Camera& camera) {
        camera.HalfHeight = 1;
        camera.Target = &film;
    });
    // A pattern of single pixels. In all smaller mip levels it is plain grey, so the test can see which level is drawn.
    Texture chessboard(64, 64, [] {
        auto made = std::make_shared<Picture>(64, 64);
        for (int i = 0; i < 64 * 64; ++i) {
            const auto light = static_cast<uint8_t>((i / 64 + i) % 2 * 255);
            std::ranges::copy(std::array<uint8_t, 4>{light, light, light, 255}, made->At(i % 64, i / 64));
        }
        return made;
    });
    chessboard.IsFile = true;
    chessboard.MipLevels = 2;
    Sprite sprite;
    sprite.Parts.push_back({&chessboard, {{0, 0}, {1, 1}}, {{0, 0}, {1, 1}}});
    game.Hand.Step(2);  // the window's size is only known after the first frame
    Node& shown = root.AddChild();
    shown.Add<Image>().Picture = &sprite;
    const auto isSharp = [&] {
        const Picture picture = game.App.Renderer.Capture(film);
        return std::abs(picture.At(10, 10)[0] - picture.At(11, 10)[0]) > 250;
    };
    for (const bool loadsInBackground : {true, false}) {
        CAPTURE(loadsInBackground);
        game.App.Renderer.LoadsInBackground = loadsInBackground;
        shown.SetSize({0.5f, 0.5f});
        do game.Hand.Step();
        while (game.App.Renderer.IsWaiting());
        shown.SetSize({2, 2});
        game.Hand.Step();
        CHECK(isSharp() !=
              loadsInBackground);  // with LoadsInBackground, a small copy is shown until the texture is loaded
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!isSharp() && std::chrono::steady_clock::now() < end) game.Hand.Step();
        CHECK(isSharp());
        game.App.Renderer.Rebuild();  // makes the renderer load all textures again
    }
}

TEST_CASE("circular fills stay within their part of the atlas") {
    Game game(true);
    Node& page = game.App.OpenEmptyScene("fill").GetRoot().AddChild();
    page.Add<Canvas>();
    // The atlas is red outside the picture, so that wrong texture coordinates are visible. The upper half of the
    // picture is transparent.
    const Texture sheet(2, 2, [] {
        auto made = std::make_shared<Picture>(2, 2);
        for (int x = 0; x < 2; ++x) {
            made->At(x, 0)[0] = made->At(x, 1)[1] = made->At(x, 0)[3] = made->At(x, 1)[3] = 255;
        }
        return made;
    });
    Sprite trimmed;
    trimmed.Parts.push_back({&sheet, {{0, 0.75f}, {1, 1}}, {{0, 0}, {1, 0.5f}}});
    trimmed.Size = {100, 100};
    Image& image = AddImage(page, &trimmed, {{0, 0}, {1920, 1080}});
    image.Shape = Image::Form::Filled;
    image.FillFrom = Image::From::Round;
    image.Fill = 0.75f;
    game.Hand.Step(2);
    const Picture shown = game.App.Renderer.Capture();
    CHECK(ColorAt(shown, 700, 100) == "0,0,0");  // a transparent part of the picture
    CHECK(ColorAt(shown, 700, 500) == "0,255,0");
    CHECK(ColorAt(shown, 200, 500) == "0,255,0");
    CHECK(ColorAt(shown, 200, 100) == "0,0,0");  // the part of the picture that isn't filled
}

TEST_CASE("cameras: viewport, layers, render targets, and a scene inside a widget") {
    Game game(true);
    RenderTarget inset(96, 54), film(192, 108);
    Scene& inner = game.App.OpenScene("shop");
    inner.Target = &film;
    Scene& scene = game.App.OpenEmptyScene("cameras");
    Node& root = scene.GetRoot();
    Node& square = root.AddChild();
    square.SetSize({2, 2});
    square.Add<Image>().Tint = {1, 0, 0, 1};
    Node& secret = root.AddChild();
    secret.SetRenderLayer(9);
    secret.SetSize({1, 1});
    secret.Add<Image>().Tint = {0, 1, 0, 1};
    Camera& left = root.AddChild().Add<Camera>([](Camera& camera) {
        camera.HalfHeight = 2;
        camera.Viewport = {{0, 0}, {0.5f, 1}};
        camera.ClearColor = {0, 0, 1, 1};
    });
    Camera& probe = root.AddChild().Add<Camera>([&](Camera& camera) {
        camera.HalfHeight = 2;
        camera.SeenLayers = 1 << 9;
        camera.OnDemand = true;
        camera.Target = &inset;
    });
    game.Hand.Step();
    Picture picture = game.App.Renderer.Capture();
    CHECK(ColorAt(picture, 240, 270) == "255,0,0");  // objects on the hidden layer aren't visible
    CHECK(ColorAt(picture, 240, 20) == "0,0,255");
    CHECK(ColorAt(picture, 700, 270) == "0,0,0");
    CHECK(Distance(left.ToWorld({240, 270}), {0, 0}) < 1e-4f);
    CHECK(ColorAt(game.App.Renderer.Capture(inset), 48, 27) == "0,0,0");
    const auto reds = [](const Picture& shown) {
        std::set<uint8_t> found;
        for (size_t i = 0; i < shown.Pixels.size(); i += 4) found.insert(shown.Pixels[i]);
        return found.size();
    };
    square.SetAngle(10);
    CHECK(reds(game.App.Renderer.Capture()) == 2);
    game.App.Renderer.SetSamples(4);
    const Picture smooth = game.App.Renderer.Capture();
    CHECK(reds(smooth) > 3);
    CHECK(ColorAt(smooth, 240, 20) == "0,0,255");
    game.App.Renderer.SetSamples(1);
    square.SetAngle(0);
    probe.Render();
    game.Hand.Step();
    CHECK(ColorAt(game.App.Renderer.Capture(inset), 48, 27) == "0,255,0");

    const Picture small = game.App.Renderer.Capture(film);
    CHECK(ColorAt(small, 1, 1) == "127,176,200");
    CHECK(ColorAt(small, 168, 103) == "138,75,42");  // the scene's button is also visible in the small picture
    Node& widget = root.AddChild();
    widget.Add<Canvas>();
    AddImage(widget, film.GetSprite(), {{960, 0}, {1920, 540}});
    game.Hand.Step();
    picture = game.App.Renderer.Capture();
    CHECK(ColorAt(picture, 490, 280) == "127,176,200");
    CHECK_THROWS(game.Hand.Click("buy"));  // fails, because the button only appears in a picture of its scene
}

TEST_CASE("order: layer, order, Z, then the tree; hit tests use the same order") {
    Game game;
    Scene& scene = game.App.OpenEmptyScene("order");
    Node& root = scene.GetRoot();
    root.AddChild().Add<Camera>();
    const auto add = [&](const char* id) -> Node& {
        Node& node = root.AddChild(id);
        node.SetSize({4, 4});
        node.Add<Touchable>();
        return node;
    };
    add("early");
    add("late");
    add("near").SetZ(-1);
    Node& ordered = add("ordered");
    ordered.SetOrder(2);
    ordered.SetZ(5);
    add("front").SetLayer("front");
    root.SetIndex(0);
    root.Find("front")->SetIndex(0);
    std::string order;
    for (const Hit& hit : game.App.Renderer.HitTest({480, 270})) order += hit.At->GetId() + " ";
    CHECK(order == "front ordered near late early ");
    CHECK_THROWS(add("lost").SetLayer("nowhere"));
}

TEST_CASE("drawing only changed parts of a window results in the same picture") {
    Game game(true);
    Scene& scene = game.App.OpenEmptyScene("moving");
    scene.GetRoot().AddChild().Add<Camera>().ClearColor = Color::FromHex("#f3e3bd");
    Node& page = scene.GetRoot().AddChild();
    page.Add<Canvas>();
    std::minstd_rand chance(7);
    const auto upTo = [&](int end) { return static_cast<float>(chance() % static_cast<unsigned>(end)); };
    const Sprite* crate = game.App.Resources.GetSprite("crate");
    std::vector<Node*> crates;
    const auto add = [&] {
        crates.push_back(
            &AddImage(page, crate, Rect::At({upTo(1900), upTo(1000)}, {20 + upTo(200), 20 + upTo(200)})).GetNode());
    };
    for (int i = 0; i < 30; ++i) add();
    game.App.Renderer.SetSamples(4);
    for (int step = 0; step < 50; ++step) {
        CAPTURE(step);
        const int samples = step < 25 ? 4 : 1;
        if (step == 25) game.App.Renderer.SetSamples(samples);
        Node& one = *crates[chance() % crates.size()];
        switch (chance() % 7) {
            case 0:
                one.SetPosition({upTo(2000), upTo(1100)});
                break;
            case 1:
                one.SetAngle(upTo(360));
                break;
            case 2:
                one.SetOpacity(upTo(10) / 10);
                break;
            case 3:
                one.SetActive(!one.IsActive());
                break;
            case 4:
                one.SetOrder(static_cast<int>(upTo(9)) - 4);
                break;
            case 5:
                one.Require<Image>().Effect = Effect::Glow({1, 0.3f, 0, 1}, upTo(30));
                break;
            default:
                add();
        }
        game.Hand.Step();
        const Picture partly = game.App.Renderer.Capture();
        game.App.Renderer.SetSamples(2);  // the texture must be created again after this change
        game.App.Renderer.Capture();
        game.App.Renderer.SetSamples(samples);
        REQUIRE(partly.Pixels == game.App.Renderer.Capture().Pixels);
        game.Hand.Step();
    }
}
