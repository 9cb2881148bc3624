/*
 * Reads damaged versions of valid level records and writes back whatever is accepted. The entry
 * point picks a sample and its reader, and ReadDamaged writes the sample, damages the bytes, reads
 * them and writes the result. A Base::BinaryError counts as a refusal, whereas another exception
 * escapes and ends the run as a finding.
 */
#include "core/level/BinaryRecords.hpp"
#include "tests/fuzz/Damage.hpp"

namespace {

using namespace Gushmere;

template <typename Record>
Base::Bytes Bytes(const Record& record) {
    Base::BinaryWriter writer;
    Write(writer, record);
    return writer.Take();
}

template <typename Record, typename Reader>
void ReadDamaged(const Record& sound, const Reader& read, const uint8_t* data, size_t size) {
    const Base::Bytes bytes = Testing::Damage(Bytes(sound), data, size);
    Base::BinaryReader reader(bytes);
    (void)Bytes(read(reader));
}

}  // namespace

// Tests level records from saves and messages. The first byte chooses the type of record. Everything that can be read
// must also be writable.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const LevelStats stats(LevelConfig{}, 2);
    static const std::vector<LevelCommand> commands{{5, CommandIDs::BUYRIG, -1, {Fix32(2)}},
                                                    {9, CommandIDs::CHEATMONEY, 1, {}}};
    if (size == 0) return 0;
    // One byte carries two choices. For example, 10 gives kind 2 and version 1, and versions range
    // from 0 to 31. Only kind 2 uses the version.
    const int kind = data[0] % 8;
    const int version = data[0] / 8;
    // The next byte is Damage's own first byte. If nothing is left, Damage returns an empty
    // record, not the sample.
    ++data, --size;
    try {
        switch (kind) {
            case 0:
                ReadDamaged(stats, ReadLevelStats, data, size);
                break;
            case 1:
                ReadDamaged(commands, ReadLevelCommandArray, data, size);
                break;
            case 2:
                // The sample is written the same way for all versions, so the reader also meets
                // bytes that don't fit the version it was told.
                ReadDamaged(
                    LevelGenInput::SampleInput(5), [&](auto& reader) { return ReadLevelGenInput(reader, version); },
                    data, size);
                break;
            case 3:
                ReadDamaged(DeepModeLevelGenInput{}, ReadDeepModeLevelGenInput, data, size);
                break;
            case 4:
                ReadDamaged(TenantLevelInput{}, ReadTenantLevelInput, data, size);
                break;
            case 5:
                ReadDamaged(std::vector<std::string>{"urn", "vase"}, ReadStringArray, data, size);
                break;
            case 6:
                ReadDamaged(std::vector<std::vector<Fix64>>{{Fix64(1)}, {}}, ReadFix64ArrayJagged, data, size);
                break;
            case 7:
                ReadDamaged(std::vector<bool>{true, false}, ReadBooleanArray, data, size);
                break;
        }
    } catch (const Base::BinaryError&) {
    }
    return 0;
}
