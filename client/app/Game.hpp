#pragma once
#include <filesystem>

#include "engine/app/App.hpp"

namespace Gushmere::Client {

std::filesystem::path FindData();

// How the game opens its app; tools and tests that show its scenes begin with the same.
Engine::AppOptions GameOptions();

}  // namespace Gushmere::Client
