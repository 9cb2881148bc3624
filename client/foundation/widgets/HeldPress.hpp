#pragma once
#include <cmath>

#include "engine/scene/Clock.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Counts how often the action of a held button is executed. A click executes it once, even if it is slow. While the
// button is held, the number grows faster and faster. Call TakeStep in each frame until it returns false.
class HeldPress {
public:
    void Begin(const Engine::SceneClock& clock) {
        beganAt = clock.RealTime;
        steps = 1;
    }
    bool TakeStep(const Engine::Button& button, const Engine::SceneClock& clock) {
        constexpr double LongestPress = 0.3;
        const double held = clock.RealTime - beganAt;
        if (button.GetState() != Engine::Control::State::Pressed || held < LongestPress) return false;
        if (steps >= CountSteps(static_cast<float>(held))) return false;
        ++steps;
        return true;
    }
    // Returns how often a button that is held for this time has performed its action in total.
    static int CountSteps(float seconds) { return static_cast<int>(std::floor(std::pow(seconds + 1, 4))); }

private:
    double beganAt = 0;
    int steps = 0;
};

}  // namespace Gushmere::Client
