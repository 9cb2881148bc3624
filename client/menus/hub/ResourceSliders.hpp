#pragma once
#include <functional>

#include "client/menus/hub/PrivateLevel.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// A row for each thing that the land may hold, to choose how much. `changed` is called with the new number written.
void ShowResourceSliders(Engine::List& rows, PrivateLevel& level, std::function<void()> changed);

}  // namespace Gushmere::Client
