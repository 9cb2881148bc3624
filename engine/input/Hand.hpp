#pragma once
#include <filesystem>
#include <string_view>

#include "engine/input/Input.hpp"

namespace Engine {

class App;
class Node;

// A scripted player: works any screen by the ids of its layouts, through the same events as a finger.
//
//   Hand hand(app);
//   hand.Click("buyRig");
//   hand.Drag("slider", {120, 0});
//   hand.Click(Vec2{12, -3});          // a place in the world, through the main camera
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
    void Click(Vec2 world) { Click(ToPixels(world)); }
    void Drag(std::string_view id, PixelPoint distance, int frames = 10);
    void Drag(PixelPoint from, PixelPoint to, int frames = 10);
    void Drag(Vec2 from, Vec2 to, int frames = 10) { Drag(ToPixels(from), ToPixels(to), frames); }

    // One finger, step by step; several have numbers of their own.
    void Press(PixelPoint point, int touch = MouseTouch);
    void Move(PixelPoint point, int touch = MouseTouch);
    void Release(PixelPoint point, int touch = MouseTouch);
    void Turn(PixelPoint point, float notches);  // the wheel

    void Type(std::string_view text);
    void Type(Key key);  // down and up
    void Hold(Key key, bool isDown);

    Node& Find(std::string_view id);  // throws if it isn't there
    // The middle of what can be seen of it.
    PixelPoint WhereIs(std::string_view id);
    PixelPoint ToPixels(Vec2 world);
    void Save(const std::filesystem::path& file);  // the window, as PNG

    // Plays a file of such lines; throws at the first that fails, naming it:
    //
    //   click buyRig              click @12,-3 (world)         click #960,540 (pixels)
    //   drag slider 120 0         drag @3,0 @5,-4
    //   press @3,0                move @5,-4                release @5,-4
    //   type Anna                 key Escape                   turn list -3
    //   wait 0.5                  step 10                      save shop.png
    //   expect total $300         (the text of a label)        # a remark
    void Play(const std::filesystem::path& script);

private:
    void Look(PixelPoint point);  // at what it will press, unless that never stands still
    void Send(InputEvent event);
    void PlayLine(const std::string& line);
    PixelPoint ToPoint(const std::string& word);

    App& app;
    float frameSeconds;
};

}  // namespace Engine
