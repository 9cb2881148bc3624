#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <new>
#include <set>

#include "engine/render/Camera.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"
#include "tools/gallery/Stage.hpp"

namespace {
size_t allocations = 0;
}

#ifdef __has_feature  // clang++ doesn't define __SANITIZE_ADDRESS__, unlike g++
#if __has_feature(address_sanitizer)
#define __SANITIZE_ADDRESS__
#endif
#endif
#ifndef __SANITIZE_ADDRESS__  // the address sanitizer replaces these operators itself
// Replaces the global operator, to count all allocations of the program. If it were inlined, g++ would warn about
// mixing it with malloc and free.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

using namespace Engine;

namespace {

class Spinner : public Component {
public:
    void Update() override { GetNode().SetAngle(GetNode().GetAngle() + 1); }
};

// Fills a scene with objects that have 25,000 vertices in total, including 200 moving pictures and 100 outlined labels.
void Fill(Game& game) {
    Scene& scene = game.App.OpenEmptyScene("busy");
    scene.GetRoot().AddChild().Add<Camera>();
    for (int i = 0; i < 200; ++i) {
        Node& node = scene.GetRoot().AddChild();
        node.SetPosition({static_cast<float>(i % 20) - 10, static_cast<float>(i / 20) - 5});
        node.Add<Image>().Picture = game.App.Resources.GetSprite("crate");
        node.Add<Spinner>();
    }
    for (int i = 0; i < 100; ++i) {
        Node& strip = scene.GetRoot().AddChild();
        MeshGraphic& mesh = strip.Add<MeshGraphic>();
        for (int k = 0; k < 55; ++k)
            mesh.Mesh.AddQuad(Rect::At({static_cast<float>(k) / 4, static_cast<float>(i) / 10}, {0.2f, 0.1f}), {});
    }
    Node& page = scene.GetRoot().AddChild();
    page.Add<Canvas>();
    for (int i = 0; i < 100; ++i) {
        Node& node = page.AddChild();
        node.SetAnchors({0, 0}, {0, 0});
        node.SetPosition({100 + static_cast<float>(i % 10) * 190, 50 + static_cast<float>(i / 10) * 100});
        node.SetSize({180, 50});
        Label& label = node.Add<Label>();
        label.Text = "Oil 12'500";
        label.Outline = 2;
    }
}

}  // namespace

TEST_CASE("an unchanged frame allocates no memory") {
    Game game;
    Fill(game);
    game.Hand.Step(10);
    const size_t before = allocations;
    game.Hand.Step(10);
    CHECK(allocations == before);
}

TEST_CASE("unchanged widgets allocate no memory and aren't redrawn") {
    Game game(false, true);
    Gallery::Stage stage(game.App, game.Hand, [](auto&) {});
    for (const Gallery::Exhibit& page : Gallery::GetExhibits()) {
        if (!std::set<std::string>{"buttons", "choices", "lists", "popup", "text"}.contains(page.Name)) continue;
        Gallery::Show(stage, page);
        game.Hand.Step(36);
        const auto isStill = [&] {
            const size_t before = allocations;
            const uint64_t drawn = game.App.Renderer.GetDevice().DrawnFrames;
            game.Hand.Step(5);
            return allocations == before && game.App.Renderer.GetDevice().DrawnFrames == drawn;
        };
        bool isSettled = false;  // false while larger textures are still being loaded in the background
        for (int i = 0; i < 40 && !isSettled; ++i) isSettled = isStill();
        CHECK_MESSAGE(isSettled, page.Name);
        CHECK_MESSAGE(isStill(), page.Name);
    }
}

TEST_CASE("the first frame is drawn within a second of the start" * doctest::skip()) {
    const auto start = std::chrono::steady_clock::now();
    Game game(true, true);
    Gallery::Stage stage(game.App, game.Hand, [](auto&) {});
    Gallery::Show(stage, Gallery::GetExhibits("lists").front());
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    MESSAGE(seconds << " s");
    CHECK(seconds < 1);
}

TEST_CASE("speed of a busy frame without the graphics driver" * doctest::skip()) {  // only runs with --no-skip
    Game game;
    Fill(game);
    game.Hand.Step(100);
    std::vector<double> times;
    for (int i = 0; i < 500; ++i) {
        const auto start = std::chrono::steady_clock::now();
        game.Hand.Step();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::sort(times.begin(), times.end());
    MESSAGE(game.App.Renderer.GetFrame().Vertices.size()
            << " vertices, " << game.App.Renderer.GetFrame().Commands.size() << " draw calls: " << times[250]
            << " ms, slowest 5 % " << times[475] << " ms");
    CHECK(times[250] <= 1.5);
}
