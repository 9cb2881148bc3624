#pragma once
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/level/DateTime.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelStats.hpp"
#include "core/records/Stored.hpp"

// Stores level records as bytes, for saves and for the servers' protocol. Write works for every type; readers are named
// Read plus the type. Readers throw Base::BinaryError if data ends early or a count exceeds the remaining data. Not all
// of them are used by the game itself; the others are there for tools that read its data.
namespace Gushmere {

template <>
struct Stored::Form<DateTime> {
    static void Put(BinaryWriter& writer, DateTime value, int) { writer.Int64(value.Ticks); }
    static void Get(BinaryReader& reader, DateTime& value, int);
};
template <>
struct Stored::Form<LevelCommand> {
    static void Put(BinaryWriter& writer, const LevelCommand& command, int);
    static void Get(BinaryReader& reader, LevelCommand& command, int);
};
extern template struct Stored::Form<LevelStats>;
extern template struct Stored::Form<LevelGenInput>;
extern template struct Stored::Form<DeepModeLevelGenInput>;
extern template struct Stored::Form<TenantLevelInput>;
extern template struct Stored::ListForm<std::vector<LevelCommand>>;

inline constexpr Stored::Reader<Fix32> ReadFix32;
inline constexpr Stored::Reader<Fix64> ReadFix64;
inline constexpr Stored::Reader<GamePosition> ReadGamePosition;
inline constexpr Stored::Reader<DateTime> ReadDateTime;
inline constexpr Stored::Reader<LevelCommand> ReadLevelCommand;
inline constexpr Stored::Reader<LevelStats> ReadLevelStats;
inline constexpr Stored::Reader<LevelGenInput> ReadLevelGenInput;  // needs the version of the surrounding record
inline constexpr Stored::Reader<DeepModeLevelGenInput> ReadDeepModeLevelGenInput;
inline constexpr Stored::Reader<TenantLevelInput> ReadTenantLevelInput;

inline constexpr Stored::Reader<std::vector<int32_t>> ReadInt32Array;
inline constexpr Stored::Reader<std::vector<Fix32>> ReadFix32Array;
inline constexpr Stored::Reader<std::vector<Fix64>> ReadFix64Array;
inline constexpr Stored::Reader<std::vector<bool>> ReadBooleanArray;
inline constexpr Stored::Reader<std::vector<std::string>> ReadStringArray;
inline constexpr Stored::Reader<std::vector<std::vector<Fix32>>> ReadFix32ArrayJagged;
inline constexpr Stored::Reader<std::vector<std::vector<Fix64>>> ReadFix64ArrayJagged;
inline constexpr Stored::Reader<std::vector<LevelCommand>> ReadLevelCommandArray;

// Writes the number of entries and, unless the dictionary is empty, a list of its keys and a list of its values.
void Write(Base::BinaryWriter& writer, const std::map<std::string, bool>& dictionary);
void Write(Base::BinaryWriter& writer, const std::map<std::string, int32_t>& dictionary);
void Write(Base::BinaryWriter& writer, const std::map<std::string, std::string>& dictionary);
void Write(Base::BinaryWriter& writer, const std::map<int32_t, std::string>& dictionary);
std::map<std::string, bool> ReadStringBoolDictionary(Base::BinaryReader& reader);
std::map<std::string, int32_t> ReadStringInt32Dictionary(Base::BinaryReader& reader);
std::map<std::string, std::string> ReadStringStringDictionary(Base::BinaryReader& reader);
std::map<int32_t, std::string> ReadInt32StringDictionary(Base::BinaryReader& reader);

// Converts a command list to the Base64 text of its gzip-compressed bytes.
std::string ToBase64(const std::vector<LevelCommand>& commands);
std::vector<LevelCommand> LevelCommandListFromBase64(std::string_view text);

// Packs all data of a recording except its commands: everything from which the level was created. Fields are stored by
// name, so that new rules can be added later.
Base::Bytes PackOrigin(const ReplayData& recording);
ReplayData UnpackOrigin(std::span<const uint8_t> bytes);

// Converts a server's time stamp of 8 big-endian bytes.
DateTime MySQLTimeStampToDateTime(std::span<const uint8_t> bytes);

}  // namespace Gushmere
