#include "core/level/BinaryRecords.hpp"

#include <algorithm>

#include "core/records/Json.hpp"

namespace Gushmere {
namespace {

using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

constexpr int32_t StatsVersion = 3;
constexpr size_t LeastCommandBytes = 4 + 2 + 4 + 1;

template <class Items, class WriteItem>
void WriteList(BinaryWriter& writer, const Items& items, WriteItem writeItem) {
    writer.Int32(static_cast<int32_t>(items.size()));
    for (const auto& item : items) writeItem(item);
}

template <class Item, class ReadItem>
std::vector<Item> ReadList(BinaryReader& reader, size_t leastBytes, ReadItem readItem) {
    const size_t count = reader.Count(leastBytes);
    std::vector<Item> items;
    items.reserve(count);
    for (size_t i = 0; i < count; ++i) items.push_back(readItem());
    return items;
}

template <class Key, class Value>
void WriteDictionary(BinaryWriter& writer, const std::map<Key, Value>& dictionary) {
    writer.Int32(static_cast<int32_t>(dictionary.size()));
    if (dictionary.empty()) return;
    std::vector<Key> keys;
    std::vector<Value> values;
    for (const auto& [key, value] : dictionary) {
        keys.push_back(key);
        values.push_back(value);
    }
    Write(writer, keys);
    Write(writer, values);
}

template <class Key, class Value>
std::map<Key, Value> ReadDictionary(BinaryReader& reader, std::vector<Key> (*readKeys)(BinaryReader&),
                                    std::vector<Value> (*readValues)(BinaryReader&)) {
    std::map<Key, Value> dictionary;
    if (reader.Count(2) == 0) return dictionary;
    const std::vector<Key> keys = readKeys(reader);
    const std::vector<Value> values = readValues(reader);
    if (keys.size() != values.size()) throw BinaryError("Dictionary does not have same amount of keys and values");
    for (size_t i = 0; i < keys.size(); ++i) {
        if (!dictionary.emplace(keys[i], values[i]).second) throw BinaryError("A dictionary repeats a key.");
    }
    return dictionary;
}

DateTime CheckedDate(int64_t ticks) {
    if (ticks < 0 || ticks > DateTime::MaxTicks) throw BinaryError("A date outside the calendar.");
    return {ticks};
}

// The statistics record in stored order, once for the writer and once for the reader of every version. The visitor is
// told which version brought a field.
template <class Stats, class Visitor>
void VisitStats(Stats& stats, Visitor&& field) {
    field(1, stats.LastDayStatsTracked);
    field(1, stats.Finalized);
    field(1, stats.Debt);
    field(1, stats.Interest);
    field(1, stats.SpillageFine);
    field(1, stats.StartingMoney);
    field(1, stats.LandLeasePayback);
    field(1, stats.EarlyWithdrawalBonus);
    field(1, stats.OilDepletedBonus);
    field(1, stats.GasDepletedBonus);
    field(2, stats.WaterDepletedBonus);
    field(1, stats.NoSpillageBonus);
    field(1, stats.AllOilSoldBonus);
    LevelExpenses::Fields(stats, [&](const char* name, auto& spent) {
        field(std::string_view(name) == "SpentOnRefineryConversion" ? 2 : 1, spent);
    });
    field(1, stats.DayOilCompanyPrices);
    field(3, stats.DayPetrolCompanyPrices);
    field(1, stats.DayCompanyPriceBoost);
    field(1, stats.DayCompanyGas);
    field(1, stats.DaySpillage);
    field(1, stats.DayOilSupply);
    field(3, stats.DayPetrolSupply);
    field(1, stats.DayMoney);
    field(1, stats.DayEarnings);
    field(1, stats.DaySpendings);
    field(1, stats.DayProfit);
    field(1, stats.EarnedFromOilCompany);
    field(3, stats.EarnedFromPetrolCompany);
    field(1, stats.OilSoldToCompany);
    field(3, stats.PetrolSoldToCompany);
    field(1, stats.DealWithCompany);
    field(1, stats.FoundArtifact);
    field(1, stats.FoundDiamond);
    field(1, stats.TotalGasToCompanies);
    field(1, stats.BestBoostedPrice);
    field(1, stats.TotalSpendings);
    field(1, stats.FogUncoverFraction);
}

void Write(BinaryWriter& writer, int32_t value) { writer.Int32(value); }
void Write(BinaryWriter& writer, bool value) { writer.Bool(value); }
void Write(BinaryWriter& writer, const std::string& value) { writer.String(value); }

void Read(BinaryReader& reader, int32_t& value) { value = reader.Int32(); }
void Read(BinaryReader& reader, bool& value) { value = reader.Bool(); }
void Read(BinaryReader& reader, std::string& value) { value = reader.String(); }
void Read(BinaryReader& reader, Fix32& value) { value = ReadFix32(reader); }
void Read(BinaryReader& reader, Fix64& value) { value = ReadFix64(reader); }
void Read(BinaryReader& reader, std::vector<Fix64>& value) { value = ReadFix64Array(reader); }
void Read(BinaryReader& reader, std::vector<std::vector<Fix32>>& value) { value = ReadFix32ArrayJagged(reader); }
void Read(BinaryReader& reader, std::vector<std::vector<Fix64>>& value) { value = ReadFix64ArrayJagged(reader); }

}  // namespace

void Write(BinaryWriter& writer, GamePosition value) {
    Write(writer, value.I);
    Write(writer, value.J);
}

void Write(BinaryWriter& writer, DateTime value) { writer.Int64(value.Ticks); }

void Write(BinaryWriter& writer, const LevelCommand& value) {
    if (value.Arguments.size() > 255) throw BinaryError("A command carries at most 255 arguments.");
    writer.Int32(value.Age);
    writer.UInt16(static_cast<uint16_t>(value.CommandID));
    writer.Int32(value.ObjectIndex);
    writer.Byte(static_cast<uint8_t>(value.Arguments.size()));
    for (const Fix32 argument : value.Arguments) Write(writer, argument);
}

void Write(BinaryWriter& writer, const LevelStats& value) {
    writer.Int32(StatsVersion);
    VisitStats(value, [&](int, const auto& field) { Write(writer, field); });
}

void Write(BinaryWriter& writer, const LevelGenInput& value) {
    writer.UInt64(value.Seed);
    writer.Bool(value.Empty);
    writer.Int32(value.StartingMoney);
    writer.Int32(value.OilSupply);
    writer.Int32(value.GasSupply);
    writer.Int32(value.WaterSupply);
    writer.Int32(value.RockAmount);
    writer.Int32(value.HardRockAmount);
    writer.Int32(value.LavaAmount);
    writer.Bool(value.HasDiamond);
    writer.Bool(value.BonusOilWell);
    writer.String(value.Province);
}

void Write(BinaryWriter& writer, const DeepModeLevelGenInput& value) {
    writer.UInt64(value.Seed);
    writer.Int32(value.StartingMoney);
    writer.Int32(value.RockSupplyPerCheckpoint);
    writer.Int32(value.WaterSupplyPerCheckpoint);
    writer.String(value.Province);
}

void Write(BinaryWriter& writer, const TenantLevelInput& value) { writer.Int32(value.OwnedDynamites); }

void Write(BinaryWriter& writer, const std::vector<int32_t>& list) {
    WriteList(writer, list, [&](int32_t item) { writer.Int32(item); });
}
void Write(BinaryWriter& writer, const std::vector<Fix32>& list) {
    WriteList(writer, list, [&](Fix32 item) { Write(writer, item); });
}
void Write(BinaryWriter& writer, const std::vector<Fix64>& list) {
    WriteList(writer, list, [&](Fix64 item) { Write(writer, item); });
}
void Write(BinaryWriter& writer, const std::vector<bool>& list) {
    WriteList(writer, list, [&](bool item) { writer.Bool(item); });
}
void Write(BinaryWriter& writer, const std::vector<std::string>& list) {
    WriteList(writer, list, [&](const std::string& item) { writer.String(item); });
}
void Write(BinaryWriter& writer, const std::vector<std::vector<Fix32>>& list) {
    WriteList(writer, list, [&](const std::vector<Fix32>& inner) { Write(writer, inner); });
}
void Write(BinaryWriter& writer, const std::vector<std::vector<Fix64>>& list) {
    WriteList(writer, list, [&](const std::vector<Fix64>& inner) { Write(writer, inner); });
}
void Write(BinaryWriter& writer, const std::vector<LevelCommand>& list) {
    WriteList(writer, list, [&](const LevelCommand& item) { Write(writer, item); });
}

GamePosition ReadGamePosition(BinaryReader& reader) {
    const Fix32 i = ReadFix32(reader);
    return {i, ReadFix32(reader)};
}

DateTime ReadDateTime(BinaryReader& reader) { return CheckedDate(reader.Int64()); }

LevelCommand ReadLevelCommand(BinaryReader& reader) {
    LevelCommand command;
    command.Age = reader.Int32();
    command.CommandID = static_cast<CommandIDs>(reader.UInt16());
    command.ObjectIndex = reader.Int32();
    command.Arguments.resize(reader.Byte());
    for (Fix32& argument : command.Arguments) argument = ReadFix32(reader);
    return command;
}

LevelStats ReadLevelStats(BinaryReader& reader) {
    const int32_t version = reader.Version("LevelStats", StatsVersion);
    LevelStats stats;
    VisitStats(stats, [&](int since, auto& field) {
        if (version >= since) Read(reader, field);
    });
    return stats;
}

LevelGenInput ReadLevelGenInput(BinaryReader& reader, int version) {
    const bool hasWaterAndHardRock = version > 3;
    LevelGenInput input;
    input.Seed = reader.UInt64();
    input.Empty = reader.Bool();
    input.StartingMoney = reader.Int32();
    input.OilSupply = reader.Int32();
    input.GasSupply = reader.Int32();
    if (hasWaterAndHardRock) input.WaterSupply = reader.Int32();
    input.RockAmount = reader.Int32();
    if (hasWaterAndHardRock) input.HardRockAmount = reader.Int32();
    input.LavaAmount = reader.Int32();
    input.HasDiamond = reader.Bool();
    input.BonusOilWell = reader.Bool();
    input.Province = reader.String();
    return input;
}

DeepModeLevelGenInput ReadDeepModeLevelGenInput(BinaryReader& reader) {
    DeepModeLevelGenInput input;
    input.Seed = reader.UInt64();
    input.StartingMoney = reader.Int32();
    input.RockSupplyPerCheckpoint = reader.Int32();
    input.WaterSupplyPerCheckpoint = reader.Int32();
    input.Province = reader.String();
    return input;
}

TenantLevelInput ReadTenantLevelInput(BinaryReader& reader) { return {reader.Int32()}; }

std::vector<int32_t> ReadInt32Array(BinaryReader& reader) {
    return ReadList<int32_t>(reader, 4, [&] { return reader.Int32(); });
}
std::vector<Fix32> ReadFix32Array(BinaryReader& reader) {
    return ReadList<Fix32>(reader, 4, [&] { return ReadFix32(reader); });
}
std::vector<Fix64> ReadFix64Array(BinaryReader& reader) {
    return ReadList<Fix64>(reader, 8, [&] { return ReadFix64(reader); });
}
std::vector<bool> ReadBooleanArray(BinaryReader& reader) {
    return ReadList<bool>(reader, 1, [&] { return reader.Bool(); });
}
std::vector<std::string> ReadStringArray(BinaryReader& reader) {
    return ReadList<std::string>(reader, 1, [&] { return reader.String(); });
}
std::vector<std::vector<Fix32>> ReadFix32ArrayJagged(BinaryReader& reader) {
    return ReadList<std::vector<Fix32>>(reader, 4, [&] { return ReadFix32Array(reader); });
}
std::vector<std::vector<Fix64>> ReadFix64ArrayJagged(BinaryReader& reader) {
    return ReadList<std::vector<Fix64>>(reader, 4, [&] { return ReadFix64Array(reader); });
}
std::vector<LevelCommand> ReadLevelCommandArray(BinaryReader& reader) {
    return ReadList<LevelCommand>(reader, LeastCommandBytes, [&] { return ReadLevelCommand(reader); });
}

void Write(BinaryWriter& writer, const std::map<std::string, bool>& value) { WriteDictionary(writer, value); }
void Write(BinaryWriter& writer, const std::map<std::string, int32_t>& value) { WriteDictionary(writer, value); }
void Write(BinaryWriter& writer, const std::map<std::string, std::string>& value) { WriteDictionary(writer, value); }
void Write(BinaryWriter& writer, const std::map<int32_t, std::string>& value) { WriteDictionary(writer, value); }

std::map<std::string, bool> ReadStringBoolDictionary(BinaryReader& reader) {
    return ReadDictionary(reader, ReadStringArray, ReadBooleanArray);
}
std::map<std::string, int32_t> ReadStringInt32Dictionary(BinaryReader& reader) {
    return ReadDictionary(reader, ReadStringArray, ReadInt32Array);
}
std::map<std::string, std::string> ReadStringStringDictionary(BinaryReader& reader) {
    return ReadDictionary(reader, ReadStringArray, ReadStringArray);
}
std::map<int32_t, std::string> ReadInt32StringDictionary(BinaryReader& reader) {
    return ReadDictionary(reader, ReadInt32Array, ReadStringArray);
}

std::string ToBase64(const std::vector<LevelCommand>& commands) {
    BinaryWriter writer;
    Write(writer, commands);
    return Base::ToBase64(Base::GzipCompress(writer.Data()));
}

std::vector<LevelCommand> LevelCommandListFromBase64(std::string_view text) {
    const Base::Bytes bytes = Base::GzipDecompress(Base::FromBase64(text));
    BinaryReader reader(bytes);
    std::vector<LevelCommand> commands = ReadLevelCommandArray(reader);
    if (!reader.AtEnd()) throw BinaryError("Did not reach end of stream after reading cloudsave.");
    return commands;
}

Base::Bytes PackOrigin(const ReplayData& recording) {
    ReplayData origin = recording;
    origin.Commands.clear();
    origin.LastTick = 0;
    const std::string text = ToJson(origin);
    return Base::GzipCompress({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

ReplayData UnpackOrigin(std::span<const uint8_t> bytes) {
    const Base::Bytes text = Base::GzipDecompress(bytes);
    try {
        return FromJson<ReplayData>({reinterpret_cast<const char*>(text.data()), text.size()});
    } catch (const JsonError& error) {
        throw BinaryError(error.what());
    }
}

DateTime MySQLTimeStampToDateTime(std::span<const uint8_t> bytes) {
    if (bytes.size() < 8) throw BinaryError("A time stamp has 8 bytes.");
    // Longer stamps end in the bytes that count.
    std::vector<uint8_t> reversed(bytes.rbegin(), bytes.rbegin() + 8);
    BinaryReader reader(reversed);
    return CheckedDate(reader.Int64());
}

}  // namespace Gushmere
