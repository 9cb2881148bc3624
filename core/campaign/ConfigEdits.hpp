#pragma once
#include <span>
#include <string_view>

#include "core/level/ConfigModifiers.hpp"
#include "core/level/LevelConfig.hpp"

namespace Gushmere::Campaign {

struct CampaignUpgrade;

// Applies the edits in the given order, which affects the result.
inline void ApplyEdits(EditableRecord record, std::span<const SerializableModifier> edits) {
    for (const SerializableModifier& edit : edits) edit.Deserialize()->Apply(record);
}

// Applies the upgrades with the given names (comma-separated) in the campaign's order. Rules from before the faster rig
// became cheaper keep the effects that it had then, so that older recordings play as before.
void ApplyUpgrades(LevelConfig& rules, std::string_view names, std::span<const CampaignUpgrade> upgrades);

// Applies the saloon's deals. Must be called after all upgrades have been applied, because a deal only replaces a price
// that it improves.
void ApplyDeals(LevelConfig& rules, std::span<const SerializableModifier> edits);

// Returns the number in the rules that an edit changes, or null if there is none.
const Fix32* FindValue(LevelConfig& rules, const SerializableModifier& edit);

// Returns -1 if the edit changes a price that players pay ("...Price"), for which lower is better, 1 if it changes one
// that buyers pay ("...Prices"), and 0 for all other rules.
int GetBetterDirection(const SerializableModifier& edit);

}  // namespace Gushmere::Campaign
