#pragma once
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
#include "base/ParseNumber.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Addition.hpp"
#include "core/records/Json.hpp"
#include "core/records/Tiers.hpp"

// Converts any record with a field list to and from JSON. Include this header in .cpp files only, because it is slow to
// compile.
namespace Gushmere::JsonFields {

template <class T>
inline constexpr bool IsOptional = false;
template <class T>
inline constexpr bool IsOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool IsAddition = false;
template <class T>
inline constexpr bool IsAddition<Addition<T>> = true;
template <class T>
inline constexpr bool IsTiers = false;
template <class T>
inline constexpr bool IsTiers<Tiers<T>> = true;
template <class T>
concept IsMap = requires(T map) {
    typename T::mapped_type;
    map.begin()->second;
};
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
// A type that is stored as a single text, such as a date.
template <class T>
concept IsText = requires(const T& value, std::string_view text) {
    { value.ToText() } -> std::same_as<std::string>;
    { T::FromText(text) } -> std::same_as<T>;
};
template <class T>
concept HasAnswers = requires(const T& record) {
    T::Answers(record, [](const char*, const auto&) {});
};

// The JSON format of stored records, which contains every field.
struct StoredStyle {
    static constexpr bool Trim = false;     // if true, zeros, false, null and empty texts are left out
    static constexpr bool Answers = false;  // if true, also writes the results listed by GUSHMERE_SHOW_ANSWERS
    template <class T>
    static constexpr bool Skips = false;
};

using OrderedJson = nlohmann::ordered_json;

inline const std::string& KeyText(const std::string& key) { return key; }
inline std::string KeyText(int32_t key) { return std::to_string(key); }

// These functions don't depend on the record's type, so they are compiled only once, in JsonFields.cpp.
void PutText(OrderedJson& place, const std::string& text);
void PutInteger(OrderedJson& place, int64_t number);
void PutUnsigned(OrderedJson& place, uint64_t number);
void PutNumber(OrderedJson& place, double number);
OrderedJson& AddItem(OrderedJson& list);
OrderedJson& AddMember(OrderedJson& object, const char* name);
void DropLastIfEmpty(OrderedJson& object);

template <class Style, class T>
void Put(OrderedJson& place, const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        place = value;
    } else if constexpr (std::is_floating_point_v<T>) {
        PutNumber(place, value);
    } else if constexpr (std::is_unsigned_v<T>) {
        PutUnsigned(place, value);
    } else if constexpr (std::is_integral_v<T>) {
        PutInteger(place, value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        PutText(place, value);
    } else if constexpr (IsText<T>) {
        PutText(place, value.ToText());
    } else if constexpr (std::is_enum_v<T>) {
        Put<Style>(place, static_cast<std::underlying_type_t<T>>(value));
    } else if constexpr (IsTiers<T>) {
        if (value.Present()) Put<Style>(place, value.Values());
    } else if constexpr (IsMap<T>) {
        place = OrderedJson::object();
        for (const auto& [key, item] : value) Put<Style>(place[KeyText(key)], item);
    } else if constexpr (std::is_same_v<T, std::vector<bool>>) {
        place = OrderedJson::array();
        for (const bool item : value) place.push_back(item);
    } else if constexpr (IsRange<T>) {
        place = OrderedJson::array();
        for (const auto& item : value) Put<Style>(AddItem(place), item);
    } else if constexpr (IsOptional<T> || IsPointer<T>) {
        if (value) Put<Style>(place, *value);
    } else {
        place = OrderedJson::object();
        const auto add = [&place]<class Field>(const char* name, const Field& field) {
            if constexpr (IsAddition<Field>) {
                if (field.Value != decltype(field.Value)()) Put<Style>(AddMember(place, name), field.Value);
            } else if constexpr (!Style::template Skips<Field>) {
                Put<Style>(AddMember(place, name), field);
                if constexpr (Style::Trim) DropLastIfEmpty(place);
            }
        };
        T::Fields(value, add);
        if constexpr (Style::Answers && HasAnswers<T>) T::Answers(value, add);
    }
}

template <class Style = StoredStyle, class T>
OrderedJson Write(const T& value) {
    OrderedJson written;
    Put<Style>(written, value);
    return written;
}

class Reader {
public:
    explicit Reader(bool strict) : strict(strict) {}

    template <class T>
    void Read(const nlohmann::json& json, T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            value = ReadBool(json);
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
            std::underlying_type_t<T> number{};
            Read(json, number);
            value = static_cast<T>(number);
        } else if constexpr (std::is_unsigned_v<T>) {
            value = static_cast<T>(ReadUnsigned(json, std::numeric_limits<T>::max()));
        } else if constexpr (std::is_integral_v<T>) {
            value = static_cast<T>(ReadInteger(json, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
        } else if constexpr (std::is_floating_point_v<T>) {
            value = static_cast<T>(ReadNumber(json));
        } else if constexpr (std::is_same_v<T, std::string>) {
            ReadText(json, value);
        } else if constexpr (IsAddition<T>) {
            Read(json, value.Value);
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
                path += item.key() + ".";
                Read(item.value(), value[ReadKey<typename T::key_type>(item.key(), json)]);
                Leave(item.key());
            }
        } else if constexpr (IsRange<T>) {
            value.clear();
            if (json.is_null()) return;
            if (!json.is_array()) Fail("a list", json);
            value.reserve(json.size());
            for (const auto& item : json) {
                const std::string place = std::to_string(value.size());
                path += place + ".";
                typename T::value_type element{};
                Read(item, element);
                value.push_back(std::move(element));
                Leave(place);
            }
        } else if constexpr (IsPointer<T>) {
            value.reset();
            if (json.is_null()) return;
            auto made = std::make_unique<typename T::element_type>();
            Read(json, *made);
            value = std::move(made);
        } else {
            if constexpr (std::is_same_v<T, Fix32> || std::is_same_v<T, Fix64>) {
                if (json.is_number()) {  // authors may write plain numbers in rule texts
                    value = T(json.get<double>());
                    return;
                }
            }
            if (!json.is_object()) Fail("an object", json);
            Known known;
            T::Fields(value, [&](const char* name, auto& field) {
                if constexpr (IsAddition<std::decay_t<decltype(field)>>) {
                    if (!json.contains(name)) return;
                }
                if (const nlohmann::json* found = Enter(json, name, known)) {
                    Read(*found, field);
                    Leave(name);
                }
            });
            if (strict && known.size() != json.size()) ReportUnknown(json, known);
        }
    }

    const std::string& Problems() const { return problems; }

private:
    using Known = std::vector<std::string_view>;  // the keys that were read, to detect unknown ones in strict mode

    bool ReadBool(const nlohmann::json& json) const;
    int64_t ReadInteger(const nlohmann::json& json, int64_t least, int64_t most) const;
    uint64_t ReadUnsigned(const nlohmann::json& json, uint64_t most) const;
    double ReadNumber(const nlohmann::json& json) const;
    void ReadText(const nlohmann::json& json, std::string& text) const;
    // Returns the value of a key, or null if the key is missing.
    const nlohmann::json* Enter(const nlohmann::json& json, const char* name, Known& known);
    void Leave(std::string_view name) { path.resize(path.size() - name.size() - 1); }
    void ReportUnknown(const nlohmann::json& json, const Known& known);
    std::string Place() const;
    [[noreturn]] void Fail(const char* expected, const nlohmann::json& json) const;

    template <class Key>
    Key ReadKey(const std::string& text, const nlohmann::json& json) const {
        if constexpr (std::is_same_v<Key, std::string>) {
            return text;
        } else {
            const auto key = Base::ParseNumber<Key>(text);
            if (!key) Fail("an object with whole numbers as keys", json);
            return *key;
        }
    }

    bool strict;
    std::string path;
    std::string problems;
};

nlohmann::json ParseText(std::string_view text);  // throws a JsonError
std::string ToText(const OrderedJson& json, int indent);

template <class Record>
Record Parse(std::string_view text, bool strict) {
    Record record{};
    Reader reader(strict);
    reader.Read(ParseText(text), record);
    if (!reader.Problems().empty()) throw JsonError("The keys don't match the record:" + reader.Problems());
    return record;
}

}  // namespace Gushmere::JsonFields

namespace Gushmere {

template <class Record>
std::string ToJson(const Record& record, int indent) {
    return JsonFields::ToText(JsonFields::Write(record), indent);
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

#define GUSHMERE_JSON_RECORD(...)                                           \
    template std::string Gushmere::ToJson(const __VA_ARGS__&, int);         \
    template __VA_ARGS__ Gushmere::FromJson<__VA_ARGS__>(std::string_view); \
    template __VA_ARGS__ Gushmere::FromJsonStrictly<__VA_ARGS__>(std::string_view);
