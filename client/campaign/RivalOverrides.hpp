#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"

// Developers' changes to the rules of rivals, with one file for each kind. They only apply to campaigns that begin in
// developer mode. Such a campaign stores them in its save, so later changes to the files don't affect it.
namespace Gushmere::Client {

enum class RivalRules {
    // Changes to the LevelAIConfig, which determines the rivals' results. Their files are named after the campaign's
    // AIConfigName, those of all other changes after its Name.
    Levels,
    Upgrades,  // the campaign's list of CampaignUpgrades
    Profiles,  // the campaign's AIUpgradeProfiles
};
std::filesystem::path GetRivalOverridePath(RivalRules kind, const std::string& name);

struct RivalOverrides {
    std::string Text;  // the combined text of all files, for ApplyRivalOverrides; empty if there are none
    std::vector<std::string> Problems;  // errors in the files; files with errors are ignored
};
// Reads a developer's changes to the rivals for a new campaign. Outside developer mode, the result is empty. Errors are
// logged and added to Problems.
RivalOverrides ReadRivalOverrides(const Gushmere::Campaign::Campaign& definition);
void ApplyRivalOverrides(Gushmere::Campaign::Campaign& rules, const std::string& text);

}  // namespace Gushmere::Client
