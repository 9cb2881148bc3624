#include "client/foundation/start/Versions.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "core/level/Level.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

Versions::Versions() : ReplayVersion(Level::LATEST_REPLAY_VERSION) {
    const Engine::Resources& resources = GetRunningApp().Resources;
    if (!resources.HasText("CurrentGameVersions")) throw std::runtime_error("Could not load CurrentGameVersions asset");
    const auto asset = nlohmann::json::parse(resources.GetText("CurrentGameVersions"));
    GameVersion = asset.at("GameVersion").get<int>();
    MinReplayVersion = asset.at("MinReplayVersion").get<int>();
}

bool Versions::CheckGameVersionUpToDate() const {
    if (GameVersion == ServerGameVersion) return true;
    Base::Log("Versions")  // the misspelling is required
        .Info("Versions dont match: client version {} server version {}", GameVersion, ServerGameVersion);
    GlobalPopup::Display(Localization::GetString("startup_newer_version"));
    return false;
}

void Versions::RequireRules(int replayVersion) const {
    if (replayVersion <= ReplayVersion) return;
    throw UnknownRulesError(fmt::format("The level follows the rules of version {}, and this game knows up to {}.",
                                        replayVersion, ReplayVersion));
}

}  // namespace Gushmere::Client
