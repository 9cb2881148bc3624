#include "core/campaign/ConfigEdits.hpp"

#include <string>
#include <utility>
#include <vector>

#include "core/campaign/CampaignTown.hpp"
#include "core/records/FieldRef.hpp"

namespace Gushmere::Campaign {

const Fix32* FindValue(LevelConfig& rules, const SerializableModifier& edit) {
    const FieldRef field = FindField(rules, edit.Name);
    if (auto* const* value = std::get_if<Fix32*>(&field)) return *value;
    auto* const* tiers = std::get_if<Tiers<Fix32>*>(&field);
    return tiers && edit.Tier < (*tiers)->Count() ? &(**tiers)[edit.Tier] : nullptr;
}

void ApplyUpgrades(LevelConfig& rules, std::string_view names, std::span<const CampaignUpgrade> upgrades) {
    static const std::vector<SerializableModifier> EarlierFastRig{{"settier", "RigSpeedPrice", Fix32(120), 1},
                                                                  {"settier", "PipeDrillSpeed", Fix32(28), 0},
                                                                  {"settier", "PipeDrillSpeed", Fix32(40), 1},
                                                                  {"settier", "PipeDrillSpeed", Fix32(60), 2}};
    const bool isEarlier = rules.PipeDrillSpeed == Tiers<Fix32>{Fix32(14), Fix32(22), Fix32(32)};
    const std::string wanted = "," + std::string(names) + ",";
    for (const CampaignUpgrade& upgrade : upgrades) {
        if (wanted.find("," + upgrade.Name + ",") == std::string::npos) continue;
        ApplyEdits(rules, isEarlier && upgrade.Name == "rig_speed_2" ? EarlierFastRig : upgrade.LevelConfigModifiers);
    }
}

int GetBetterDirection(const SerializableModifier& edit) {
    return edit.Name.ends_with("Price") ? -1 : edit.Name.ends_with("Prices") ? 1 : 0;
}

void ApplyDeals(LevelConfig& rules, std::span<const SerializableModifier> edits) {
    for (const SerializableModifier& edit : edits) {
        LevelConfig dealt = rules;
        ApplyEdits(dealt, {&edit, 1});
        const Fix32 *before = FindValue(rules, edit), *after = FindValue(dealt, edit);
        const bool isWorse = before && after && (*after - *before) * GetBetterDirection(edit) < 0;
        if (!isWorse) rules = std::move(dealt);
    }
}

}  // namespace Gushmere::Campaign
