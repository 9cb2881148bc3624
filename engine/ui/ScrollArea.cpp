#include "engine/ui/ScrollArea.hpp"

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(ScrollArea);

namespace {

constexpr float Friction = 0.135f;  // fraction of the speed that is lost in each 1/60 s after a swipe
constexpr float SlowestFling = 30;  // in units per second; slower movement stops
constexpr float Sharpness = 0.35f;  // weight of the latest frame when the measured speed is smoothed
constexpr float ShortestThumb = 40;
constexpr float WheelSeconds = 0.12f;

}  // namespace

void ScrollArea::Created() {
    if (content) {
        content->SetAnchors(Sideways ? Vec2{0, 0} : Vec2{0, 1}, Sideways ? Vec2{0, 1} : Vec2{1, 1});
        content->SetPivot(Sideways ? Vec2{0, 0.5f} : Vec2{0.5f, 1});
        const Vec2 size = content->GetSize();
        content->SetSize(Sideways ? Vec2{size.X, 0} : Vec2{0, size.Y});
        content->SetPosition({});
    }
    Listen(DragBegan, [this] { BeginDrag(); });
    Listen(Dragged, [this](Touchable&, const PointerEvent& event) { Drag(event); });
    Listen(DragEnded, [this] { EndDrag(); });
    Listen(Wheeled, [this](Touchable&, const PointerEvent& event) {
        const float turn = Sideways && event.Wheel.X != 0 ? event.Wheel.X : event.Wheel.Y;
        ScrollTo((goal ? goal->To : offset) - turn * WheelStep, WheelSeconds);
    });
    if (!Thumb) return;
    Touchable* grip = Thumb->Get<Touchable>();
    if (!grip) grip = &Thumb->Add<Touchable>();
    Listen(grip->DragBegan, [this] { StopMoving(); });
    Listen(grip->Dragged, [this](Touchable&, const PointerEvent& event) { DragThumb(event); });
}

float ScrollArea::GetLength() const { return content ? Along(content->GetRect().Size()) : 0; }

float ScrollArea::GetRange() const { return std::max(0.f, GetLength() - Along(GetNode().GetRect().Size())); }

void ScrollArea::MoveTo(float next) {
    next = std::clamp(next, 0.f, GetRange());
    if (content) content->SetPosition(Sideways ? Vec2{-next, 0} : Vec2{0, next});
    offset = next;
}

void ScrollArea::StopMoving() {
    velocity = recent = moved = 0;
    goal.reset();
}

void ScrollArea::ScrollTo(float target, float seconds) {
    StopMoving();
    target = std::clamp(target, 0.f, GetRange());
    if (seconds <= 0) return MoveTo(target);
    goal = {offset, target, seconds, 0};
}

float ScrollArea::ToUnits(const PointerEvent& event) const {
    const Vec2 change = GetNode().FromPixels(event.Position) - GetNode().FromPixels(event.Position - event.Change);
    return Sideways ? -change.X : change.Y;
}

void ScrollArea::BeginDrag() {
    StopMoving();
    isDragged = true;
}

void ScrollArea::Drag(const PointerEvent& event) {
    const float change = ToUnits(event);
    moved += change;
    MoveTo(offset + change);
}

void ScrollArea::EndDrag() {
    isDragged = false;
    velocity = std::abs(recent) > SlowestFling ? recent : 0;
    FinishDrag(velocity);
}

void ScrollArea::LateUpdate() {
    const float seconds = GetClock().RealDelta;
    if (seconds > 0 && isDragged) {
        recent = Lerp(recent, moved / seconds, Sharpness);
        moved = 0;
    }
    // Any touch stops the movement, even if a button inside the content receives the touch.
    if (velocity != 0 || goal) {
        for (const Touch& touch : GetApp().Input.GetTouches()) {
            const bool isHere = GetNode().GetRect().Contains(GetNode().FromPixels(touch.Position));
            if (touch.Phase == TouchPhase::Began && isHere) StopMoving();
        }
    }
    if (goal) {
        goal->Passed = std::min(goal->Passed + seconds, goal->Seconds);
        const float left = 1 - goal->Passed / goal->Seconds;
        const Goal now = *goal;
        if (left <= 0) goal.reset();
        MoveTo(Lerp(now.To, now.From, left * left * left));
    } else if (velocity != 0) {
        const float before = offset;
        MoveTo(offset + velocity * seconds);
        velocity *= std::pow(1 - Friction, seconds * 60);
        if (std::abs(velocity) < SlowestFling || (offset == before && seconds > 0)) velocity = 0;
    } else {
        MoveTo(offset);  // the content may have shrunk, so the offset must be limited again
    }
    PlaceThumb();
}

void ScrollArea::PlaceThumb() {
    if (!Thumb) return;
    const float range = GetRange();
    Node* track = Thumb->GetParent();
    if (track != &GetNode()) track->SetActive(range > 0);
    const float whole = Along(track->GetRect().Size());
    const float length = std::min(whole, std::max(ShortestThumb, whole * (1 - range / std::max(GetLength(), 1.f))));
    const float from = range > 0 ? (whole - length) * offset / range : 0;
    Thumb->SetAnchors(Sideways ? Vec2{0, 0} : Vec2{0, 1}, Sideways ? Vec2{0, 1} : Vec2{1, 1});
    Thumb->SetPivot(Sideways ? Vec2{0, 0.5f} : Vec2{0.5f, 1});
    const Vec2 size = Thumb->GetSize();
    Thumb->SetSize(Sideways ? Vec2{length, size.Y} : Vec2{size.X, length});
    Thumb->SetPosition(Sideways ? Vec2{from, 0} : Vec2{0, -from});
}

void ScrollArea::DragThumb(const PointerEvent& event) {
    const float room = Along(Thumb->GetParent()->GetRect().Size()) - Along(Thumb->GetRect().Size());
    if (room > 0) MoveTo(offset - ToUnits(event) * GetRange() / room);
}

}  // namespace Engine
