#include "engine/input/Pointers.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {
namespace {

using Signal = Touchable::PointerSignal Touchable::*;

// The first Touchable from here upwards that somebody listens to for this.
Touchable* Listener(Touchable* from, std::initializer_list<Signal> signals) {
    for (const Node* at = from ? &from->GetNode() : nullptr; at; at = at->GetParent()) {
        Touchable* one = at->Get<Touchable>();
        if (!one || !one->IsActive() || !one->IsInteractable()) continue;
        for (const Signal signal : signals) {
            if (one->*signal) return one;
        }
    }
    return nullptr;
}

void Raise(Touchable* target, Signal signal, const PointerEvent& event) {
    if (target && target->IsActive()) Guarded("a touch handler", [&] { (target->*signal).Raise(*target, event); });
}

}  // namespace

Touchable* Pointers::FindAt(PixelPoint point) {
    const std::vector<Hit>& hits = app.Renderer.HitTest(point);
    if (hits.empty()) return nullptr;
    // A picture without a Touchable of its own belongs to the one above it in the tree.
    return hits.front().At->GetInParents<Touchable>();
}

void Pointers::Select(Touchable* next, const PointerEvent& event) {
    if (selected == next) return;
    Touchable* before = selected.Get();
    selected = next;
    Raise(before, &Touchable::Deselected, event);
}

void Pointers::Began(const Touch& touch, const PointerEvent& event) {
    Touchable* under = FindAt(touch.Position);
    Press press{touch.Id, touch.Position, {}, {}, {}, false};
    if (under && under->IsInteractable()) {
        press.Pressed = Listener(under, {&Touchable::Pressed, &Touchable::Released, &Touchable::Clicked});
        press.Clickable = Listener(under, {&Touchable::Clicked});
        press.Dragged = Listener(under, {&Touchable::DragBegan, &Touchable::Dragged, &Touchable::DragEnded});
    }
    presses.push_back(press);
    Select(press.Pressed.Get(), event);
    Raise(press.Pressed.Get(), &Touchable::Pressed, event);
}

void Pointers::Moved(Press& press, PointerEvent event) {
    const float threshold = DragThreshold * app.Screen.Dpi / 96;
    if (!press.Dragging) {
        if (!press.Dragged || (event.Position - press.At).Length() < threshold) return;
        press.Dragging = true;
        if (press.Pressed && !(press.Pressed == press.Dragged)) {
            Raise(press.Pressed.Get(), &Touchable::Released, event);
            press.Pressed = press.Clickable = nullptr;
        }
        Raise(press.Dragged.Get(), &Touchable::DragBegan, event);
    }
    Raise(press.Dragged.Get(), &Touchable::Dragged, event);
}

void Pointers::Ended(Press& press, PointerEvent event, bool canceled) {
    if (press.Clickable && !canceled) {
        Touchable* under = Listener(FindAt(event.Position), {&Touchable::Clicked});
        if (press.Clickable == under) Raise(under, &Touchable::Clicked, event);
    }
    Raise(press.Pressed.Get(), &Touchable::Released, event);
    if (press.Dragging) Raise(press.Dragged.Get(), &Touchable::DragEnded, event);
}

void Pointers::Hover(PixelPoint point) {
    Touchable* now = Listener(FindAt(point), {&Touchable::Entered, &Touchable::Left});
    if (hovered == now) return;
    const PointerEvent event{.Position = point, .Change = {}, .PressedAt = point, .Wheel = {}};
    Touchable* before = hovered.Get();
    hovered = now;
    Raise(before, &Touchable::Left, event);
    Raise(now, &Touchable::Entered, event);
}

void Pointers::Step() {
    Hover(app.Input.GetPointer());
    const std::vector<Touch>& touches = app.Input.GetTouches();
    for (const Touch& touch : touches) {
        PointerEvent event{touch.Id, touch.Position, touch.Change, touch.Position, touch.TapCount, {}};
        if (touch.Phase == TouchPhase::Began) {
            Began(touch, event);
            continue;
        }
        const auto press =
            std::find_if(presses.begin(), presses.end(), [&](const Press& one) { return one.Touch == touch.Id; });
        if (press == presses.end()) continue;
        event.PressedAt = press->At;
        if (touch.Change != PixelPoint{}) Moved(*press, event);
        if (touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Canceled) continue;
        Press ended = *press;
        presses.erase(press);
        Ended(ended, event, touch.Phase == TouchPhase::Canceled);
    }
    if (app.Input.GetWheel() != Vec2{}) {
        const PixelPoint at = app.Input.GetPointer();
        Touchable* target = Listener(FindAt(at), {&Touchable::Wheeled});
        Raise(target, &Touchable::Wheeled, {MouseTouch, at, {}, at, 1, app.Input.GetWheel()});
    }
}

}  // namespace Engine
