#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

class App;
class Touchable;

// Marks a label inside a button whose text may change without changing what the button does, such as today's date.
class RunningText : public Component {};

// Ignores presses that the player can't have meant, because the screen changed shortly before. Presses are ignored if
// the widget has just appeared, jumped to this place, changed its meaning, or was covered until just now. They count if
// the widget stands still, moves smoothly, or was moved by the player.
//
// The meaning of a button is its text without numbers, since prices may change. If a button does something else while
// its text stays the same, it must set Button::Question or Button::Turn.
class ClickGuard {
public:
    static constexpr double Glance = 0.3;  // seconds that a player needs at least to see something and press it
    static constexpr double Habit = 0.5;   // seconds within which a second press at the same place needs no aiming

    explicit ClickGuard(App& app) : app(app) { looks.reserve(20); }
    static ClickGuard& Of(App& app);

    void Watch();                      // called in each frame before touches are handled
    void Moved() { isMoving = true; }  // must be called while the player scrolls, drags or zooms
    bool IsMeant(PixelPoint point);    // true if the player could see the widget here before pressing it
    bool MayPress(PixelPoint point);   // like IsMeant, but also remembers the press if it must be ignored
    void Forget() { looks.clear(); }   // forgets recent changes of the screen, so that the next press counts
    // Returns when the player began to see the picture that they are reacting to, in the time of
    // App::GetVisibleSeconds. It is an earlier frame's picture, because a frame's own picture only appears at its end.
    double GetSeenSeconds() const { return seenSeconds; }
    static uint64_t GetMeaning(const Touchable& one);
    using Life = std::shared_ptr<const bool>;  // identifies an object; later objects never get the same value
    // Returns the widgets that have been visible long enough for the player to see and press them.
    std::vector<Life> ListKnown() const;

private:
    struct Area {
        Life Thing, Taker;  // Taker: the Touchable that receives a press on the node, if any
        uint64_t Meaning = 0;
        Rect Pixels, Hole;
    };
    struct Look {
        double Time = 0;
        Vec2 Pointer;
        bool IsMoving = false;
        std::vector<Area> Areas;  // the areas of all visible nodes, topmost first

        const Area* FindAt(Vec2 pixel) const;
        const Area* Find(const Area& one) const;  // finds the node in this state, even if it has moved; may return null
        bool Has(const Area& one) const;  // true if the node was visible in this state and a click meant the same
        bool Covers(const Area& one, Vec2 pixel) const;  // true if the node was at this pixel, even if covered
    };
    void Take();
    bool IsSame(size_t before, Vec2 pixel, bool isByPlayer) const;
    bool HasFloated(const Area& one, size_t since) const;

    App& app;
    double seenSeconds = 0, shownSeconds = 0, frameSeconds = 0;  // the times of the last three frames, the oldest first
    std::vector<Look> looks;  // states of the screen in the last half second, the latest at the end
    bool isMoving = false;
    Vec2 refused;  // position of the last press that was ignored
    double refusedAt = -Habit;
};

}  // namespace Engine
