#pragma once
#include <cmath>

#include "engine/scene/Clock.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Determines how often a held button repeats its action. A click executes the action once, even if the click is slow.
// While the button is held, the repetitions become faster and faster. Call TakeStep in each frame until it returns
// false.
class HeldPress {
public:
    // With a higher power, the repetitions become faster sooner.
    explicit HeldPress(int power = 4) : power(power) {}
    void Begin(const Engine::SceneClock& clock) {
        beganAt = clock.RealTime;
        steps = 1;
    }
    bool TakeStep(const Engine::Button& button, const Engine::SceneClock& clock) {
        constexpr double LongestPress = 0.3;
        const double held = clock.RealTime - beganAt;
        if (button.GetState() != Engine::Control::State::Pressed || held < LongestPress) return false;
        if (steps >= CountSteps(static_cast<float>(held), power)) return false;
        ++steps;
        return true;
    }
    // Returns how many steps a held button makes within the given number of seconds.
    static int CountSteps(float seconds, int power = 4) {
        return static_cast<int>(std::floor(std::pow(seconds + 1, power)));
    }

private:
    int power;
    double beganAt = 0;
    int steps = 0;
};

}  // namespace Gushmere::Client
