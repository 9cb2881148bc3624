#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

class App;
class Touchable;

// Marks a label inside a button whose changes don't change the button's meaning, such as today's date.
class RunningText : public Component {};

// Ignores presses that the player can't have meant, because the screen changed shortly before. A press doesn't reach a
// widget that has just appeared, jumped there or changed its meaning, nor one that was covered until just now. It does
// reach widgets that stand still, move smoothly, or were brought there by the player.
//
// The meaning of a button is its text without numbers, since prices may change. If a button does something else while
// its text stays the same, it sets Button::Question or Button::Turn.
class ClickGuard {
public:
    static constexpr double Glance = 0.3;  // seconds that a player needs at least to see something and press it
    static constexpr double Habit = 0.5;   // the same for another press at the same place, which needs no aiming

    explicit ClickGuard(App& app) : app(app) { looks.reserve(20); }
    static ClickGuard& Of(App& app);

    void Watch();                      // called in each frame before touches are handled
    void Moved() { isMoving = true; }  // called while the player scrolls, drags or zooms
    bool IsMeant(PixelPoint point);    // true if a press there is meant for the widget that is there now
    bool MayPress(PixelPoint point);   // the same for an actual press; a refusal also affects a quick second press
    void Forget() { looks.clear(); }   // lets the next press count in any case
    // The time, by App::GetVisibleSeconds, of the picture that was on the screen when the touches of this frame were
    // made. A slow frame is seen only at its end, and a touch waits for the next one.
    double GetSeenSeconds() const { return seenSeconds; }
    static uint64_t GetMeaning(const Touchable& one);
    using Life = std::shared_ptr<const bool>;  // no later thing has the same
    // The widgets that have been there for as long as it takes to see and to press.
    std::vector<Life> ListKnown() const;

private:
    struct Area {
        Life Thing, Taker;  // the node, and the Touchable that receives a press there, if any
        uint64_t Meaning = 0;
        Rect Pixels, Hole;
    };
    struct Look {
        double Time = 0;
        Vec2 Pointer;
        bool IsMoving = false;
        std::vector<Area> Areas;  // topmost first

        const Area* FindAt(Vec2 pixel) const;
        const Area* Find(const Area& one) const;         // the same node, wherever it was
        bool Has(const Area& one) const;                 // true if it was there with the same meaning
        bool Covers(const Area& one, Vec2 pixel) const;  // true if it was at this pixel, even if covered
    };
    void Take();
    bool IsSame(size_t before, Vec2 pixel, bool isByPlayer) const;
    bool HasFloated(const Area& one, size_t since) const;

    App& app;
    double seenSeconds = 0, shownSeconds = 0, frameSeconds = 0;  // of the last three frames
    std::vector<Look> looks;                                     // the last half second, the latest at the end
    bool isMoving = false;
    Vec2 refused;  // position of the last press that was ignored
    double refusedAt = -Habit;
};

}  // namespace Engine
