#pragma once
#include <filesystem>

#include "engine/app/App.hpp"

namespace Gushmere::Client {

std::filesystem::path FindData();

// Returns the options with which the game creates its app. Tools and tests that show the game's scenes use the same
// options.
Engine::AppOptions GameOptions();

}  // namespace Gushmere::Client
