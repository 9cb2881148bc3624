#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/Binary.hpp"
#include "base/Fields.hpp"
#include "core/maths/GamePosition.hpp"

// Stores records as bytes, in saves and in messages between client and server. A record lists its stored fields once,
// in order, each with the version that introduced it. Writers use the newest version; readers skip the fields that an
// older version doesn't have:
//
//   template <>
//   struct Stored::Layout<Estate> {
//       template <class Self, class Field>
//       static void Visit(Self& estate, Field&& field) {
//           field(1, estate.ID);
//           field(4, estate.WaterSupply);
//       }
//   };
//   Write(writer, estate);
//   inline constexpr Stored::Reader<Estate> ReadEstate;
//   const Estate estate = ReadEstate(reader, version);        // the version of the surrounding record
//
// If all fields exist since version 1, one line is enough: GUSHMERE_STORED_LAYOUT(DynamiteOffer, Amount, Price).
//
// A layout with `Newest` and `Name` has a version number of its own, stored before its fields, and one with `Magic`
// begins with that word. Lists are stored as their count and their items. Optional values begin with a flag.
//
// A layout is usually defined in a .cpp file, which also contains `template struct Stored::Form<Estate>;`. The header
// declares this instantiation, so that other files can use it:
//
//   extern template struct Stored::Form<Estate>;
namespace Gushmere::Stored {

using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

inline constexpr int NewestVersion = INT32_MAX;

template <class T>
struct Layout;

#define GUSHMERE_STORED_FIELD(Name) field(1, record.Name);
#define GUSHMERE_STORED_LAYOUT(Type, ...)                     \
    template <>                                               \
    struct Stored::Layout<Type> {                             \
        template <class Self, class Field>                    \
        static void Visit(Self& record, Field&& field) {      \
            GUSHMERE_EACH(GUSHMERE_STORED_FIELD, __VA_ARGS__) \
        }                                                     \
    };

template <class T>
concept HasVersion = requires {
    Layout<T>::Newest;
};
template <class T>
concept HasMagic = requires {
    requires Layout<T>::Magic != nullptr;
};

// Defines how a type is stored. This template serves records; other types have specialisations.
template <class T>
struct Form {
    static void Put(BinaryWriter& writer, const T& record, int version);
    static void Get(BinaryReader& reader, T& record, int version);
};

template <class T>
void Form<T>::Put(BinaryWriter& writer, const T& record, int version) {
    if constexpr (HasMagic<T>) writer.String(Layout<T>::Magic);
    if constexpr (HasVersion<T>) writer.Int32(version = Layout<T>::Newest);
    Layout<T>::Visit(record, [&](int, const auto& field) {
        Form<std::remove_cvref_t<decltype(field)>>::Put(writer, field, version);
    });
}

template <class T>
void Form<T>::Get(BinaryReader& reader, T& record, int version) {
    if constexpr (HasMagic<T>) {
        const std::string magic = reader.String();
        if (magic != Layout<T>::Magic) {
            throw BinaryError("Missing " + std::string(Layout<T>::Name) + " header '" + Layout<T>::Magic + "', got '" +
                              magic.substr(0, 40) + "'.");
        }
    }
    if constexpr (HasVersion<T>) version = reader.Version(Layout<T>::Name, Layout<T>::Newest);
    Layout<T>::Visit(record, [&](int since, auto&& field) {
        if (since <= version) Form<std::remove_cvref_t<decltype(field)>>::Get(reader, field, version);
    });
}

template <class T>
void Put(BinaryWriter& writer, const T& value) {
    Form<T>::Put(writer, value, NewestVersion);
}
template <class T>
T Read(BinaryReader& reader, int version = NewestVersion) {
    T value{};
    Form<T>::Get(reader, value, version);
    return value;
}
template <class T>
struct Reader {
    T operator()(BinaryReader& reader, int version = NewestVersion) const { return Read<T>(reader, version); }
};

#define GUSHMERE_STORED_AS(Type, Method)                                                        \
    template <>                                                                                 \
    struct Form<Type> {                                                                         \
        static void Put(BinaryWriter& writer, const Type& value, int) { writer.Method(value); } \
        static void Get(BinaryReader& reader, Type& value, int) { value = reader.Method(); }    \
    };
GUSHMERE_STORED_AS(bool, Bool)
GUSHMERE_STORED_AS(uint8_t, Byte)
GUSHMERE_STORED_AS(int32_t, Int32)
GUSHMERE_STORED_AS(uint64_t, UInt64)
GUSHMERE_STORED_AS(float, Float)
GUSHMERE_STORED_AS(std::string, String)
#undef GUSHMERE_STORED_AS

template <>
struct Form<Fix32> {
    static void Put(BinaryWriter& writer, Fix32 value, int) { writer.Int32(value.m_rawValue); }
    static void Get(BinaryReader& reader, Fix32& value, int) { value = Fix32::FromRaw(reader.Int32()); }
};
template <>
struct Form<Fix64> {
    static void Put(BinaryWriter& writer, Fix64 value, int) { writer.Int64(value.m_rawValue); }
    static void Get(BinaryReader& reader, Fix64& value, int) { value = Fix64::FromRaw(reader.Int64()); }
};
template <>
struct Layout<GamePosition> {
    template <class Self, class Field>
    static void Visit(Self& position, Field&& field) {
        field(1, position.I);
        field(1, position.J);
    }
};

template <class T>
struct Form<std::optional<T>> {
    static void Put(BinaryWriter& writer, const std::optional<T>& value, int version) {
        writer.Bool(value.has_value());
        if (value) Form<T>::Put(writer, *value, version);
    }
    static void Get(BinaryReader& reader, std::optional<T>& value, int version) {
        if (reader.Bool()) Form<T>::Get(reader, value.emplace(), version);
    }
};

template <class List>
struct ListForm {
    using Item = typename List::value_type;
    static void Put(BinaryWriter& writer, const List& list, int version);
    static void Get(BinaryReader& reader, List& list, int version);
};

template <class List>
void ListForm<List>::Put(BinaryWriter& writer, const List& list, int version) {
    writer.Int32(static_cast<int32_t>(list.size()));
    for (const Item& item : list) Form<Item>::Put(writer, item, version);
}

// Reads a list. Doesn't reserve memory for it in advance, because the stored count may be wrong if the data is damaged.
template <class List>
void ListForm<List>::Get(BinaryReader& reader, List& list, int version) {
    list.clear();
    for (size_t left = reader.Count(1); left > 0; --left) {
        Item item{};
        Form<Item>::Get(reader, item, version);
        list.insert(list.end(), std::move(item));
    }
}

template <class T>
struct Form<std::vector<T>> : ListForm<std::vector<T>> {};
template <class T>
struct Form<std::deque<T>> : ListForm<std::deque<T>> {};
template <class T>
struct Form<std::set<T>> : ListForm<std::set<T>> {};

// Bytes are stored like other lists, but copied in one step.
template <>
struct Form<Base::Bytes> {
    static void Put(BinaryWriter& writer, const Base::Bytes& bytes, int) {
        writer.Int32(static_cast<int32_t>(bytes.size()));
        writer.Raw(bytes);
    }
    static void Get(BinaryReader& reader, Base::Bytes& bytes, int) {
        const auto read = reader.Raw(reader.Count(1));
        bytes.assign(read.begin(), read.end());
    }
};

// A map is stored as a list of key and value pairs. Each key may appear only once.
template <class Key, class Value>
struct Form<std::map<Key, Value>> {
    static void Put(BinaryWriter& writer, const std::map<Key, Value>& map, int version) {
        writer.Int32(static_cast<int32_t>(map.size()));
        for (const auto& [key, value] : map) {
            Form<Key>::Put(writer, key, version);
            Form<Value>::Put(writer, value, version);
        }
    }
    static void Get(BinaryReader& reader, std::map<Key, Value>& map, int version) {
        for (size_t left = reader.Count(2); left > 0; --left) {
            Key key{};
            Form<Key>::Get(reader, key, version);
            const auto [entry, isNew] = map.try_emplace(std::move(key));
            if (!isNew) throw BinaryError("A key is there twice.");
            Form<Value>::Get(reader, entry->second, version);
        }
    }
};

// Stores an optional number without an extra flag. The type's lowest value means that the number is absent. Example:
// `field(1, LowestIfAbsent{estate.Profit})`.
template <class Optional>
struct LowestIfAbsent {
    Optional& Value;
};
template <class Optional>
LowestIfAbsent(Optional&) -> LowestIfAbsent<Optional>;
template <class Optional>
struct Form<LowestIfAbsent<Optional>> {
    static void Put(BinaryWriter& writer, const LowestIfAbsent<Optional>& field, int) {
        writer.Int32(field.Value.value_or(INT32_MIN));
    }
    static void Get(BinaryReader& reader, const LowestIfAbsent<Optional>& field, int) {
        const int32_t value = reader.Int32();
        field.Value = value == INT32_MIN ? Optional() : Optional(value);
    }
};

// Stores the value of an optional that is never empty at this point, without a flag for its presence: `field(4,
// Present{level.DeepModeLevelGenInput})`.
template <class Optional>
struct Present {
    Optional& Value;
};
template <class Optional>
Present(Optional&) -> Present<Optional>;
template <class Optional>
struct Form<Present<Optional>> {
    using T = typename Optional::value_type;
    static void Put(BinaryWriter& writer, const Present<Optional>& field, int version) {
        Form<T>::Put(writer, field.Value.value(), version);
    }
    static void Get(BinaryReader& reader, const Present<Optional>& field, int version) {
        Form<T>::Get(reader, field.Value.emplace(), version);
    }
};

// Stores an enumeration as a number of the given size and rejects values above `Last`: `field(1, OneOf<uint8_t,
// Type::Last>(offer.Type))`.
template <class Number, auto Last, class Enum>
struct StoredEnum {
    Enum& Value;
};
template <class Number, auto Last, class Enum>
StoredEnum<Number, Last, Enum> OneOf(Enum& value) {
    return {value};
}
template <class Number, auto Last, class Enum>
struct Form<StoredEnum<Number, Last, Enum>> {
    using Field = StoredEnum<Number, Last, Enum>;
    static void Put(BinaryWriter& writer, const Field& field, int version) {
        Form<Number>::Put(writer, static_cast<Number>(field.Value), version);
    }
    static void Get(BinaryReader& reader, const Field& field, int version) {
        Number number{};
        Form<Number>::Get(reader, number, version);
        if (number < 0 || number > static_cast<Number>(Last)) throw BinaryError("An unknown kind.");
        field.Value = static_cast<Enum>(number);
    }
};

}  // namespace Gushmere::Stored

namespace Gushmere {

template <class T>
void Write(Base::BinaryWriter& writer, const T& value) {
    Stored::Put(writer, value);
}

}  // namespace Gushmere
