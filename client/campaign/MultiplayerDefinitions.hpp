#pragma once
#include <filesystem>
#include <string>
#include <utility>

#include "core/campaign/Campaign.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Loads the rules of online campaigns, which their servers identify by name and version. Definitions are stored as
// files, since a version never changes.
//
//   MultiplayerDefinitions::OfServer().GetCampaign(name, version).Then(this, ...);
class MultiplayerDefinitions {
public:
    static constexpr const char* CACHE_DIR = "multiplayercache";
    static MultiplayerDefinitions OfServer();  // for the current server; each server has its own files
    explicit MultiplayerDefinitions(std::filesystem::path directory) : directory(std::move(directory)) {}

    // Returns the definition without the level rules and the rivals' model that it refers to.
    Engine::Promise<Campaign::CampaignPtr> GetCampaign(const std::string& name, int version) const;
    Engine::Promise<LevelConfig> GetLevelConfig(const std::string& name, int version) const;

private:
    std::filesystem::path FindFile(const char* folder, const std::string& name, int version) const;
    std::filesystem::path directory;
};

}  // namespace Gushmere::Client
