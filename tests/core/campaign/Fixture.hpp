#pragma once
#include <nlohmann/json.hpp>
#include <string>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Testing {

std::string ReadRuleText(const std::string& path);         // below tests/core/campaign/rules
nlohmann::json ReadCampaignData(const std::string& name);  // JSON of tests/campaign, unpacked

// A definition of the tests: "classic", "multiplayer" or "underground"; with "rich_" everybody starts with more money.
Campaign::Campaign TestCampaign(const std::string& name);

// The rules of the recorded levels "classic" and "deep".
LevelConfig RecordedRules(const std::string& name);

// A fresh campaign; surplus characters leave from the front.
Campaign::CampaignData NewCampaign(const Campaign::Campaign& definition, uint64_t seed = 7);
Campaign::CampaignData NewCampaign(const std::string& name, uint64_t seed = 7);

// Written, read again and joined with the same definition, as a saved game would be.
Campaign::CampaignData SaveAndLoad(const Campaign::CampaignData& data);

}  // namespace Gushmere::Testing
