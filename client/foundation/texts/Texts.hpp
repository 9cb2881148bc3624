#pragma once
#include <chrono>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "base/Fields.hpp"
#include "engine/async/Routine.hpp"

// Changes texts and lists the fields of records. For other editions.
namespace Gushmere::Client {

// Converts "RigPrice" to "Rig Price".
std::string SplitCamelCase(std::string_view text);
// Capitalises each word: "OIL and gas" becomes "Oil And Gas". Only affects Latin letters.
std::string UppercaseFirst(std::string_view text);
// Removes everything in angle brackets.
std::string StripHTML(std::string_view text);
// Converts "\41" to "A". The number is the hexadecimal code of a UTF-16 character.
std::string UnescapeCodes(std::string_view text);

// Replaces `part` until the text doesn't contain it any more, once in each frame, and passes the text to `result`.
Engine::Routine FilterDoublesFromString(std::string text, std::string part, std::string replacement,
                                        std::function<void(const std::string&)> result);

int64_t UnixTimeNow();  // seconds since 1970 UTC
// Converts a number of seconds since 1970 UTC, which may have decimals.
std::chrono::system_clock::time_point ConvertUnixTimeStamp(const std::string& seconds);

namespace Detail {
std::string DumpNumber(double value);

template <class T>
std::string DumpValue(const T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
        return value;
    } else if constexpr (std::is_same_v<T, bool>) {
        return value ? "True" : "False";
    } else if constexpr (std::is_floating_point_v<T>) {
        return DumpNumber(value);
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        return std::to_string(static_cast<int64_t>(value));
    } else if constexpr (requires { value.ToString(); }) {
        return value.ToString();
    } else if constexpr (requires { value.begin(); }) {
        std::string list = "[";
        for (const auto& item : value) list += (list.size() > 1 ? ", " : " ") + DumpValue(item);
        return list + " ]";
    } else {
        return "...";
    }
}
}  // namespace Detail

// Lists a record's fields for developers, one per line: "RigPrice: 50".
template <class Record>
std::string DumpFields(const Record& record) {
    std::string lines;
    Base::VisitFields(record, [&](const char* name, const auto& field) {
        if (!lines.empty()) lines += "\n";
        lines += std::string(name) + ": " + Detail::DumpValue(field);
    });
    return lines;
}

// Like DumpFields, but every line ends with a line break.
template <class Record>
std::string DumpProperties(const Record& record) {
    const std::string lines = DumpFields(record);
    return lines.empty() ? "" : lines + "\n";
}

// Like DumpFields, but indented and in braces.
template <class Record>
std::string DumpFieldsFormatted(const Record& record) {
    std::string lines = DumpFields(record);
    for (size_t end = lines.find('\n'); end != std::string::npos; end = lines.find('\n', end + 1))
        lines.insert(end + 1, "  ");
    return "{\n  " + lines + "\n}";
}

}  // namespace Gushmere::Client
