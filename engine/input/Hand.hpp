#pragma once
#include <filesystem>
#include <string_view>

#include "engine/input/Input.hpp"

namespace Engine {

class App;
class Node;

// A scripted player for tests and tools. Finds widgets by their ids in layouts, and causes the same input events as a
// real player:
//
//   Hand hand(app);
//   hand.Click("buyRig");
//   hand.Drag("slider", {120, 0});
//   hand.Click(Vec2{12, -3});          // a place in the world, through the main camera
//   hand.Save("shop.png");
//
// Ids are searched in all active scenes, the newest first; "offers/bid" finds "bid" inside "offers". Methods throw if
// the node is missing, hidden or covered, since a player couldn't click it either.
class Hand {
public:
    explicit Hand(App& app, float frameSeconds = 1 / 60.f) : FrameSeconds(frameSeconds), app(app) {}

    float FrameSeconds;  // duration of each frame in seconds; larger values simulate a slow machine
    int CountFrames(float seconds) const { return static_cast<int>(seconds / FrameSeconds + 0.999f); }

    void Step(int frames = 1);
    void Wait(float seconds) { Step(CountFrames(seconds)); }

    void Click(std::string_view id);
    void Click(PixelPoint point);
    void Click(Vec2 world) { Click(ToPixels(world)); }
    void Drag(std::string_view id, PixelPoint distance, int frames = 10);
    void Drag(PixelPoint from, PixelPoint to, int frames = 10);
    void Drag(Vec2 from, Vec2 to, int frames = 10) { Drag(ToPixels(from), ToPixels(to), frames); }

    // These functions are the single steps of a touch. Each finger needs its own number.
    void Press(PixelPoint point, int touch = MouseTouch);
    void Move(PixelPoint point, int touch = MouseTouch);
    void Release(PixelPoint point, int touch = MouseTouch);
    void Turn(PixelPoint point, float notches);  // turns the mouse wheel

    void Type(std::string_view text);
    void Type(Key key);  // presses and releases the key
    void Hold(Key key, bool isDown);

    Node& Find(std::string_view id);  // throws if the node doesn't exist
    // Returns the middle of the node's visible part.
    PixelPoint FindVisibleCentre(std::string_view id);
    PixelPoint ToPixels(Vec2 world);
    void Save(const std::filesystem::path& file);  // saves a screenshot of the window as PNG

    // Runs a script with commands like these. Throws if one fails, with its line:
    //
    //   click buyRig              click @12,-3 (world)         click #960,540 (pixels)
    //   drag slider 120 0         drag @3,0 @5,-4
    //   press @3,0                move @5,-4                release @5,-4
    //   type Anna                 key Escape                   turn list -3
    //   wait 0.5                  step 10                      save shop.png
    //   expect total $300         (the text of a label)        # a remark
    void Play(const std::filesystem::path& script);

private:
    void Look(PixelPoint point);  // waits until the widget at this point accepts presses (see ClickGuard)
    void Send(InputEvent event);
    void PlayLine(const std::string& line);
    PixelPoint ToPoint(const std::string& word);

    App& app;
};

}  // namespace Engine
