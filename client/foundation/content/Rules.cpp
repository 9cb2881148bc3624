#include "client/foundation/content/Rules.hpp"

#include "client/foundation/running/Singleton.hpp"
#include "core/level/Level.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/records/Json.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

std::string GetRuleText(const std::string& path) { return GetRunningApp().Resources.GetText("rules/" + path); }

LevelConfig ReadLevelRules(std::string_view text) {
    auto rules = FromJson<LevelConfig>(text);
    TryRules(rules);
    return rules;
}

LevelConfig GetLevelRules(const std::string& name) {
    return FromJson<LevelConfig>(GetRuleText("Configs/level/" + name));
}

}  // namespace Gushmere::Client
