#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows on which day the ground at the end of a planned pipe will open. Hidden if that ground is already open.
class OpeningSign : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, plate), (Engine::Child<Engine::Label>, words))

    // Shows the sign at `end`, or hides it if that ground is accessible.
    void ShowAt(GamePosition end) { ShowBelow(ToWorld(end), end.J); }
    // Shows below `place` on which day the ground at `depth` opens, or above the picture's lower edge.
    void ShowBelow(Engine::Vec2 place, Fix32 depth);
    Engine::Rect GetRect() const;  // the sign's area in the world
};

}  // namespace Gushmere::Client
