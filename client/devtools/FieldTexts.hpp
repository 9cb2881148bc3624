#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/maths/Fix.hpp"

// Values of rule records as developers read and type them: always with a decimal point, whatever the system's language.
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

// False, and the value stays, for what is no such number or doesn't fit.
bool ReadFieldText(std::string_view text, Fix32& value);
bool ReadFieldText(std::string_view text, Fix64& value);
bool ReadFieldText(std::string_view text, int32_t& value);
bool ReadFieldText(std::string_view text, uint64_t& value);
// What such a text has to be.
constexpr const char* GetFieldRange(Fix32) { return "a number between -32768 and 32768"; }
constexpr const char* GetFieldRange(Fix64) { return "a number between -2147483648 and 2147483648"; }
constexpr const char* GetFieldRange(int32_t) { return "a whole number between -2147483648 and 2147483647"; }
constexpr const char* GetFieldRange(uint64_t) { return "a whole number from 0 on"; }

// Whether a name holds what was typed into a search, in whatever letters. Blanks find everything.
bool IsFound(std::string_view name, std::string_view search);

}  // namespace Gushmere::Client
