#include "client/campaign/RivalOverrides.hpp"

#include <utility>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/foundation/running/DeveloperMode.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Client {
namespace {

using Definition = Gushmere::Campaign::Campaign;

struct OverrideKind {
    RivalRules Rules;
    const char* File;
    const char* Key;  // the name of this group of changes in the JSON text
    std::string Definition::*Name;
    void (*Apply)(Definition& rules, const nlohmann::json& json);
};

template <auto Field>
void ApplyTo(Definition& rules, const nlohmann::json& json) {
    std::decay_t<decltype(rules.*Field)> read;
    JsonFields::Reader(false).Read(json, read);
    rules.*Field = std::move(read);
}

constexpr OverrideKind Kinds[] = {
    {RivalRules::Levels, "ai_level_config_", "Levels", &Definition::AIConfigName, ApplyTo<&Definition::AIConfig>},
    {RivalRules::Upgrades, "ai_upgrade_config_", "Upgrades", &Definition::Name, ApplyTo<&Definition::Upgrades>},
    {RivalRules::Profiles, "ai_profile_config_", "Profiles", &Definition::Name,
     ApplyTo<&Definition::AIUpgradeProfiles>},
};

// Applies changes to the rules. If the result isn't playable, throws and leaves the rules unchanged.
void Apply(Definition& rules, const OverrideKind& kind, const nlohmann::json& json) {
    Definition changed = rules;
    kind.Apply(changed, json);
    if (kind.Rules != RivalRules::Levels) Gushmere::Campaign::ReadCampaign(ToJson(changed));
    rules = std::move(changed);
}

}  // namespace

std::filesystem::path GetRivalOverridePath(RivalRules kind, const std::string& name) {
    return GetRunningApp().Options.UserFolder / "config_overrides" /
           (Kinds[static_cast<size_t>(kind)].File + name + ".json");
}

RivalOverrides ReadRivalOverrides(const Definition& definition) {
    RivalOverrides overrides;
    if (!DeveloperMode::Instance()->IsOn) return overrides;
    Definition rules = definition;
    nlohmann::json all;
    for (const OverrideKind& kind : Kinds) {
        const std::filesystem::path file = GetRivalOverridePath(kind.Rules, definition.*kind.Name);
        std::error_code error;
        if (!std::filesystem::exists(file, error)) continue;
        try {
            auto json = nlohmann::json::parse(Base::ReadText(file));
            Apply(rules, kind, json);
            all[kind.Key] = std::move(json);
        } catch (const std::exception& problem) {
            overrides.Problems.push_back(file.filename().string() + " can't be used: " + problem.what());
            Base::Log("RivalOverrides").Error("{}", overrides.Problems.back());
        }
    }
    if (!all.is_null()) overrides.Text = all.dump();
    return overrides;
}

void ApplyRivalOverrides(Definition& rules, const std::string& text) {
    if (text.empty()) return;
    try {
        const auto all = nlohmann::json::parse(text);
        for (const OverrideKind& kind : Kinds) {
            if (const auto json = all.find(kind.Key); json != all.end()) Apply(rules, kind, *json);
        }
    } catch (const std::exception& problem) {
        Base::Log("RivalOverrides").Error("The campaign's own rules of rivals can't be used: {}", problem.what());
    }
}

}  // namespace Gushmere::Client
