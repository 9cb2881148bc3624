/*
 * Plays the part of a player by queuing input events and running frames of the app. Ids are first
 * turned into pixel positions, and the event methods then work with pixels alone. Send queues one
 * event and runs one frame, so the steps of a gesture fall into successive frames. Clicks and
 * drags call Look first, which lets time pass until ClickGuard would count the press.
 */
#include "engine/input/Hand.hpp"

#include <stdexcept>
#include <string>

#include "engine/app/App.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {

using Kind = InputEvent::Kind;

void Hand::Step(int frames) {
    for (int i = 0; i < frames; ++i) app.Step(FrameSeconds);
}

Node& Hand::Find(std::string_view id) {
    const std::vector<Scene*> scenes = app.GetScenes();
    Node* hidden = nullptr;
    for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
        // Searches inside templates as well, so that tests don't depend on how a screen is divided into files.
        for (Node* node : (*scene)->GetRoot().FindAll(id)) {
            // An active node in an older scene wins over an inactive one in a newer scene.
            // Inactive matches only change the error message.
            if (node->IsActiveInScene()) return *node;
            hidden = node;
        }
    }
    throw std::runtime_error((hidden ? "hidden: \"" : "there is no \"") + std::string(id) + "\"");
}

PixelPoint Hand::FindVisibleCentre(std::string_view id) {
    const std::optional<PixelPoint> point = app.Pointers.FindVisibleCentre(Find(id));
    if (!point) throw std::runtime_error("no camera sees \"" + std::string(id) + "\"");
    return *point;
}

void Hand::Click(std::string_view id) {
    const PixelPoint point = FindVisibleCentre(id);
    const Node& wanted = Find(id);
    // The topmost hit is often a child of the wanted node, such as the label on a button, so its
    // ancestors are searched too.
    const std::vector<Hit>& hits = app.Renderer.HitTest(point);
    const Node* at = hits.empty() ? nullptr : hits.front().At;
    while (at && at != &wanted) at = at->GetParent();
    if (!at) {
        throw std::runtime_error(
            "\"" + std::string(id) + "\" can't be clicked: " +
            (hits.empty() ? "nothing takes touches there" : "covered by " + hits.front().At->GetPath()));
    }
    Click(point);
}

PixelPoint Hand::ToPixels(Vec2 world) {
    const std::vector<Scene*> scenes = app.GetScenes();
    for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
        const Camera* camera = (*scene)->IsActive() ? (*scene)->GetMainCamera() : nullptr;
        if (camera) return camera->ToPixels(world);
    }
    throw std::runtime_error("no camera shows the world");
}

void Hand::Send(InputEvent event) {
    app.Input.Push(std::move(event));
    Step();
}

void Hand::Press(PixelPoint point, int touch) {
    // Brings the pointer to the place before the button goes down, as a real mouse would. Both
    // events are queued before the same frame.
    if (touch == MouseTouch) app.Input.Push({.What = Kind::Move, .Position = point});
    Send({.What = Kind::Press, .Touch = touch, .Position = point});
}

void Hand::Move(PixelPoint point, int touch) { Send({.What = Kind::Move, .Touch = touch, .Position = point}); }

void Hand::Release(PixelPoint point, int touch) { Send({.What = Kind::Release, .Touch = touch, .Position = point}); }

void Hand::Look(PixelPoint point) {
    // IsIntended is used because AcceptPress would remember a refused press. The wait ends after
    // 0.9 seconds (2 * 0.45) even if the guard still refuses, so the caller then presses anyway
    // and the loop can't run forever.
    const double given = app.GetVisibleSeconds() + 2 * ClickGuard::RepeatSeconds;
    while (!ClickGuard::Of(app).IsIntended(point) && app.GetVisibleSeconds() < given) Step();
}

void Hand::Click(PixelPoint point) {
    Look(point);
    Press(point);
    Release(point);
}

void Hand::Drag(std::string_view id, PixelPoint distance, int frames) {
    const PixelPoint from = FindVisibleCentre(id);
    Drag(from, from + distance, frames);
}

void Hand::Drag(PixelPoint from, PixelPoint to, int frames) {
    Look(from);
    Press(from);
    // Starts at 1 because Press has already covered the starting point. With 10 frames and a
    // distance of 120 pixels, the moves reach 12, 24 and so on up to exactly 120.
    for (int i = 1; i <= frames; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(frames);
        Move({Lerp(from.X, to.X, part), Lerp(from.Y, to.Y, part)});
    }
    Release(to);
}

void Hand::Turn(PixelPoint point, float notches) {
    // The wheel event carries no position, so the pointer must be moved there first.
    Move(point);
    Send({.What = Kind::Wheel, .Wheel = {0, notches}});
}

void Hand::Type(std::string_view text) { Send({.What = Kind::Text, .Typed = std::string(text)}); }

void Hand::Hold(Key key, bool isDown) { Send({.What = isDown ? Kind::KeyDown : Kind::KeyUp, .Pressed = key}); }

void Hand::Type(Key key) {
    Hold(key, true);
    Hold(key, false);
}

void Hand::Save(const std::filesystem::path& file) { app.Renderer.Capture().Save(file); }

}  // namespace Engine
