#pragma once
#include <map>
#include <string>

#include "engine/app/App.hpp"
#include "tests/client/journeys/Life.hpp"
#include "tools/gallery/game/Inspector.hpp"

// Looks at the screen now and then, as eyes do: whatever is open, and however large the window, each text can be read.
// They only believe what they see twice, since what moves or fades is soon gone.
class Eyes {
public:
    Eyes(Life& life, Engine::App& app)
        : life(life), inspector(app, true), frames(app.FrameBegan.Subscribe([this](auto&, float) { Step(); })) {}

private:
    static constexpr int Pause = 40, Blink = 4;  // frames

    void Step() {
        const int frame = ++count % Pause;
        if (frame == 0) before = inspector.Look();
        if (frame != Blink || before.empty()) return;
        for (const auto& [what, more] : inspector.Look()) {
            const auto found = before.find(what);
            // A row's number doesn't make another fault of it.
            if (found != before.end() && found->second == more) life.Fault(Life::WithoutNumbers(what), more);
        }
    }

    Life& life;
    int count = 0;
    std::map<std::string, std::string> before;
    Gallery::Inspector inspector;
    Base::Subscription frames;
};
