#include "base/Binary.hpp"
#include "base/Log.hpp"
#include "core/level/CommandTable.hpp"
#include "core/level/Replay.hpp"
#include "tests/core/level/Fixture.hpp"

namespace {

using namespace Gushmere;

std::vector<std::shared_ptr<const ReplayData>> ReadLevels() {
    std::vector<std::shared_ptr<const ReplayData>> levels;
    for (const char* name : {"classic", "deep"}) {
        auto level = std::make_shared<ReplayData>(Testing::Recordings(name).front().ReplayData);
        level->Commands.clear();
        level->Configuration.StartingRigCount = 20;  // so that most commands find a rig and can succeed
        levels.push_back(std::move(level));
    }
    return levels;
}

// Returns a random number, usually one that is plausible as a position or an amount.
Fix32 Number(Base::BinaryReader& reader) {
    const uint8_t kind = reader.Byte();
    if (kind < 200) return Fix32::FromRaw((static_cast<int8_t>(reader.Byte()) * 4) << 16);
    if (kind < 240) return Fix32(static_cast<int>(reader.Byte()));
    return Fix32::FromRaw(reader.Int32());
}

std::vector<LevelCommand> ReadCommands(Base::BinaryReader& reader) {
    std::vector<LevelCommand> commands{{0, CommandIDs::CHEATMONEY, -1, {Fix32(30000)}}};
    int age = 0;
    while (reader.Left() > 12) {
        const uint8_t row = reader.Byte();
        LevelCommand command;
        command.CommandID = row < CommandTable().size() ? CommandTable()[row].ID : CommandIDs::BUYPIPE;
        command.Age = age += reader.Byte() % 8;
        command.ObjectIndex = static_cast<int8_t>(reader.Byte());
        for (int i = 0; i < 3 && reader.Left() > 5; ++i) command.Arguments.push_back(Number(reader));
        commands.push_back(std::move(command));
    }
    return commands;
}

}  // namespace

// Plays whole levels with arbitrary commands. The level must either refuse each command or continue.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto levels = ReadLevels();
    static const bool quiet = (Base::ConfigureLogging([](auto, std::string_view) {}, Base::LogLevel::Off), true);
    if (!quiet || size == 0) return 0;
    Base::BinaryReader reader({data + 1, size - 1});
    const auto recording = std::make_shared<ReplayData>(*levels[data[0] % levels.size()]);
    recording->Commands = ReadCommands(reader);
    const auto replay = Replay::FromData(recording, 2000);
    // A refused command would normally end the replay. Here, the replay continues with the next command.
    const int lastTick = recording->Commands.back().Age + 20;
    for (int tries = 0; replay->Age() < lastTick && !replay->Level().Data().Done && tries < 10000; ++tries) {
        try {
            replay->DoReplayTick();
        } catch (const std::exception&) {
        }
    }
    return 0;
}
