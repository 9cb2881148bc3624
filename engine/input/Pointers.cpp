/*
 * Turns the touches, pointer and wheel of a frame into events on Touchables. Step updates the
 * hover, handles a pinch, takes each touch through press, movement and release, and finally sends
 * the wheel. When a touch begins, a Press record fixes who hears its press, click and drag, and
 * later frames work from that record. Each of these roles goes to the nearest Touchable up the
 * tree that has subscribers for it.
 */
#include "engine/input/Pointers.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {
namespace {

using Signal = Touchable::PointerSignal Touchable::*;

// Returns the nearest Touchable that has subscribers for one of these events. The search begins at `from` and continues
// with the nodes above.
Touchable* Listener(Touchable* from, std::initializer_list<Signal> signals) {
    // Inactive or non-interactable Touchables are passed over and don't end the search. A
    // subscriber for any one of the signals is enough.
    for (const Node* at = from ? &from->GetNode() : nullptr; at; at = at->GetParent()) {
        Touchable* one = at->Get<Touchable>();
        if (!one || !one->IsActive() || !one->IsInteractable()) continue;
        for (const Signal signal : signals) {
            if (one->*signal) return one;
        }
    }
    return nullptr;
}

// Does nothing for a null or inactive target, so callers can pass the result of a handle or a
// search unchecked.
void Raise(Touchable* target, Signal signal, const PointerEvent& event) {
    if (target && target->IsActive()) CallGuarded("a touch handler", [&] { (target->*signal).Raise(*target, event); });
}

}  // namespace

Touchable* Pointers::FindAt(PixelPoint point) {
    const std::vector<Hit>& hits = app.Renderer.HitTest(point);
    if (hits.empty()) return nullptr;
    // A touch on a picture without a Touchable goes to the nearest Touchable above it in the tree.
    return hits.front().At->GetInParents<Touchable>();
}

bool Pointers::WasMeant(const Touch& touch) const {
    const auto press = std::ranges::find(presses, touch.Id, &Press::Touch);
    // A touch without a record, such as one that has already ended, counts as meant.
    return press == presses.end() || press->IsIntended;
}

std::vector<Node*> Pointers::GetNodesUnder(PixelPoint point) {
    std::vector<Node*> nodes;
    for (const Hit& hit : app.Renderer.HitTest(point)) nodes.push_back(hit.At);
    return nodes;
}

bool Pointers::IsOverInterface(PixelPoint point) {
    const std::vector<Hit>& hits = app.Renderer.HitTest(point);
    return std::any_of(hits.begin(), hits.end(), [](const Hit& hit) { return hit.At->IsOnCanvas(); });
}

std::optional<PixelPoint> Pointers::FindVisibleCentre(const Node& node) const {
    const Graphic* graphic = node.Get<Graphic>();
    const Vec2 middle = node.GetTransform() * (graphic ? graphic->GetBounds() : node.GetRect()).Centre();
    // For a node in screen space the transform already yields pixels; any other position has to go
    // through the camera.
    if (node.GetSpace() == Space::Screen) return PixelPoint{middle.X, middle.Y};
    const Camera* camera = node.GetScene().GetMainCamera();
    return camera ? std::optional(camera->ToPixels(middle)) : std::nullopt;
}

bool Pointers::CanReach(const Node& node) {
    const std::optional<PixelPoint> point = FindVisibleCentre(node);
    if (!point || !node.IsActiveInScene()) return false;
    const std::vector<Hit>& hits = app.Renderer.HitTest(*point);
    // Climbing from the frontmost hit lets a child of the node, such as the label on a button,
    // count as the node itself.
    const Node* at = hits.empty() ? nullptr : hits.front().At;
    while (at && at != &node) at = at->GetParent();
    return at != nullptr;
}

void Pointers::Select(Touchable* next, const PointerEvent& event) {
    if (selected == next) return;
    Touchable* before = selected.Get();
    // Stored before the event is raised, so a handler that asks for the selection already sees the
    // new one.
    selected = next;
    Raise(before, &Touchable::Deselected, event);
}

void Pointers::Began(const Touch& touch, const PointerEvent& event) {
    ClickGuard& guard = ClickGuard::Of(app);
    Press press{touch.Id, touch.Position, {}, {}, {}};
    press.IsIntended = guard.AcceptPress(touch.Position);
    // A Touchable that the guard returns here takes precedence over what lies under the finger,
    // and is pressed even if the press wasn't accepted.
    Touchable* moved = guard.FindMoved(touch.Position);
    Touchable* under = moved ? moved : FindAt(touch.Position);
    if (under && under->IsInteractable()) {
        if (press.IsIntended || moved) {
            // The roles are looked up separately, so a button can take the press while a list
            // above it takes the drag.
            press.Pressed = Listener(under, {&Touchable::Pressed, &Touchable::Released, &Touchable::Clicked});
            press.Clickable = Listener(under, {&Touchable::Clicked});
            if (press.Clickable) press.Meaning = ClickGuard::GetMeaning(*press.Clickable);
        }
        // This lies outside the check for an intended press, so a press that may not click can
        // still start a drag.
        press.Dragged = Listener(under, {&Touchable::DragBegan, &Touchable::Dragged, &Touchable::DragEnded});
    }
    // Recorded before any handler runs, so that WasMeant already knows this touch when a handler
    // asks.
    presses.push_back(press);
    // Null if nobody listens for the press, which clears the selection.
    Select(press.Pressed.Get(), event);
    Raise(press.Pressed.Get(), &Touchable::Pressed, event);
}

bool Pointers::IsDrag(const PointerEvent& event) const {
    // Measured from where the press began, not from the last frame. At 192 dots per inch the
    // threshold is 10 * 192 / 96 = 20 pixels.
    return (event.Position - event.PressedAt).Length() >= DragThreshold * app.Screen.Dpi / 96;
}

void Pointers::Moved(Press& press, PointerEvent event) {
    if (!press.Dragging) {
        if (!press.Dragged || !IsDrag(event)) return;
        press.Dragging = true;
        // From here on the touch can't click, even if it returns to its start. A pressed widget
        // that isn't the dragged one gets its Released now, and clearing the handle keeps Ended
        // from raising it again.
        press.Clickable = nullptr;
        if (press.Pressed && !(press.Pressed == press.Dragged)) {
            Raise(press.Pressed.Get(), &Touchable::Released, event);
            press.Pressed = nullptr;
        }
        Raise(press.Dragged.Get(), &Touchable::DragBegan, event);
    }
    ClickGuard::Of(app).Moved();
    Raise(press.Dragged.Get(), &Touchable::Dragged, event);
}

// Returns whether a touch that ends now clicks the widget that it has pressed. If the finger hasn't moved, the click
// counts even if another widget of the same scene now covers the pressed one.
bool Pointers::IsClick(const Press& press, const PointerEvent& event) {
    if (!press.Clickable || !press.Clickable->IsActive() || !press.Clickable->IsInteractable()) return false;
    // A widget that has come to mean something else since the press must not take the click.
    if (ClickGuard::GetMeaning(*press.Clickable) != press.Meaning) return false;
    Touchable* under = FindAt(event.Position);
    return press.Clickable == Listener(under, {&Touchable::Clicked}) ||
           (!IsDrag(event) && (!under || &under->GetScene() == &press.Clickable->GetScene()));
}

void Pointers::Ended(Press& press, PointerEvent event, bool canceled) {
    // A canceled touch skips only the click: Released and DragEnded still follow, so what has
    // begun is also finished.
    if (!canceled && IsClick(press, event)) Raise(press.Clickable.Get(), &Touchable::Clicked, event);
    Raise(press.Pressed.Get(), &Touchable::Released, event);
    if (press.Dragging) Raise(press.Dragged.Get(), &Touchable::DragEnded, event);
}

void Pointers::PointAt(Touchable& target) {
    led = target;
    // Step compares this position with the current one to notice that the player has moved the
    // pointer.
    ledFrom = app.Input.GetPointer();
}

void Pointers::Hover(Touchable* over) {
    const PixelPoint point = app.Input.GetPointer();
    pointed = over;
    // The listener can lie above the pointed Touchable, so moving between two children of the same
    // listener raises nothing.
    Touchable* now = Listener(pointed.Get(), {&Touchable::Entered, &Touchable::Left});
    if (hovered == now) return;
    const PointerEvent event{.Position = point, .Change = {}, .PressedAt = point, .Wheel = {}};
    Touchable* before = hovered.Get();
    hovered = now;
    Raise(before, &Touchable::Left, event);
    Raise(now, &Touchable::Entered, event);
}

void Pointers::Pinch() {
    const Touch* fingers[2]{};
    size_t count = 0;
    for (const Touch& touch : app.Input.GetTouches()) {
        // Lifting one of two fingers ends the pinch in the same frame. Counting continues past
        // two, because three fingers aren't a pinch.
        if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled) continue;
        if (count < 2) fingers[count] = &touch;
        ++count;
    }
    isPinching = isPinching && count == 2;
    if (count != 2) return;
    const auto between = [](PixelPoint a, PixelPoint b) { return PixelPoint{(a.X + b.X) / 2, (a.Y + b.Y) / 2}; };
    const PixelPoint first = fingers[0]->Position, second = fingers[1]->Position;
    // Subtracting the movement gives the positions of the last frame, from which zoom and shift
    // are derived.
    const PixelPoint firstBefore = first - fingers[0]->Change, secondBefore = second - fingers[1]->Change;
    const PixelPoint middle = between(first, second);
    if (!isPinching) {
        isPinching = true;
        // Chosen once when the pinch begins, so the target stays the same while the fingers move.
        pinched = Listener(FindAt(middle), {&Touchable::Pinched});
    }
    ClickGuard::Of(app).Moved();
    // If nobody listens for the pinch, the touches can still click and drag.
    if (!pinched) return;
    // Touches that are part of a pinch no longer click or drag.
    for (Press& press : presses) {
        if (press.Dragging) Raise(press.Dragged.Get(), &Touchable::DragEnded, {.Touch = press.Touch});
        press.Dragging = false;
        press.Dragged = press.Clickable = nullptr;
    }
    const float before = (secondBefore - firstBefore).Length();
    PointerEvent event{.Position = middle, .Change = middle - between(firstBefore, secondBefore), .PressedAt = middle};
    // If the distance grows from 100 to 150 pixels, the zoom is 1.5. Fingers that were at the same
    // point would cause a division by zero, so they give 1.
    event.Zoom = before > 0 ? (second - first).Length() / before : 1;
    if (event.Zoom != 1 || event.Change != PixelPoint{}) Raise(pinched.Get(), &Touchable::Pinched, event);
}

void Pointers::Step() {
    ClickGuard::Of(app).Watch();
    if (led && (app.Input.GetPointer() != ledFrom || !CanReach(led->GetNode()))) led = nullptr;
    // Without a pointer, as after a finger has lifted, this passes null, and the hovered Touchable
    // gets its Left.
    Hover(led ? led.Get() : app.Input.HasPointer() ? FindAt(app.Input.GetPointer()) : nullptr);
    // Comes before the touches, so a press whose targets the pinch has cleared can't start a drag
    // or click in the same frame.
    Pinch();
    const std::vector<Touch>& touches = app.Input.GetTouches();
    for (const Touch& touch : touches) {
        if (touch.Id < 0) continue;
        PointerEvent event{touch.Id, touch.Position, touch.Change, touch.Position, touch.TapCount, {}};
        if (touch.Phase == TouchPhase::Began) {
            Began(touch, event);
            continue;
        }
        const auto press =
            std::find_if(presses.begin(), presses.end(), [&](const Press& one) { return one.Touch == touch.Id; });
        if (press == presses.end()) continue;
        event.PressedAt = press->At;
        // Movement is handled before the release, so a touch that crosses the threshold and lifts
        // in one frame is a drag, not a click.
        if (touch.Change != PixelPoint{}) Moved(*press, event);
        if (touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Canceled) continue;
        // The record is copied and erased before the handlers run, so they don't depend on an
        // element of the list.
        Press ended = *press;
        presses.erase(press);
        Ended(ended, event, touch.Phase == TouchPhase::Canceled);
    }
    if (app.Input.GetWheel() != Vec2{}) {
        const PixelPoint at = app.Input.GetPointer();
        Touchable* target = Listener(FindAt(at), {&Touchable::Wheeled});
        ClickGuard::Of(app).Moved();
        Raise(target, &Touchable::Wheeled, {MouseTouch, at, {}, at, 1, app.Input.GetWheel()});
    }
}

}  // namespace Engine
