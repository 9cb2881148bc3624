#pragma once
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// How many wells a window over the level hides. Only those that can be seen count: where it goes gives no other away.
size_t CountWellsUnder(const Engine::Node& window);

}  // namespace Gushmere::Client
