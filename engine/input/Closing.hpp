#pragma once

namespace Engine {

class App;

// Blocks touches at times, but not at once: a player who presses shortly after the block began hasn't seen it yet. Such
// a press is let through, also if it continues as a drag.
//
//   closing.Step(isShut, GetApp());  // in each frame
//   if (closing.Stops()) return;     // false for presses that are let through
class Closing {
public:
    static constexpr double Late = 0.8;  // seconds in which a press may be too late to have seen the block

    void Step(bool isShut, const App& app);
    bool Stops() const { return stops; }

private:
    bool stops = false;
    double openAt = -1000;
};

}  // namespace Engine
