#include "client/app/Versions.hpp"

#include <nlohmann/json.hpp>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

Versions::Versions() : ReplayVersion(Level::LATEST_REPLAY_VERSION) {
    const Engine::Resources& resources = GetRunningApp().Resources;
    if (!resources.HasText("CurrentGameVersions")) throw std::runtime_error("Could not load CurrentGameVersions asset");
    const auto asset = nlohmann::json::parse(resources.GetText("CurrentGameVersions"));
    GameVersion = asset.at("GameVersion").get<int>();
    MinReplayVersion = asset.at("MinReplayVersion").get<int>();
}

}  // namespace Gushmere::Client
