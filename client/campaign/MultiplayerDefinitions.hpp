#pragma once
#include <filesystem>
#include <string>
#include <utility>

#include "core/campaign/Campaign.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Loads the rules of online campaigns, which servers identify by name and version. Each version is stored as a file and
// requested only once, since it never changes.
//
//   MultiplayerDefinitions::ForCurrentServer().GetCampaign(name, version).Then(this, ...);
class MultiplayerDefinitions {
public:
    static MultiplayerDefinitions ForCurrentServer();  // returns the definitions of the current server
    explicit MultiplayerDefinitions(std::filesystem::path directory) : directory(std::move(directory)) {}

    // Returns a campaign's definition. The level rules and the rivals' model to which it refers aren't included.
    Engine::Promise<Campaign::CampaignPtr> GetCampaign(const std::string& name, int version) const;
    Engine::Promise<LevelConfig> GetLevelConfig(const std::string& name, int version) const;

private:
    std::filesystem::path FindFile(const char* folder, const std::string& name, int version) const;
    std::filesystem::path directory;
};

}  // namespace Gushmere::Client
