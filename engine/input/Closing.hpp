#pragma once

namespace Engine {

class App;

// Blocks touches, but only after a short delay: a player who presses just after the block began hasn't seen it yet.
// Such a press still counts, even if it continues as a drag.
//
//   closing.Step(isShut, GetApp());  // in each frame
//   if (closing.Stops()) return;     // false for presses that still count
class Closing {
public:
    // Presses still count for this many seconds after a block began, because the player hasn't noticed it yet.
    static constexpr double Late = 0.8;

    void Step(bool isShut, const App& app);
    bool Stops() const { return stops; }

private:
    bool stops = false;
    double openAt = -1000;
};

}  // namespace Engine
