#include "client/app/Game.hpp"

#include <cstdlib>

#include "engine/app/Folders.hpp"

namespace Gushmere::Client {
namespace {

std::filesystem::path GetUserFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    if (data && *data) return std::filesystem::path(data) / "gushmere";
    return std::filesystem::path(home ? home : ".") / ".local/share/gushmere";
}

}  // namespace

Engine::AppOptions GameOptions() {
    return {.Title = "Gushmere",
            .DataFolder = Engine::FindFolder("data", GUSHMERE_SOURCE_DIR "/data"),
            .BuiltFolder = Engine::FindFolder("built", GUSHMERE_BUILT_DIR),
            .UserFolder = GetUserFolder(),
            .SortingLayers = {"default", "sky", "ground", "finds", "fog", "pipes", "surface", "air", "hud", "menu"}};
}

}  // namespace Gushmere::Client
