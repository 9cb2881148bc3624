#pragma once
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "core/maths/Fix.hpp"

namespace Gushmere {

bool Contains(const auto& list, const auto& item) { return std::ranges::find(list, item) != list.end(); }

// The following functions add up lists of different lengths, as level statistics store them. The game calls only
// AddValues; the others are there for tools.

template <class Number>
std::vector<float> ToFloatArray(const std::vector<Number>& numbers) {
    std::vector<float> floats;
    floats.reserve(numbers.size());
    for (const Number number : numbers) floats.push_back(number.Float());
    return floats;
}

// Adds two lists element by element. The result is as long as the longer list. An absent list counts as an empty one.
template <class Number>
std::vector<Number> AddValues(std::vector<Number> total, std::vector<Number> toAdd) {
    if (total.size() < toAdd.size()) std::swap(total, toAdd);
    for (size_t i = 0; i < toAdd.size(); ++i) total[i] += toAdd[i];
    return total;
}

namespace DictionaryExtensions {

// Adds `value` to the number with the name `key`. If the map contains lists, adds it to the first number of that list.
template <class Map>
void Addition(Map& map, const std::string& key, double value) {
    if constexpr (std::is_arithmetic_v<typename Map::mapped_type>) {
        map[key] += value;
    } else {
        map[key] = AddValues(std::move(map[key]), {value});
    }
}
template <class Map>
void Addition(Map& map, const std::string& key, const std::vector<double>& values) {
    map[key] = AddValues(std::move(map[key]), values);
}
template <class Map, class Values>
void ConcatValues(Map& map, const std::string& key, const Values& values) {
    auto& list = map[key];
    list.insert(list.end(), std::begin(values), std::end(values));
}

}  // namespace DictionaryExtensions

}  // namespace Gushmere
