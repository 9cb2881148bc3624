#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/maths/Fix.hpp"

// Converts values of rule records to and from text. The decimal separator is always a point, whatever the system's
// language.
namespace Gushmere::Client {

std::string ToFieldText(Fix32 value);
std::string ToFieldText(Fix64 value);
std::string ToFieldText(int32_t value);
std::string ToFieldText(uint64_t value);
std::string ToFieldText(bool value);
template <class T>
std::string ToFieldText(const std::vector<T>& list) {
    std::string text;
    for (const T& value : list) text += (text.empty() ? "" : ",") + ToFieldText(value);
    return "[" + text + "]";
}

// Returns false and keeps the old value if the text isn't a valid number.
bool ReadFieldText(std::string_view text, Fix32& value);
bool ReadFieldText(std::string_view text, Fix64& value);
bool ReadFieldText(std::string_view text, int32_t& value);
bool ReadFieldText(std::string_view text, uint64_t& value);
// Describes the valid input for each type.
constexpr const char* GetFieldRange(Fix32) { return "a number between -32768 and 32768"; }
constexpr const char* GetFieldRange(Fix64) { return "a number between -2147483648 and 2147483648"; }
constexpr const char* GetFieldRange(int32_t) { return "a whole number between -2147483648 and 2147483647"; }
constexpr const char* GetFieldRange(uint64_t) { return "a whole number from 0 on"; }

// Returns whether a name contains the search text, regardless of case. An empty search matches everything.
bool IsFound(std::string_view name, std::string_view search);

}  // namespace Gushmere::Client
