#pragma once
#include <filesystem>
#include <string>
#include <utility>

#include "core/campaign/Campaign.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The rules that online campaigns are played by, as their server names them. What was fetched once is kept as a file: a
// version never changes.
//
//   MultiplayerDefinitions::OfServer().GetCampaign(name, version).Then(this, ...);
class MultiplayerDefinitions {
public:
    static constexpr const char* CACHE_DIR = "multiplayercache";
    static MultiplayerDefinitions OfServer();  // the one that is chosen now; each has files of its own
    explicit MultiplayerDefinitions(std::filesystem::path directory) : directory(std::move(directory)) {}

    // Without the level rules and the rivals' model that it names.
    Engine::Promise<Campaign::CampaignPtr> GetCampaign(const std::string& name, int version) const;
    Engine::Promise<LevelConfig> GetLevelConfig(const std::string& name, int version) const;

private:
    std::filesystem::path FindFile(const char* folder, const std::string& name, int version) const;
    std::filesystem::path directory;
};

}  // namespace Gushmere::Client
