#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Binary.hpp"
#include "core/campaign/Campaign.hpp"

// Definitions as rule texts: reading, writing, and the checks that every one must pass.
namespace Gushmere::Campaign {

// The definition alone, without the level rules and the rivals' model that it names. Throws JsonError on a text that
// isn't one, and std::invalid_argument on values that no campaign can be played with. ToJson writes it.
Campaign ReadCampaign(std::string_view text);

// Hands out the text of a rule file by path and name: "Configs/campaign/gushmere", "Configs/level/classic",
// "Configs/ai/aiconfig_gushmere".
using RuleTextSource = std::function<std::string(const std::string& path)>;

// Everything a campaign needs, freshly read.
Campaign LoadCampaign(std::string_view name, const RuleTextSource& texts);
// Fills in the level rules and the rivals' model of a definition that came from elsewhere, such as a server.
void LoadCampaignRules(Campaign& campaign, const RuleTextSource& texts);

// A definition with its level rules and the rivals' model, for who must play by them whatever becomes of the files.
// Unpacking throws on what isn't one.
Base::Bytes PackDefinition(const Campaign& campaign);
Campaign UnpackDefinition(std::span<const uint8_t> packed);

// Applies the chosen character's edits to the definition. Once, on a freshly read one.
void ApplyCharacter(Campaign& campaign, std::string_view character);

// Returns what is wrong with the buildings of a definition: no town can be shown with such a fault.
std::vector<std::string> FindTownFaults(const Campaign& campaign);

// What is wrong with a definition that somebody wrote, one line a fault; empty when it may be played. Wants the level
// rules and the rivals' model loaded.
std::vector<std::string> ValidateDefinition(const Campaign& campaign);

}  // namespace Gushmere::Campaign
