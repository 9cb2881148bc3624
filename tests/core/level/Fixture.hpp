#pragma once
#include <memory>
#include <ostream>
#include <string>
#include <string_view>
#include <vector>

#include "core/level/Level.hpp"

namespace Gushmere {
// Lets doctest print these types.
inline std::ostream& operator<<(std::ostream& out, Fix32 value) { return out << value.ToString(); }
inline std::ostream& operator<<(std::ostream& out, Fix64 value) { return out << value.ToString(); }
}  // namespace Gushmere

// Levels for tests, with the rules of the recorded levels in tests/replays. Each test only changes the rules that it
// tests.
namespace Gushmere::Testing {

std::string ReadPacked(const std::string& name);                 // reads a gzipped file of tests/replays
const std::vector<TestData>& Recordings(std::string_view name);  // `name` is "classic" or "deep"

LevelConfig ClassicRules();
LevelConfig DeepRules();

// Creates a level with an empty ground, two buyers at its edges and some money.
std::unique_ptr<Level> BareLevel(const LevelConfig& rules, bool record = false);

inline void Ticks(Level& level, int count) {
    for (int i = 0; i < count; ++i) level.DoTick();
}

}  // namespace Gushmere::Testing
