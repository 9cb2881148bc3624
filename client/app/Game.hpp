#pragma once
#include "engine/app/App.hpp"

namespace Gushmere::Client {

// How the game opens its app; tools and tests that show its scenes begin with the same.
Engine::AppOptions GameOptions();

}  // namespace Gushmere::Client
