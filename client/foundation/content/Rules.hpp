#pragma once
#include <string>
#include <string_view>

#include "core/level/LevelCommand.hpp"
#include "core/level/LevelQuestions.hpp"

// The rules as authors wrote them, in data/rules.
namespace Gushmere::Client {

// A file, asked for as rules name each other: "Configs/level/classic".
std::string GetRuleText(const std::string& path);
// Reads the rules of a level, from a file or a server. Throws UnplayableRules if no level can be made by them.
LevelConfig ReadLevelRules(std::string_view text);
// What holds in a level: GetLevelRules("classic").
LevelConfig GetLevelRules(const std::string& name);
// Where no campaign and no server says otherwise.
inline LevelConfig GetUsualRules(bool isDeepMode) {
    return GetLevelRules(isDeepMode ? "levelconfig_deep_mode" : "classic");
}

// An invention that trains moles, of which these rules have none.
inline bool LacksMoles(const std::string& invention, const LevelConfig& rules) {
    return invention.starts_with("mole_") && !IsOffered(rules, CommandIDs::BUYMOLE);
}

}  // namespace Gushmere::Client
