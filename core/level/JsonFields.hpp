/*
 * Converts values to JSON and back by picking a branch for each type at compile time. A record
 * supplies a static Fields function that passes each name and field to a visitor, so a single list
 * drives writing, reading and the search for unknown keys. Write builds an ordered tree and keeps
 * the order of that list. Reader fills a value in place and tracks the path to it for error
 * messages. Parse joins the library's parser with a Reader and reports failures as JsonError.
 * ToJson, FromJson and FromJsonStrictly are the entry points, which the macro at the end
 * instantiates for a record.
 */
#pragma once
#include <charconv>
#include <concepts>
#include <limits>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/Json.hpp"
#include "core/level/Tiers.hpp"
#include "core/maths/Fix.hpp"

// How any record with a field list becomes JSON and comes back. Heavy: for .cpp files only.
namespace Gushmere::JsonFields {

template <class T>
inline constexpr bool IsOptional = false;
template <class T>
inline constexpr bool IsOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool IsTiers = false;
template <class T>
inline constexpr bool IsTiers<Tiers<T>> = true;
template <class T>
concept IsMap = requires(T map) {
    typename T::mapped_type;
    map.begin()->second;
};
// Maps and strings match this as well, so Write and Read must test for them before they test for
// ranges.
template <class T>
concept IsRange = requires(const T& range) {
    range.begin();
    range.end();
};
template <class T>
concept IsPointer = requires(const T& pointer) {
    *pointer;
    pointer == nullptr;
}
&&!IsRange<T>;
// What is one text in JSON, such as a date, says so itself.
template <class T>
concept IsText = requires(const T& value, std::string_view text) {
    { value.ToText() } -> std::same_as<std::string>;
    { T::FromText(text) } -> std::same_as<T>;
};
// Tries a visitor that accepts anything, so a record without a Derived function is simply passed
// over.
template <class T>
concept HasDerived = requires(const T& record) {
    T::Derived(record, [](const char*, const auto&) {});
};

// Writes everything, as records are stored.
struct StoredStyle {
    static constexpr bool Trim = false;     // leave out what is zero, false, null or empty, except lists
    static constexpr bool Derived = false;  // write the answers of methods, too
    // Decides by a field's type whether records leave it out. As this happens at compile time,
    // Write needn't support the types that are skipped.
    template <class T>
    static constexpr bool Skips = false;
};

using OrderedJson = nlohmann::ordered_json;

inline const std::string& KeyText(const std::string& key) { return key; }
// JSON only has texts as keys, so numbers are written in decimal. ReadKey turns them back.
inline std::string KeyText(int32_t key) { return std::to_string(key); }

// The order of the branches matters, because a type may match several concepts. An empty optional,
// absent tiers and a null pointer all become null.
template <class Style = StoredStyle, class T>
OrderedJson Write(const T& value) {
    if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
        return value;
    } else if constexpr (IsText<T>) {
        return value.ToText();
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<std::underlying_type_t<T>>(value);
    } else if constexpr (IsOptional<T>) {
        return value ? Write<Style>(*value) : OrderedJson();
    } else if constexpr (IsTiers<T>) {
        return value.Present() ? Write<Style>(value.Values()) : OrderedJson();
    } else if constexpr (IsMap<T>) {
        OrderedJson object = OrderedJson::object();
        for (const auto& [key, item] : value) object[KeyText(key)] = Write<Style>(item);
        return object;
    } else if constexpr (IsRange<T>) {
        OrderedJson list = OrderedJson::array();
        for (const auto& item : value) {
            // Depending on the library, the items of a vector<bool> may be proxy objects, which
            // fit none of the branches. The cast makes them plain values.
            if constexpr (std::is_same_v<T, std::vector<bool>>) {
                list.push_back(static_cast<bool>(item));
            } else {
                list.push_back(Write<Style>(item));
            }
        }
        return list;
    } else if constexpr (IsPointer<T>) {
        return value ? Write<Style>(*value) : OrderedJson();
    } else {
        OrderedJson object = OrderedJson::object();
        const auto add = [&object]<class Field>(const char* name, const Field& field) {
            if constexpr (!Style::template Skips<Field>) {
                OrderedJson written = Write<Style>(field);
                if constexpr (Style::Trim) {
                    // For JSON values, empty() is true for null and for an object without keys but
                    // false for every text, so "" needs its own comparison. A nested record whose
                    // fields were all left out is an empty object and disappears, too.
                    const bool zero = written.is_number() ? written == 0
                                      : written.is_boolean()
                                          ? !written.template get<bool>()
                                          : !written.is_array() && (written.empty() || written == "");
                    if (zero) return;
                }
                // The names of a field list are unique: appending spares a search.
                object.get_ref<OrderedJson::object_t&>().emplace_back(name, std::move(written));
            }
        };
        T::Fields(value, add);
        // These go through the same unchecked append, so their names must also differ from those
        // of the fields.
        if constexpr (Style::Derived && HasDerived<T>) T::Derived(value, add);
        return object;
    }
}

// Fills a value from JSON and overwrites what it held. A value of the wrong kind throws at once,
// while missing and unknown keys are collected, in strict mode only, so that they can be reported
// together.
class Reader {
public:
    explicit Reader(bool strict) : strict(strict) {}

    template <class T>
    void Read(const nlohmann::json& json, T& value) {
        // Has to come before the integral branch, because bool is an integral type, too.
        if constexpr (std::is_same_v<T, bool>) {
            if (!json.is_boolean()) Fail("true or false", json);
            value = json.get<bool>();
        } else if constexpr (IsText<T>) {
            if (json.is_null()) {
                value = T();
                return;
            }
            if (!json.is_string()) Fail("a text", json);
            try {
                value = T::FromText(json.get<std::string>());
            } catch (const std::runtime_error& error) {
                throw JsonError(Place() + ": " + error.what());
            }
        } else if constexpr (std::is_enum_v<T>) {
            // Only the range of the underlying type is checked, not whether an enumerator exists:
            // a GroundPanelOrientation of 9 would be accepted.
            std::underlying_type_t<T> number{};
            Read(json, number);
            value = static_cast<T>(number);
        } else if constexpr (std::is_integral_v<T>) {
            // The library treats 3.0 as a floating-point number, so it is refused here. Fits must
            // come second, because it expects a whole number.
            if (!json.is_number_integer() || !Fits<T>(json)) Fail("a whole number in range", json);
            value = json.get<T>();
        } else if constexpr (std::is_floating_point_v<T>) {
            if (!json.is_number()) Fail("a number", json);
            value = json.get<T>();
        } else if constexpr (std::is_same_v<T, std::string>) {
            if (json.is_null()) {
                value.clear();
            } else if (json.is_string()) {
                value = json.get<std::string>();
            } else {
                Fail("a text", json);
            }
        } else if constexpr (IsOptional<T>) {
            if (json.is_null()) {
                value.reset();
            } else {
                Read(json, value.emplace());
            }
        } else if constexpr (IsTiers<T>) {
            if (json.is_null()) {
                value = T();
            } else {
                std::decay_t<decltype(value.Values())> list;
                Read(json, list);
                value = T(std::move(list));
            }
        } else if constexpr (IsMap<T>) {
            value.clear();
            if (json.is_null()) return;
            if (!json.is_object()) Fail("an object", json);
            for (const auto& item : json.items()) {
                Step(item.key(), [&] { Read(item.value(), value[ReadKey<typename T::key_type>(item.key(), json)]); });
            }
        } else if constexpr (IsRange<T>) {
            value.clear();
            if (json.is_null()) return;
            if (!json.is_array()) Fail("a list", json);
            value.reserve(json.size());
            for (const auto& item : json) {
                // The element is appended after it has been read, so the current size is its index
                // in the path.
                Step(std::to_string(value.size()), [&] {
                    typename T::value_type element{};
                    Read(item, element);
                    value.push_back(std::move(element));
                });
            }
        } else if constexpr (IsPointer<T>) {
            value.reset();
            if (json.is_null()) return;
            // The record is read aside first, so the pointer stays null if reading throws.
            auto made = std::make_unique<typename T::element_type>();
            Read(json, *made);
            value = std::move(made);
        } else {
            if constexpr (std::is_same_v<T, Fix32> || std::is_same_v<T, Fix64>) {
                if (json.is_number()) {  // rule texts are written by hand
                    value = T(json.get<double>());
                    return;
                }
            }
            // Unlike lists, maps, texts and pointers, a record can't be null.
            if (!json.is_object()) Fail("an object", json);
            // Counts the fields that were found. If the object has more keys than that, some are
            // unknown, and only then is the slower search by name needed. Without strict mode,
            // missing fields keep the values they had.
            size_t known = 0;
            T::Fields(value, [&](const char* name, auto& field) {
                if (const auto found = json.find(name); found != json.end()) {
                    ++known;
                    Step(name, [&] { Read(*found, field); });
                } else if (strict) {
                    problems += "\n  missing: " + path + name;
                }
            });
            if (strict && known != json.size()) ReportUnknown(json, value);
        }
    }

    const std::string& Problems() const { return problems; }

private:
    template <class Key>
    Key ReadKey(const std::string& text, const nlohmann::json& json) const {
        if constexpr (std::is_same_v<Key, std::string>) {
            return text;
        } else {
            Key key{};
            const char* end = text.data() + text.size();
            const auto [stop, error] = std::from_chars(text.data(), end, key);
            // The whole key must be a number: "12a" stops at the a and fails, as do an empty key
            // and one too large for the type.
            if (error != std::errc() || stop != end) Fail("an object with whole numbers as keys", json);
            return key;
        }
    }

    // The path ends with a dot, which is cut off: "Wells.3." becomes "Wells.3".
    std::string Place() const { return path.empty() ? "The text" : path.substr(0, path.size() - 1); }

    template <class T>
    static bool Fits(const nlohmann::json& json) {
        // The parser stores whole numbers without a minus sign as unsigned. They are compared as
        // such because those above the int64_t maximum would turn negative in the conversion
        // below.
        if (json.is_number_unsigned()) {
            return json.get<uint64_t>() <= static_cast<uint64_t>(std::numeric_limits<T>::max());
        }
        const auto number = json.get<int64_t>();
        if constexpr (std::is_unsigned_v<T>) {
            return number >= 0;
        } else {
            return number >= std::numeric_limits<T>::min() && number <= std::numeric_limits<T>::max();
        }
    }

    template <class Inner>
    void Step(const std::string& name, Inner inner) {
        // Remembers the length, so that leaving a step just cuts the path back. After an exception
        // the path stays long, but Parse makes a new Reader for each text.
        const size_t length = path.size();
        path += name + ".";
        inner();
        path.resize(length);
    }

    template <class T>
    void ReportUnknown(const nlohmann::json& json, const T& value) {
        for (const auto& item : json.items()) {
            bool known = false;
            T::Fields(value, [&](const char* name, const auto&) { known = known || item.key() == name; });
            if (!known) problems += "\n  unknown: " + path + item.key();
        }
    }

    [[noreturn]] void Fail(const char* expected, const nlohmann::json& json) const {
        throw JsonError(Place() + " should be " + expected + " but is " + json.type_name() + ".");
    }

    bool strict;
    std::string path;
    std::string problems;
};

template <class Record>
Record Parse(std::string_view text, bool strict) {
    Record record{};
    Reader reader(strict);
    try {
        // The arguments mean that there is no callback, that syntax errors throw and that comments
        // in the text are ignored.
        reader.Read(nlohmann::json::parse(text, nullptr, true, true), record);
    } catch (const nlohmann::json::exception& error) {
        throw JsonError(error.what());
    }
    if (!reader.Problems().empty()) throw JsonError("The keys don't match the record:" + reader.Problems());
    return record;
}

}  // namespace Gushmere::JsonFields

namespace Gushmere {

template <class Record>
std::string ToJson(const Record& record, int indent) {
    using nlohmann::ordered_json;
    // Text outside ASCII is written as it is, and invalid UTF-8 is replaced instead of making dump
    // throw. A negative indent puts everything on one line.
    return JsonFields::Write(record).dump(indent, ' ', false, ordered_json::error_handler_t::replace);
}

template <class Record>
Record FromJson(std::string_view text) {
    return JsonFields::Parse<Record>(text, false);
}

template <class Record>
Record FromJsonStrictly(std::string_view text) {
    return JsonFields::Parse<Record>(text, true);
}

}  // namespace Gushmere

// Belongs in a .cpp file, outside any namespace, where the record's field list is visible. It
// takes variable arguments so that a type with commas, such as a map, can be passed without a
// typedef.
#define GUSHMERE_JSON_RECORD(...)                                           \
    template std::string Gushmere::ToJson(const __VA_ARGS__&, int);         \
    template __VA_ARGS__ Gushmere::FromJson<__VA_ARGS__>(std::string_view); \
    template __VA_ARGS__ Gushmere::FromJsonStrictly<__VA_ARGS__>(std::string_view);
