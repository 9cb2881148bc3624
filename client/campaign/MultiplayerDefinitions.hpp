#pragma once
#include <filesystem>
#include <memory>
#include <string>

#include "core/campaign/Campaign.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The rules that online campaigns are played by, as their server names them.
class IMultiplayerDefinitionProvider {
public:
    virtual ~IMultiplayerDefinitionProvider() = default;
    // Without the level rules and the rivals' model that it names.
    virtual Engine::Promise<Campaign::CampaignPtr> GetCampaign(const std::string& name, int version) = 0;
    virtual Engine::Promise<LevelConfig> GetLevelConfig(const std::string& name, int version) = 0;
};

struct MultiplayerDefinitionProviderFactory {
    // Keeps what was fetched once as files in this folder: a version never changes.
    static std::unique_ptr<IMultiplayerDefinitionProvider> LocalCacheProvider(std::filesystem::path directory);
};

struct MultiplayerDefinitions {
    static constexpr const char* CACHE_DIR = "multiplayercache";
    // Those of the server that is chosen now; each has files of its own.
    static std::unique_ptr<IMultiplayerDefinitionProvider> Provider();
};

}  // namespace Gushmere::Client
