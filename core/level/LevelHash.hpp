#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "core/level/LevelData.hpp"

// Fingerprints of the whole state of a level, hidden fields, wells and fog included: two builds or machines that
// disagree in a single bit are told apart, and the field is named.
namespace Gushmere {

uint64_t HashLevel(const LevelData& data);

// A hash a field, over all objects that have it, such as "Wells.Supply.Oil"; in the order of the state.
using FieldHashes = std::vector<std::pair<std::string, uint64_t>>;
FieldHashes HashLevelFields(const LevelData& data);

// The first value that differs, as "Wells.Supply.Oil.m_rawValue[3]: 1 / 2"; empty for equal states.
std::string FirstDifference(const LevelData& one, const LevelData& other);

}  // namespace Gushmere
