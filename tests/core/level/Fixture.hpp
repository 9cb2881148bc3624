#pragma once
#include <memory>
#include <ostream>
#include <string>
#include <string_view>
#include <vector>

#include "core/level/Level.hpp"

namespace Gushmere {
// Doctest prints numbers that differ.
inline std::ostream& operator<<(std::ostream& out, Fix32 value) { return out << value.ToString(); }
inline std::ostream& operator<<(std::ostream& out, Fix64 value) { return out << value.ToString(); }
}  // namespace Gushmere

// Levels for tests. The rules are those of the recorded levels in tests/replays; a test changes what it is about.
namespace Gushmere::Testing {

std::string ReadPacked(const std::string& name);                   // a gzipped file of tests/replays
const std::vector<TestData>& Recordings(std::string_view name);  // "classic" or "deep"

LevelConfig ClassicRules();
LevelConfig DeepRules();

// Without any ground, but with two buyers at the edges and some money.
std::unique_ptr<Level> BareLevel(const LevelConfig& rules, bool record = false);

inline void Ticks(Level& level, int count) {
    for (int i = 0; i < count; ++i) level.DoTick();
}

}  // namespace Gushmere::Testing
