#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Binary.hpp"
#include "core/campaign/Campaign.hpp"

// Reads and writes campaign definitions. Those with which no campaign could be played are refused.
namespace Gushmere::Campaign {

// Reads a campaign's definition from JSON, but not the level rules and the rivals' model to which it refers. Throws
// JsonError for malformed text and UnplayableRules for values with which no campaign can be played. ToJson does the
// reverse.
Campaign ReadCampaign(std::string_view text);

// Returns the text of a rule file by its path, such as "Configs/campaign/gushmere", "Configs/level/classic" or
// "Configs/ai/aiconfig_gushmere".
using RuleTextSource = std::function<std::string(const std::string& path)>;

// Loads a campaign's definition, and the level rules and the rivals' model that it names.
Campaign LoadCampaign(std::string_view name, const RuleTextSource& texts);
// Loads the level rules and the rivals' model for a definition from another source, such as a server.
void LoadCampaignRules(Campaign& campaign, const RuleTextSource& texts);

// Packs a definition with its level rules and rivals' model, so that a campaign keeps its rules when the files change.
// Unpacking throws if the data isn't a packed definition.
Base::Bytes PackDefinition(const Campaign& campaign);
Campaign UnpackDefinition(std::span<const uint8_t> packed);

// Applies the chosen character's edits to the definition. Must be called only once, on a freshly loaded definition.
void ApplyCharacter(Campaign& campaign, std::string_view character);

// Returns the faults in a definition's buildings that would prevent the town from being shown.
std::vector<std::string> FindTownFaults(const Campaign& campaign);

}  // namespace Gushmere::Campaign
