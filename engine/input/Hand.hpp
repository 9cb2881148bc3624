#pragma once
#include <filesystem>
#include <string_view>

#include "engine/maths/Geometry.hpp"

namespace Engine {

class App;
class Node;

// A scripted player: works any screen by the ids of its layouts, through the same events as a finger.
//
//   Hand hand(app);
//   hand.Click("buyRig");
//   hand.Drag("slider", {120, 0});
//   hand.Save("shop.png");
//
// An id is sought in all active scenes, the newest first; "shop/buyRig" says which one. What isn't there, is hidden or
// is covered by something else throws: a player couldn't click it either.
class Hand {
public:
    explicit Hand(App& app, float frameSeconds = 1 / 60.f) : app(app), frameSeconds(frameSeconds) {}

    void Step(int frames = 1);
    void Wait(float seconds) { Step(static_cast<int>(seconds / frameSeconds + 0.999f)); }

    void Click(std::string_view id);
    void Click(PixelPoint point);
    void Drag(std::string_view id, PixelPoint distance, int frames = 10);
    void Drag(PixelPoint from, PixelPoint to, int frames = 10);
    void Type(std::string_view text);

    Node& Find(std::string_view id);  // throws if it isn't there
    // The middle of what can be seen of it.
    PixelPoint WhereIs(std::string_view id);
    void Save(const std::filesystem::path& file);  // the window, as PNG

private:
    App& app;
    float frameSeconds;
};

}  // namespace Engine
