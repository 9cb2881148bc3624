#pragma once
#include "engine/maths/Geometry.hpp"

namespace Gushmere::Client {

// Returns the colour for a text on paper, such as a player's name in the player's colour. Light colours are darkened
// until the text is easy to read: its contrast to the paper is at least 4.5 to 1.
Engine::Color DarkenForPaper(Engine::Color color);

}  // namespace Gushmere::Client
