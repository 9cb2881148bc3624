/*
 * Turns queued input events into the state that one frame sees: touches with their phases, keys,
 * typed text and wheel turns. BeginFrame clears what lasts for a single frame, then passes the
 * events to Take in order until one is refused. Take refuses an event that would hide an earlier
 * one in the same frame, such as a release right after its press. Pinch and EndPinch imitate two
 * fingers while the wheel is turned with Ctrl held.
 */
#include "engine/input/Input.hpp"

#include <algorithm>

namespace Engine {
namespace {

constexpr double DoubleTapSeconds = 0.35;  // two taps within this time count as a double tap
constexpr double PinchSeconds = 0.3;       // seconds from the last wheel turn to the end of the simulated pinch
// Pixels between the simulated touches: at first, at least and at most.
constexpr float PinchSpread = 200, LeastSpread = 40, MostSpread = 1000;
constexpr float PinchStep = 1.15f;  // zoom factor for each notch of the wheel

}  // namespace

void Input::BeginFrame(double realTime) {
    wheel = {};
    text.clear();
    wentDown.reset();
    wentUp.reset();
    typed.reset();
    // Finished touches stay in the list for one frame so that their last phase can be seen. This
    // must come before EndPinch, or the touches it cancels would vanish at once.
    std::erase_if(touches, [](const Touch& touch) {
        return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled;
    });
    for (Touch& touch : touches) {
        touch.Phase = TouchPhase::Stationary;
        touch.Change = {};
    }
    EndPinch(realTime);
    // Stops at the first refused event, and all later ones wait behind it, so the order is kept.
    // If a press and its release arrive together, the release is taken in the next frame.
    size_t taken = 0;
    while (taken < queue.size() && Take(queue[taken], realTime)) ++taken;
    queue.erase(queue.begin(), queue.begin() + static_cast<std::ptrdiff_t>(taken));
    // The other events wait for the next frame, and then occurred before this one.
    for (InputEvent& waiting : queue) waiting.HasWaited = true;
}

bool Input::Take(const InputEvent& event, double realTime) {
    using Kind = InputEvent::Kind;
    const auto touch =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.Id == event.Touch; });
    const bool touched = touch != touches.end();
    const size_t key = Index(event.Pressed == Key::Back ? Key::Escape : event.Pressed);
    switch (event.What) {
        case Kind::Press: {
            // A second press of a finger that is still down is dropped. If the finger was lifted
            // in this frame, the press waits until the old touch has been removed.
            if (touched) return touch->Phase != TouchPhase::Ended && touch->Phase != TouchPhase::Canceled;
            // Double taps are recognised by the time of the presses, not of the frames, since events can wait for
            // several slow frames.
            const double time = event.Time >= 0 ? event.Time : realTime;
            // The count never exceeds 2: presses at 1.0, 1.3 and 1.6 seconds give 1, 2 and 2.
            touches.push_back({event.Touch,
                               TouchPhase::Began,
                               event.Position,
                               {},
                               lastPress >= 0 && time - lastPress <= DoubleTapSeconds ? 2 : 1,
                               event.HasWaited});
            lastPress = time;
            pointer = event.Position;
            isMouse = event.Touch == MouseTouch;
            wentDown.set(Index(Key::MouseLeft));
            down.set(Index(Key::MouseLeft));
            return true;
        }
        case Kind::Move:
            pointer = event.Position;
            isMouse = event.Touch == MouseTouch;
            if (!touched) return true;
            // A touch keeps the position of its press for its whole first frame, so a real move
            // waits, while one to the same place is simply used up.
            if (touch->Phase == TouchPhase::Began) return touch->Position == event.Position;
            if (touch->Phase == TouchPhase::Ended || touch->Phase == TouchPhase::Canceled) return true;
            // Several moves in one frame add up: from 10 to 14 and then to 20 gives a change of
            // 10.
            touch->Change = touch->Change + (event.Position - touch->Position);
            touch->Position = event.Position;
            touch->Phase = TouchPhase::Moved;
            return true;
        case Kind::Release:
        case Kind::Cancel:
            if (!touched) return true;
            if (touch->Phase == TouchPhase::Began) return false;
            touch->Change = touch->Change + (event.Position - touch->Position);
            touch->Position = event.Position;
            touch->Phase = event.What == Kind::Release ? TouchPhase::Ended : TouchPhase::Canceled;
            pointer = event.Position;
            if (event.What == Kind::Release) wentUp.set(Index(Key::MouseLeft));
            // Counts the remaining touches after this one's phase has changed, so the button stays
            // down while another finger is. Simulated touches have negative ids and don't count.
            down[Index(Key::MouseLeft)] = std::any_of(touches.begin(), touches.end(), [](const Touch& one) {
                return one.Id >= 0 && one.Phase != TouchPhase::Ended && one.Phase != TouchPhase::Canceled;
            });
            return true;
        case Kind::Wheel:
            if (down[Index(Key::LeftCtrl)] || down[Index(Key::RightCtrl)]) return Pinch(event.Wheel.Y, realTime);
            wheel += event.Wheel;
            return true;
        case Kind::KeyDown:
            if (wentUp[key]) return false;
            // A key that is already down doesn't go down again, but still counts as typed.
            if (!down[key]) wentDown.set(key);
            down.set(key);
            typed.set(key);
            return true;
        case Kind::KeyRepeat:
            typed.set(key);
            return true;
        case Kind::KeyUp:
            // Waits so that the key is seen as down for at least one frame, however short the tap.
            if (wentDown[key]) return false;
            if (down[key]) wentUp.set(key);
            down.reset(key);
            return true;
        case Kind::Text:
            text += event.Typed;
            composing.clear();
            return true;
        case Kind::Composing:
            composing = event.Typed;
            return true;
    }
    return true;
}

bool Input::Pinch(float wheel, double realTime) {
    // Also set when the event has to wait, so the pinch doesn't run out before the notch is
    // applied.
    lastPinch = realTime;
    const auto finger = [&](int id) {
        return std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.Id == id; });
    };
    const auto first = finger(PinchTouches[0]), second = finger(PinchTouches[1]);
    if (first == touches.end()) {
        pinchSpread = PinchSpread;
        for (const int id : PinchTouches) {
            const float side = id == PinchTouches[0] ? -pinchSpread / 2 : pinchSpread / 2;
            touches.push_back({id, TouchPhase::Began, pointer + PixelPoint{side, 0}, {}, 1});
        }
        return false;  // in this frame the touches only begin; they move in the next one
    }
    if (first->Phase == TouchPhase::Began || first->Phase == TouchPhase::Canceled) return false;
    const float next = pinchSpread * std::pow(PinchStep, wheel);
    // Returning false keeps the notch in the queue. From 200 pixels, 11 single notches reach about
    // 930; the twelfth would reach 1070, so it is applied to a new pair that begins at 200 again.
    if (next < LeastSpread ||
        next > MostSpread) {  // the touches would be too close or too far apart: begin a new pinch
        first->Phase = second->Phase = TouchPhase::Canceled;
        return false;
    }
    // Each touch takes half of the change, so the centre stays put. One notch from 200 gives 230,
    // and each touch moves 15 pixels outwards.
    const PixelPoint change{(next - pinchSpread) / 2, 0};
    pinchSpread = next;
    first->Change = first->Change - change;
    first->Position = first->Position - change;
    second->Change = second->Change + change;
    second->Position = second->Position + change;
    first->Phase = second->Phase = TouchPhase::Moved;
    return true;
}

void Input::EndPinch(double realTime) {
    if (realTime - lastPinch <= PinchSeconds) return;
    for (Touch& touch : touches) {
        if (touch.Id < 0) touch.Phase = TouchPhase::Canceled;
    }
}

}  // namespace Engine
