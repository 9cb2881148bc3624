#pragma once
#include <map>
#include <string>

#include "engine/app/App.hpp"
#include "tests/client/journeys/Life.hpp"
#include "tools/gallery/game/Inspector.hpp"

// Checks regularly whether all texts on the screen are readable. A problem only counts if it is found twice, since
// moving and fading objects soon disappear.
class Eyes {
public:
    Eyes(Life& life, Engine::App& app)
        : life(life), inspector(app, true), frames(app.FrameBegan.Subscribe([this](auto&, float) { Step(); })) {}

private:
    // In frames. Pause: the time between two checks. Blink: how long a problem must last before it is reported.
    static constexpr int Pause = 40, Blink = 4;

    void Step() {
        const int frame = ++count % Pause;
        if (frame == 0) before = inspector.Look();
        if (frame != Blink || before.empty()) return;
        for (const auto& [what, more] : inspector.Look()) {
            const auto found = before.find(what);
            // Row numbers are removed, so that the same problem in another row isn't reported again.
            if (found != before.end() && found->second == more) life.Fault(Life::WithoutNumbers(what), more);
        }
    }

    Life& life;
    int count = 0;
    std::map<std::string, std::string> before;
    Gallery::Inspector inspector;
    Base::Subscription frames;
};
