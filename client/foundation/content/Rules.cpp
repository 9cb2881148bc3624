#include "client/foundation/content/Rules.hpp"

#include "client/foundation/running/Singleton.hpp"
#include "core/records/Json.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

std::string GetRuleText(const std::string& path) { return GetRunningApp().Resources.GetText("rules/" + path); }

LevelConfig GetLevelRules(const std::string& name) {
    return FromJson<LevelConfig>(GetRuleText("Configs/level/" + name));
}

}  // namespace Gushmere::Client
