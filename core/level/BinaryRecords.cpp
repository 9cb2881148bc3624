/*
 * Turns level records, commands and dictionaries into bytes and back. A record's layout names its
 * fields in storage order together with the version that introduced each one, while commands and
 * dates have handwritten forms. Command lists and recording origins are also compressed with gzip,
 * the former as Base64 text. Damaged input is reported as BinaryError where the checks here find
 * it.
 */
#include "core/level/BinaryRecords.hpp"

#include "core/records/Json.hpp"

namespace Gushmere {
using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

// The number passed with each field is the version from which it is stored. Data of version 2
// therefore contains WaterDepletedBonus but no petrol prices. The order of the calls is the order
// of the bytes, so moving a line makes existing data unreadable.
template <>
struct Stored::Layout<LevelStats> {
    static constexpr int Newest = 3;
    static constexpr const char* Name = "LevelStats";

    template <class Self, class Field>
    static void Visit(Self& stats, Field&& field) {
        field(1, stats.LastDayStatsTracked);
        field(1, stats.Finalized);
        field(1, stats.Debt);
        field(1, stats.Interest);
        field(1, stats.SpillageFine);
        field(1, stats.StartingMoney);
        // Bonuses come from a shared field list without versions, so the later addition is
        // recognised by its name. If the field were renamed without changing this text, it would
        // count as version 1 and shift everything after it in older data.
        LevelBonuses::Fields(stats, [&](const char* name, auto& bonus) {
            field(std::string_view(name) == "WaterDepletedBonus" ? 2 : 1, bonus);
        });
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
};

// This layout has no Newest of its own. Its numbers refer to the version of the surrounding
// record: at version 3, WaterSupply and HardRockAmount are absent, and at version 4 both are
// present.
template <>
struct Stored::Layout<LevelGenInput> {
    template <class Self, class Field>
    static void Visit(Self& input, Field&& field) {
        field(1, input.Seed);
        field(1, input.Empty);
        field(1, input.StartingMoney);
        field(1, input.OilSupply);
        field(1, input.GasSupply);
        field(4, input.WaterSupply);
        field(1, input.RockAmount);
        field(4, input.HardRockAmount);
        field(1, input.LavaAmount);
        field(1, input.HasDiamond);
        field(1, input.BonusOilWell);
        field(1, input.Province);
    }
};

GUSHMERE_STORED_LAYOUT(DeepModeLevelGenInput, Seed, StartingMoney, RockSupplyPerCheckpoint, WaterSupplyPerCheckpoint,
                       Province)

GUSHMERE_STORED_LAYOUT(TenantLevelInput, OwnedDynamites)

void Stored::Form<LevelCommand>::Put(BinaryWriter& writer, const LevelCommand& command, int) {
    // The number of arguments is stored in one byte. Without this check, 256 would be written as
    // 0, and the arguments would then be read as the next command. Checking first also means that
    // a rejected command writes nothing.
    if (command.Arguments.size() > 255) throw BinaryError("A command carries at most 255 arguments.");
    writer.Int32(command.Age);
    writer.UInt16(static_cast<uint16_t>(command.CommandID));
    writer.Int32(command.ObjectIndex);
    writer.Byte(static_cast<uint8_t>(command.Arguments.size()));
    for (const Fix32 argument : command.Arguments) Write(writer, argument);
}

void Stored::Form<LevelCommand>::Get(BinaryReader& reader, LevelCommand& command, int) {
    command.Age = reader.Int32();
    command.CommandID = static_cast<CommandIDs>(reader.UInt16());
    command.ObjectIndex = reader.Int32();
    // The count is a single byte, so even damaged data can't ask for more than 255 arguments.
    command.Arguments.resize(reader.Byte());
    for (Fix32& argument : command.Arguments) argument = ReadFix32(reader);
}

void Stored::Form<DateTime>::Get(BinaryReader& reader, DateTime& value, int) {
    value.Ticks = reader.Int64();
    // Both ends of the range, 0 and MaxTicks, are valid dates.
    if (value.Ticks < 0 || value.Ticks > DateTime::MaxTicks) throw BinaryError("A date outside the calendar.");
}

// The header declares these forms as extern templates, so other sources rely on the instances made
// here. They must follow the layouts above, which they use.
template struct Stored::Form<LevelStats>;
template struct Stored::Form<LevelGenInput>;
template struct Stored::Form<DeepModeLevelGenInput>;
template struct Stored::Form<TenantLevelInput>;
template struct Stored::ListForm<std::vector<LevelCommand>>;

namespace {

// A map is sorted by key, so dictionaries with the same content give the same bytes, whatever the
// order of insertion. Keys and values are stored as two separate lists, and a key belongs to the
// value at the same position.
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
std::map<Key, Value> ReadDictionary(BinaryReader& reader) {
    std::map<Key, Value> dictionary;
    // Nothing follows a count of zero. Reading the lists anyway would consume bytes of whatever
    // comes next.
    if (reader.Count(2) == 0) return dictionary;
    const auto keys = Stored::Read<std::vector<Key>>(reader);
    const auto values = Stored::Read<std::vector<Value>>(reader);
    if (keys.size() != values.size()) throw BinaryError("Dictionary does not have same amount of keys and values");
    for (size_t i = 0; i < keys.size(); ++i) {
        // emplace keeps the first entry and returns false for a repeated key, which would
        // otherwise lose a value unnoticed.
        if (!dictionary.emplace(keys[i], values[i]).second) throw BinaryError("A dictionary repeats a key.");
    }
    return dictionary;
}

}  // namespace

void Write(BinaryWriter& writer, const std::map<std::string, bool>& value) { WriteDictionary(writer, value); }
void Write(BinaryWriter& writer, const std::map<std::string, int32_t>& value) { WriteDictionary(writer, value); }
void Write(BinaryWriter& writer, const std::map<std::string, std::string>& value) { WriteDictionary(writer, value); }
void Write(BinaryWriter& writer, const std::map<int32_t, std::string>& value) { WriteDictionary(writer, value); }

std::map<std::string, bool> ReadStringBoolDictionary(BinaryReader& reader) {
    return ReadDictionary<std::string, bool>(reader);
}
std::map<std::string, int32_t> ReadStringInt32Dictionary(BinaryReader& reader) {
    return ReadDictionary<std::string, int32_t>(reader);
}
std::map<std::string, std::string> ReadStringStringDictionary(BinaryReader& reader) {
    return ReadDictionary<std::string, std::string>(reader);
}
std::map<int32_t, std::string> ReadInt32StringDictionary(BinaryReader& reader) {
    return ReadDictionary<int32_t, std::string>(reader);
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
    // Bytes left over after the list mean that the text holds something other than one command
    // list, so the commands read so far are discarded.
    if (!reader.AtEnd()) throw BinaryError("Did not reach end of stream after reading cloudsave.");
    return commands;
}

// Works on a copy, so the recording keeps its commands. LastTick is reset along with them because
// it too depends on how far the level was played: two recordings that differ only in these fields
// give the same JSON. UnpackOrigin therefore returns a recording without commands.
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
        // Translates the error so that callers need to handle only BinaryError for malformed JSON
        // too.
        throw BinaryError(error.what());
    }
}

DateTime MySQLTimeStampToDateTime(std::span<const uint8_t> bytes) {
    // Must come before the copy below, which would otherwise read past the front of a shorter
    // span.
    if (bytes.size() < 8) throw BinaryError("A time stamp has 8 bytes.");
    // Only the last 8 bytes are used, because a time stamp has no more.
    std::vector<uint8_t> reversed(bytes.rbegin(), bytes.rbegin() + 8);
    // The reader expects the lowest byte first, hence the reversal. For example, 00 00 00 00 00 00
    // 01 02 becomes 02 01 00 00 00 00 00 00 and gives 258 ticks. ReadDateTime then checks the
    // range.
    BinaryReader reader(reversed);
    return ReadDateTime(reader);
}

}  // namespace Gushmere
