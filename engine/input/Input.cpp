#include "engine/input/Input.hpp"

#include <algorithm>

namespace Engine {
namespace {

constexpr double DoubleTapSeconds = 0.2;

}  // namespace

void Input::BeginFrame(double realTime) {
    wheel = {};
    text.clear();
    wentDown.reset();
    wentUp.reset();
    typed.reset();
    std::erase_if(touches, [](const Touch& touch) {
        return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled;
    });
    for (Touch& touch : touches) {
        touch.Phase = TouchPhase::Stationary;
        touch.Change = {};
    }
    size_t taken = 0;
    while (taken < queue.size() && Take(queue[taken], realTime)) ++taken;
    queue.erase(queue.begin(), queue.begin() + static_cast<std::ptrdiff_t>(taken));
}

bool Input::Take(const InputEvent& event, double realTime) {
    using Kind = InputEvent::Kind;
    const auto touch =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.Id == event.Touch; });
    const bool touched = touch != touches.end();
    const size_t key = Index(event.Pressed);
    switch (event.What) {
        case Kind::Press:
            if (touched) return touch->Phase != TouchPhase::Ended && touch->Phase != TouchPhase::Canceled;
            touches.push_back({event.Touch,
                               TouchPhase::Began,
                               event.Position,
                               {},
                               lastPress >= 0 && realTime - lastPress <= DoubleTapSeconds ? 2 : 1});
            lastPress = realTime;
            pointer = event.Position;
            return true;
        case Kind::Move:
            pointer = event.Position;
            if (!touched) return true;
            if (touch->Phase == TouchPhase::Began) return touch->Position == event.Position;
            if (touch->Phase == TouchPhase::Ended || touch->Phase == TouchPhase::Canceled) return true;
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
            return true;
        case Kind::Wheel:
            wheel += event.Wheel;
            return true;
        case Kind::KeyDown:
            if (wentUp[key]) return false;
            if (!down[key]) wentDown.set(key);
            down.set(key);
            typed.set(key);
            return true;
        case Kind::KeyRepeat:
            typed.set(key);
            return true;
        case Kind::KeyUp:
            if (wentDown[key]) return false;
            if (down[key]) wentUp.set(key);
            down.reset(key);
            return true;
        case Kind::Text:
            text += event.Typed;
            return true;
        case Kind::Composing:
            composing = event.Typed;
            return true;
    }
    return true;
}

}  // namespace Engine
