/*
 * Plays replays to their end or to a chosen tick and writes selected level states as JSON text
 * between plain label lines. Each run opens its file, writes what stays fixed and the state before
 * the first tick, then advances the replay and writes a state whenever the steps select the tick.
 * The profit follows at the end. An exception during play becomes a line in the file, while
 * failing to open or completely write the file is thrown to the caller.
 */
#include "core/level/LevelDump.hpp"

#include <fstream>
#include <iostream>
#include <stdexcept>

#include "core/level/Replay.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::ReplayDumper {
namespace {

struct DumpStyle {
    static constexpr bool Trim = true;
    static constexpr bool Answers = true;

    // Compares exact types, so a type that merely derives from or wraps a listed one doesn't
    // match.
    template <class T, class... Types>
    static constexpr bool OneOf = (std::is_same_v<T, Types> || ...);
    // Determines which types are left out of the recorded states. Rocks and lava, for example, are written only once,
    // before the first state.
    template <class T>
    static constexpr bool Skips =
        OneOf<T, std::vector<std::shared_ptr<RockWell>>, std::vector<LavaWell>, ObjectList<Well>, Ground, LevelConfig,
              std::optional<LevelGenConfig>, std::optional<LevelGenInput>>;
};

template <class T>
std::string Text(const T& value) {
    using nlohmann::ordered_json;
    // Indents by two spaces. Invalid UTF-8 is replaced, because the default error handler would
    // throw and cut the dump short.
    return JsonFields::Write<DumpStyle>(value).dump(2, ' ', false, ordered_json::error_handler_t::replace);
}

// The first match wins, so a type must be tested before its bases. Whatever matches none, such as
// the runtime_error for a stuck replay, is reported as "Exception".
const char* NameOf(const std::exception& error) {
    if (dynamic_cast<const CouldNotAffordException*>(&error)) return "CouldNotAffordException";
    if (dynamic_cast<const NotImplementedException*>(&error)) return "NotImplementedException";
    if (dynamic_cast<const InvalidReplayActionException*>(&error)) return "InvalidReplayActionException";
    if (dynamic_cast<const std::out_of_range*>(&error)) return "ArgumentOutOfRangeException";
    if (dynamic_cast<const std::invalid_argument*>(&error)) return "ArgumentException";
    return "Exception";
}

void WriteFailure(std::ostream& file, const std::exception& error) {
    file << "Replay failed: " << NameOf(error) << ": " << error.what() << '\n';
}

void WriteState(std::ostream& file, const LevelData& data) {
    file << "Current replay tick: " << data.CurrentTick << '\n' << StateText(data) << '\n';
}

// Writes nothing if the level is already done. An End of -1 means playing until the level is done.
void PlayAndWrite(std::ostream& file, Replay& replay, Steps steps) {
    const LevelData& data = replay.Level().Data();
    while (!data.Done) {
        const int previousTick = data.CurrentTick;
        if (steps.End == -1) replay.RequireEnd();
        replay.DoReplayTick();
        // Without progress in the tick count, neither exit condition might ever be met and the
        // loop could run forever.
        if (data.CurrentTick == previousTick) throw std::runtime_error("Replay not progressing");
        // The state in which the level finishes is written even if the steps don't select its
        // tick.
        if (steps.Includes(data.CurrentTick) || data.Done) WriteState(file, data);
        // Tested after writing, so the state at End is included if the steps select it.
        if (steps.End != -1 && data.CurrentTick >= steps.End) return;
    }
}

// Needs one of the two statistics objects: Stats is dereferenced unchecked when DeepModeStats is
// absent.
int Profit(Level& level) {
    return level.DeepModeStats ? level.DeepModeStats->CalcDeepModeReward(Fix32::Zero(), level)
                               : level.Stats->CalcMoneyEarned();
}

void RunEntry(std::ostream& file, const TestData& entry, Steps steps) {
    constexpr int estatePrice = 2000;
    // The replay gets its own copy of the recorded data, so playing it can't alter entry.
    const auto replay = Replay::FromData(std::make_shared<ReplayData>(entry.ReplayData), estatePrice);
    Level& level = replay->Level();
    // Rocks and lava are passed directly here because the states leave them out.
    file << "RockWells: " << Text(level.Data().RockWells) << '\n';
    file << "LavaWells: " << Text(level.Data().LavaWells) << '\n';
    WriteState(file, level.Data());
    PlayAndWrite(file, *replay, steps);
    file << (level.Stats ? Text(*level.Stats) : Text(*level.DeepModeStats)) << '\n';
    file << "profit: " << Profit(level) << '\n';
}

// Closes the file. This writes the remaining data, so a full disk is detected here at the latest.
void Close(std::ofstream& file, const std::string& name) {
    file.close();
    if (!file) throw std::runtime_error("Can't write all of " + name);
}

// Creates missing parent folders and replaces an existing file of the same name.
std::ofstream OpenFile(const std::filesystem::path& folder, const std::string& name) {
    std::filesystem::create_directories(folder);
    const std::filesystem::path path = folder / name;
    std::ofstream file(path);
    if (!file) throw std::runtime_error("Can't write " + path.string());
    std::cout << "[ReplayDumper] Writing dumps to " << path.string() << "." << std::endl;
    return file;
}

}  // namespace

bool Steps::Includes(int tick) const {
    // Size 0 selects no ticks, and returning here also avoids a remainder by zero.
    if (Size == 0) return false;
    // Start itself is excluded: with Start 5 and Size 3 the remainder is 2, which selects 8, 11,
    // 14 and so on. A Start of -1 selects multiples of Size; it needs its own case because -1 %
    // Size is negative for sizes above 1 and would match no tick.
    return tick > Start && tick % Size == (Start == -1 ? 0 : Start % Size);
}

std::string StateText(const LevelData& data) { return Text(data); }

void RunAndStore(const std::vector<TestData>& datas, const std::string& sourceName,
                 const std::filesystem::path& resultPath, const std::string& fileFlavor, Steps steps) {
    for (const TestData& entry : datas) {
        // Entries with equal player and occasion share a name, so the later one overwrites the
        // earlier.
        const std::string name = sourceName + "_" + fileFlavor + "_pid" + std::to_string(entry.PlayerID) + "_occ" +
                                 std::to_string(entry.Occasion) + ".json";
        std::ofstream file = OpenFile(resultPath, name);
        file << "PlayerID " << entry.PlayerID << ", Occasion " << entry.Occasion << '\n';
        // A failed replay ends only its own file, without statistics or profit, and the next entry
        // still runs. Opening and closing stay outside, so their errors stop the whole batch.
        try {
            RunEntry(file, entry, steps);
        } catch (const std::exception& error) {
            WriteFailure(file, error);
        }
        Close(file, name);
    }
}

// Continues from the replay's present state and leaves it advanced for the caller.
void RunAndStore(Replay& replay, const std::filesystem::path& resultPath, const std::string& fileName, Steps steps) {
    std::ofstream file = OpenFile(resultPath, fileName + ".json");
    Level& level = replay.Level();
    file << "replayVersion: " << level.ReplayVersion << '\n';
    file << "levelConfig: " << Text(level.Config()) << '\n';
    file << "input: " << (level.Data().SourceLevelGenInput ? Text(*level.Data().SourceLevelGenInput) : "null") << '\n';
    file << "commands: " << Text(level.Replay->Commands) << '\n';
    WriteState(file, level.Data());
    try {
        PlayAndWrite(file, replay, steps);
    } catch (const std::exception& error) {
        WriteFailure(file, error);
        // Shows how far the replay got, since the last written state may be many ticks older.
        file << "Current replay tick: " << level.Data().CurrentTick << '\n';
    }
    // Also written after a failure, and then gives the profit at the point where play stopped.
    file << "profit: " << Profit(level) << '\n';
    Close(file, fileName + ".json");
}

void RunAndStore(int replayVersion, const LevelConfig& levelConfig, const LevelGenConfig& genConfig,
                 const LevelGenInput& input, const std::vector<LevelCommand>& commands,
                 const std::optional<TenantLevelInput>& tenantLevelInput, int estateCost,
                 const std::filesystem::path& resultPath, const std::string& fileName, Steps steps) {
    // Built before the file is opened, so an exception from here reaches the caller and leaves no
    // file behind.
    const auto replay = Replay::FromCommands(replayVersion, levelConfig, genConfig, input, commands, tenantLevelInput,
                                             estateCost, false);
    RunAndStore(*replay, resultPath, fileName, steps);
}

}  // namespace Gushmere::ReplayDumper
