#pragma once
#include <nlohmann/json.hpp>
#include <string>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Testing {

std::string ReadRuleText(const std::string& path);         // reads a file below tests/core/campaign/rules
nlohmann::json ReadCampaignData(const std::string& name);  // reads a gzipped JSON file of tests/core/campaign

// Returns a definition for tests: "classic", "multiplayer" or "underground".
Campaign::Campaign TestCampaign(const std::string& name);

// Returns the rules of the recorded levels "classic" or "deep".
LevelConfig RecordedRules(const std::string& name);

// Creates a new campaign for tests. If the definition has more characters than tenants, the first characters are
// removed.
Campaign::CampaignData NewCampaign(const Campaign::Campaign& definition, uint64_t seed = 7);
Campaign::CampaignData NewCampaign(const std::string& name, uint64_t seed = 7);

// Saves a campaign and loads it again, with the same definition.
Campaign::CampaignData SaveAndLoad(const Campaign::CampaignData& data);

}  // namespace Gushmere::Testing
