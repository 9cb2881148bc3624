#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

class App;
class Touchable;

// On a button's label that changes by itself and says nothing about the button, such as today's date.
class RunningText : public Component {};

// A press counts for what the player saw. He needs a moment to see, and to take back a press that is on its way: what
// has just appeared, was put there or means something else now doesn't hear it, nor does what lay behind something that
// has just closed or shrunk. What stands still, moves by itself or was brought there by him hears him at once.
//
// A button means what its words say, without their numbers: a price may run. Where the words stay and it does something
// else, Button::Question or Turn says so.
class Surprises {
public:
    static constexpr double Glance = 0.3;  // seconds in which nobody sees something and presses it
    static constexpr double Habit = 0.5;   // the same where his finger was already, as in two quick presses

    explicit Surprises(App& app) : app(app) { looks.reserve(16); }
    static Surprises& Of(App& app);

    void Watch();                      // in each frame, before anybody hears of touches
    void Moved() { isMoving = true; }  // the player scrolls, drags or zooms
    bool IsMeant(PixelPoint point);    // whether a press there is for what lies there now
    bool MayPress(PixelPoint point);   // the same for who presses it: what turned him away may do so once more
    void Forget() { looks.clear(); }   // he has looked long enough
    static uint64_t GetMeaning(const Touchable& one);

private:
    using Life = std::shared_ptr<const bool>;  // no later thing has the same
    struct Area {
        Life Thing, Taker;  // who hears a press here, if anybody
        uint64_t Meaning = 0;
        Rect Pixels, Hole;
    };
    struct Look {
        double Time = 0;
        Vec2 Pointer;
        bool IsMoving = false;
        std::vector<Area> Areas;  // topmost first

        const Area* FindAt(Vec2 pixel) const;
        const Area* Find(const Area& one) const;         // the same thing, wherever it lies
        bool Has(const Area& one) const;                 // whose presses were the same
        bool Covers(const Area& one, Vec2 pixel) const;  // with it, be it under others
    };
    void Take();
    bool IsSame(size_t before, Vec2 pixel, bool isByPlayer) const;
    bool HasFloated(const Area& one, size_t since) const;

    App& app;
    std::vector<Look> looks;  // the latest is the last
    bool isMoving = false;
    Vec2 refused;  // the last press that wasn't meant
    double refusedAt = -Habit;
};

}  // namespace Engine
