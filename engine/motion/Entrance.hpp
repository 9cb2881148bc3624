#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

// Lets its node appear gradually whenever it is shown: it grows to its full size and becomes opaque. Only the picture
// changes, so the player can press the node at once and at its final place. See Motions::PlaysEntrances.
//
// It follows real time, so that fast-forwarding doesn't skip it. In the world, a pause of the scene ends it.
class Entrance : public Component {
public:
    GUSHMERE_MEMBERS((float, Seconds, 0.18f), (Vec2, FromScale, {0.92f, 0.92f}),
                     (Vec2, FromShift),             // the distance from which the node comes, in its own units
                     (Vec2, Origin, {0.5f, 0.5f}),  // the point from which it grows, as a fraction of its rectangle
                     (float, FromOpacity),
                     (bool, Overshoots, true),       // whether it becomes a little too large before it settles
                     (bool, StartsWhenShown, true))  // if false, the node only appears gradually after a call of Play

    // Starts again. The node is invisible until the delay has passed. Does nothing while the node is hidden.
    void Play(float delay = 0);
    void Finish();  // shows the final state at once
    bool IsPlaying() const { return plays; }

    void Enabled() override {
        if (StartsWhenShown) Play();
    }
    void Update() override;
    void Disabled() override { Finish(); }

private:
    void Show();
    float age = 0;  // in seconds; negative during the delay
    bool plays = false;
};

}  // namespace Engine
