#pragma once
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Binary.hpp"
#include "core/level/DateTime.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelStats.hpp"
#include "core/maths/GamePosition.hpp"

// Stores level records as bytes, for saves and for the servers' protocol. Write is overloaded for every type; readers
// are named Read plus the type. Readers throw Base::BinaryError if data ends early or a count exceeds the remaining
// data.
namespace Gushmere {

inline void Write(Base::BinaryWriter& writer, Fix32 value) { writer.Int32(value.m_rawValue); }
inline void Write(Base::BinaryWriter& writer, Fix64 value) { writer.Int64(value.m_rawValue); }
void Write(Base::BinaryWriter& writer, GamePosition value);
void Write(Base::BinaryWriter& writer, DateTime value);
void Write(Base::BinaryWriter& writer, const LevelCommand& value);
void Write(Base::BinaryWriter& writer, const LevelStats& value);
void Write(Base::BinaryWriter& writer, const LevelGenInput& value);
void Write(Base::BinaryWriter& writer, const DeepModeLevelGenInput& value);
void Write(Base::BinaryWriter& writer, const TenantLevelInput& value);

void Write(Base::BinaryWriter& writer, const std::vector<int32_t>& list);
void Write(Base::BinaryWriter& writer, const std::vector<Fix32>& list);
void Write(Base::BinaryWriter& writer, const std::vector<Fix64>& list);
void Write(Base::BinaryWriter& writer, const std::vector<bool>& list);
void Write(Base::BinaryWriter& writer, const std::vector<std::string>& list);
void Write(Base::BinaryWriter& writer, const std::vector<std::vector<Fix32>>& list);
void Write(Base::BinaryWriter& writer, const std::vector<std::vector<Fix64>>& list);
void Write(Base::BinaryWriter& writer, const std::vector<LevelCommand>& list);

// Writes the number of entries and, unless the dictionary is empty, a list of its keys and a list of its values.
void Write(Base::BinaryWriter& writer, const std::map<std::string, bool>& dictionary);
void Write(Base::BinaryWriter& writer, const std::map<std::string, int32_t>& dictionary);
void Write(Base::BinaryWriter& writer, const std::map<std::string, std::string>& dictionary);
void Write(Base::BinaryWriter& writer, const std::map<int32_t, std::string>& dictionary);

inline Fix32 ReadFix32(Base::BinaryReader& reader) { return Fix32::FromRaw(reader.Int32()); }
inline Fix64 ReadFix64(Base::BinaryReader& reader) { return Fix64::FromRaw(reader.Int64()); }
GamePosition ReadGamePosition(Base::BinaryReader& reader);
DateTime ReadDateTime(Base::BinaryReader& reader);
LevelCommand ReadLevelCommand(Base::BinaryReader& reader);
LevelStats ReadLevelStats(Base::BinaryReader& reader);
// The input has no version number of its own, so pass that of the surrounding record.
LevelGenInput ReadLevelGenInput(Base::BinaryReader& reader, int version);
DeepModeLevelGenInput ReadDeepModeLevelGenInput(Base::BinaryReader& reader);
TenantLevelInput ReadTenantLevelInput(Base::BinaryReader& reader);

std::vector<int32_t> ReadInt32Array(Base::BinaryReader& reader);
std::vector<Fix32> ReadFix32Array(Base::BinaryReader& reader);
std::vector<Fix64> ReadFix64Array(Base::BinaryReader& reader);
std::vector<bool> ReadBooleanArray(Base::BinaryReader& reader);
std::vector<std::string> ReadStringArray(Base::BinaryReader& reader);
std::vector<std::vector<Fix32>> ReadFix32ArrayJagged(Base::BinaryReader& reader);
std::vector<std::vector<Fix64>> ReadFix64ArrayJagged(Base::BinaryReader& reader);
std::vector<LevelCommand> ReadLevelCommandArray(Base::BinaryReader& reader);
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
