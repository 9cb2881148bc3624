#pragma once
#include <string>
#include <string_view>

#include "core/level/LevelCommand.hpp"
#include "core/level/LevelQuestions.hpp"

// Access to the original rule texts in data/rules.
namespace Gushmere::Client {

// Returns the text of a rules file by the path with which other files refer to it, such as "Configs/level/classic".
std::string GetRuleText(const std::string& path);
// Parses the rules of a level, from a file or a server. Throws UnplayableRules if they can't produce a level.
LevelConfig ReadLevelRules(std::string_view text);
// Returns the rules of a level by name, such as GetLevelRules("classic").
LevelConfig GetLevelRules(const std::string& name);
// Returns the rules of levels that don't belong to a campaign or a server.
inline LevelConfig GetUsualRules(bool isDeepMode) {
    return GetLevelRules(isDeepMode ? "levelconfig_deep_mode" : "classic");
}

// Returns whether an upgrade is useless because it improves moles, which these rules don't offer.
inline bool IsUselessWithoutMoles(const std::string& invention, const LevelConfig& rules) {
    return invention.starts_with("mole_") && !IsOffered(rules, CommandIDs::BUYMOLE);
}

}  // namespace Gushmere::Client
