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

// Marks a widget that opens without the player's doing, such as a speech. Touches that begin just afterwards reach what
// is behind the widget until they end, because the player hasn't seen it yet. Only buttons on the widget receive
// touches at once.
class Interruption : public Component {
public:
    void Enabled() override { Begin(); }
    void Begin();  // called by Enabled; call it yourself if the widget opens in another way
    bool IsNoticed() const;

private:
    double since = 0;
};

// Ignores presses that the player can't have meant, because the screen changed shortly before. Presses are ignored if
// the widget has just appeared, jumped to this place, changed its meaning, or was covered until just now. They count if
// the widget stands still, moves smoothly, or was moved by the player. All times are counted from the picture that the
// player saw while pressing. On a slow machine, this is the picture of an earlier frame.
//
// The meaning of a button is its text without numbers, since prices may change. If a button does something else while
// its text stays the same, it must set Button::Question or Button::Turn.
class ClickGuard {
public:
    static constexpr double ReactionSeconds = 0.25;  // a player needs at least this long to see something and press it
    static constexpr double RepeatSeconds = 0.45;    // a second press within this time is meant for the same target
    static constexpr double GraceSeconds = 0.8;      // after this time, a player has noticed an interruption

    explicit ClickGuard(App& app) : app(app) { looks.reserve(20); }
    static ClickGuard& Of(App& app);

    void Watch();                        // called in each frame before touches are handled
    void Moved() { isMoving = true; }    // must be called while the player scrolls, drags or zooms
    bool IsIntended(PixelPoint point);   // true if the player could see the widget here before pressing it
    bool AcceptPress(PixelPoint point);  // like IsIntended, but also remembers the press if it must be ignored
    // Returns the widget that was at this point when the player pressed, if it has moved away since. Must be called
    // after IsIntended or AcceptPress.
    Touchable* FindMoved(PixelPoint point) const;
    // Makes an interruption transparent for touches until the next call, because it covers the place where the player
    // is working. Its buttons can still be clicked, but drags end behind them. Null: all interruptions are opaque.
    void SeeThrough(const Interruption* next) { transparent = next; }
    void Forget() { looks.clear(); }  // makes the next press count, even if the screen has just changed
    // Returns whether touches pass through this node, because it belongs to an interruption that the player may not
    // have noticed yet.
    bool IsPassable(const Node& node) const;
    static uint64_t GetMeaning(const Touchable& one);
    // Returns whether there is a widget under the point that was already there GraceSeconds before the last touch
    // began. Newer widgets are ignored, because the player is aiming at what is behind them.
    bool IsOverKnown(PixelPoint point) const;

private:
    friend class Interruption;
    using Life = std::shared_ptr<const bool>;  // identifies an object; unlike an address, it is never reused
    struct Area {
        Life Thing, Taker;  // Taker: the Touchable that receives a press on the node, if any
        uint64_t Meaning = 0;
        Rect Pixels, Hole;
    };
    struct Look {
        double Time = 0;
        Vec2 Pointer;
        bool IsMoving = false;
        std::vector<Area> Areas;      // the areas of all visible nodes, topmost first
        std::vector<Life> Unnoticed;  // the Touchables of interruptions that were visible but still let touches through

        const Area* FindAt(Vec2 pixel) const;
        const Area* Find(const Area& one) const;  // finds the node in this state, even if it has moved; may return null
        bool Has(const Area& one) const;          // true if the node was visible and a click on it did the same as now
        // True if the node was at this pixel, even if it was behind others.
        bool Covers(const Area& one, Vec2 pixel) const;
    };
    void Record();
    bool IsIntended(PixelPoint point, size_t state) const;
    bool IsSame(size_t before, size_t after, Vec2 pixel, bool isByPlayer) const;
    bool HasMovedSmoothly(const Area& one, size_t since, size_t until) const;

    App& app;
    // Times as returned by App::GetVisibleSeconds. `seenSeconds` belongs to the picture that the player saw when the
    // current touches began, `shownSeconds` to the previous frame, and `frameSeconds` to the current one.
    double seenSeconds = 0, shownSeconds = 0, frameSeconds = 0;
    double interruptedAt = -GraceSeconds;  // when the latest interruption began
    Handle<const Interruption> transparent;
    // When the touches of this frame began. They are read at the start of a frame, but occurred during the previous
    // one, probably in its middle, or even earlier if they had to wait.
    double pressedAt = 0;
    std::vector<Look> looks;  // states of the screen in the last GraceSeconds, the latest at the end
    bool isMoving = false;
    Vec2 refused;  // position of the last press that was ignored
    double refusedAt = -RepeatSeconds;
    std::vector<Life> known;  // the widgets that already existed GraceSeconds before the last touch began
};

}  // namespace Engine
