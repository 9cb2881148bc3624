#pragma once

namespace Engine {

class App;

// Something that is shut to touches now and then. Who presses there a moment later has decided before he saw it: he is
// let through, and may finish what he has begun.
//
//   closing.Step(isShut, GetApp());  // in each frame
//   if (closing.Stops()) return;     // not the late ones
class Closing {
public:
    static constexpr double Late = 0.8;  // seconds from what he saw to his press, at most

    void Step(bool isShut, const App& app);
    bool Stops() const { return stops; }

private:
    bool stops = false;
    double openAt = -1000;
};

}  // namespace Engine
