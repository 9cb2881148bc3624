#include "client/app/Game.hpp"

#include <stdexcept>

#include "base/Home.hpp"
#include "engine/app/Folders.hpp"

namespace Gushmere::Client {

static std::filesystem::path GetUserFolder() {
    const auto folder = Base::FindOwnFolder("gushmere");
    if (folder) return *folder;
    throw std::runtime_error(
        "No home folder was found for your saves. Set XDG_DATA_HOME to the full path of the folder to use instead.");
}

std::filesystem::path FindData() { return Engine::FindFolder("data", GUSHMERE_SOURCE_DIR "/data"); }

Engine::AppOptions GameOptions() {
    return {.Title = "Gushmere",
            .DataFolder = FindData(),
            .BuiltFolder = Engine::FindFolder("built", GUSHMERE_BUILT_DIR),
            .UserFolder = GetUserFolder(),
            .SortingLayers = {"default", "sky", "ground", "finds", "fog", "pipes", "surface", "air", "hud", "menu"}};
}

}  // namespace Gushmere::Client
