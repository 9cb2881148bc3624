#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"

// What developers change in the rules of rivals, a file a kind. Only campaigns begun in developer mode take them on;
// they keep them in their save, whatever becomes of the files.
namespace Gushmere::Client {

enum class RivalRules {
    Levels,    // a LevelAIConfig: how rivals fare. Named after the campaign's AIConfigName, the others after its Name.
    Upgrades,  // the campaign's list of CampaignUpgrades
    Profiles,  // its AIUpgradeProfiles
};
std::filesystem::path GetRivalOverridePath(RivalRules kind, const std::string& name);

struct RivalOverrides {
    std::string Text;                   // the files as one text, for ApplyRivalOverrides; empty if there are none
    std::vector<std::string> Problems;  // of files that can't be used: there the packaged rules hold
};
// What holds for the next campaign. Outside developer mode nothing is read. Problems are logged, too.
RivalOverrides ReadRivalOverrides(const Gushmere::Campaign::Campaign& definition);
void ApplyRivalOverrides(Gushmere::Campaign::Campaign& rules, const std::string& text);

}  // namespace Gushmere::Client
