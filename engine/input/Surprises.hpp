#pragma once
#include <array>
#include <string>

#include "engine/input/Input.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Handle.hpp"

namespace Engine {

class App;
class Button;

// On a button's label that changes by itself and says nothing about the button, such as today's date.
class RunningText : public Component {};

// A finger that rests where a button appears, or gets other words, was meant for what was there before: that button
// doesn't hear it for a moment. Numbers don't count as words, so a price may run. All buttons behave so by themselves.
class Surprises {
public:
    static constexpr double Moment = 0.5;  // seconds

    explicit Surprises(App& app) : app(app) {}
    static Surprises& Of(App& app);

    void Watch();  // in each frame, before buttons hear of touches
    bool IsAt(PixelPoint point);
    bool MayPress(int touch, PixelPoint point);
    bool MayClick(int touch, PixelPoint point);  // not if the button changed while it was held
    // For who changes what a button means but not its words, such as the question that an OK belongs to.
    void Expect() { watched = nullptr; }

private:
    Button* FindButton(PixelPoint point) const;
    double GetTime() const;

    App& app;
    PixelPoint place;         // of the pointer when last looked
    Handle<Button> watched;   // what lay there
    std::string words;        // on it
    Handle<Button> changed;   // the last to come or to change under the pointer
    double changedAt = -Moment;
    std::array<double, 16> pressedAt{};  // by touch
};

}  // namespace Engine
