#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"

// Developers' changes to the rules of rivals, with one file for each kind. They only apply to campaigns that begin in
// developer mode. Such a campaign stores them in its save, so later changes to the files don't affect it.
namespace Gushmere::Client {

enum class RivalRules {
    // A LevelAIConfig, which determines the rivals' results; its file is named after the campaign's AIConfigName, the
    // others after its Name.
    Levels,
    Upgrades,  // the campaign's list of CampaignUpgrades
    Profiles,  // its AIUpgradeProfiles
};
std::filesystem::path GetRivalOverridePath(RivalRules kind, const std::string& name);

struct RivalOverrides {
    std::string Text;  // the combined text of all files, for ApplyRivalOverrides; empty if there are none
    std::vector<std::string> Problems;  // errors in files that were ignored
};
// Returns the changes for the next campaign. Outside developer mode no files are read. Errors are also logged.
RivalOverrides ReadRivalOverrides(const Gushmere::Campaign::Campaign& definition);
void ApplyRivalOverrides(Gushmere::Campaign::Campaign& rules, const std::string& text);

}  // namespace Gushmere::Client
