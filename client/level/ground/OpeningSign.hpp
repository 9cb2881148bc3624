#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Where a way leads into ground that isn't open yet: until when it is closed.
class OpeningSign : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, words))

    void ShowAt(GamePosition end);                    // or nothing, where one may dig
    void ShowBelow(Engine::Vec2 place, Fix32 depth);  // elsewhere, of ground so deep
    Engine::Rect GetRect() const;                     // of the words in the world
};

}  // namespace Gushmere::Client
