#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "core/level/LevelData.hpp"

// Computes hashes of a level's complete state, including hidden fields, wells and fog. They show whether two builds or
// machines differ in even one bit, and in which field.
namespace Gushmere {

uint64_t HashLevel(const LevelData& data);

// One hash per field, such as "Wells.Supply.Oil", combined from all objects that have this field. The fields are in the
// order of the level's state.
using FieldHashes = std::vector<std::pair<std::string, uint64_t>>;
FieldHashes HashLevelFields(const LevelData& data);

// Returns the first value that differs, as "Wells.Supply.Oil.m_rawValue[3]: 1 / 2"; empty if the states are equal.
std::string FirstDifference(const LevelData& one, const LevelData& other);

}  // namespace Gushmere
