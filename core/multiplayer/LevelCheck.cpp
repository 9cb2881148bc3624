#include "core/multiplayer/LevelCheck.hpp"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

#include "base/Log.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/CommandTable.hpp"
#include "core/level/Replay.hpp"
#include "core/multiplayer/MpPlayer.hpp"
#include "core/records/Json.hpp"

namespace Gushmere::Multiplayer {
namespace {

constexpr size_t LongestSubmission = 10'000'000;  // in characters
// A year lasts 330 seconds, and nobody can give thirty commands per second. Even a busy year has only about 400
// commands.
constexpr int32_t MostCommands = 330 * 30;
constexpr size_t MostCommandBytes = 27;  // the size of a command with four arguments, the maximum

constexpr Base::Log ReplayLogger("ReplayLogging");

// Returns a time stamp for file names. Its numbers have no leading zeros, as the tools that read these names expect.
std::string Stamp() {
    using namespace std::chrono;
    const auto now = floor<seconds>(system_clock::now());
    const auto day = floor<days>(now);
    const year_month_day date{day};
    const hh_mm_ss time{now - day};
    return fmt::format("{}{}{}_{}{}{}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                       static_cast<unsigned>(date.day()), time.hours().count(), time.minutes().count(),
                       time.seconds().count());
}

void WriteFile(const std::filesystem::path& path, const std::string& text) {
    std::ofstream file(path, std::ios::binary);
    file.exceptions(std::ios::failbit | std::ios::badbit);
    file << text;
    file.close();
}

}  // namespace

std::shared_ptr<ReplayData> OnlineRecording(const LevelConfig& rules, const LevelGenInput& input,
                                            std::vector<LevelCommand> commands, int replayVersion) {
    auto recording = std::make_shared<ReplayData>();
    recording->GenInput = input;
    recording->GenConfig = LevelGenConfig::Classic();
    recording->Configuration = rules;
    recording->Commands = std::move(commands);
    recording->TenantLevelInput = TenantLevelInput{};
    recording->ReplayVersion = replayVersion;
    return recording;
}

LevelCheck LevelCheck::ForSingleLevel(const LevelConfig& rules, const LevelGenInput& input, TenantLevelInput brought,
                                      const std::string& replayCommandsBase64, int replayVersion) {
    LevelCheck check;
    check.rules = rules;
    check.input = input;
    check.brought = brought;
    check.submission.ReplayCommandsBase64 = replayCommandsBase64;
    check.submission.ReplayVersion = check.replayVersion = replayVersion;
    return check;
}

LevelCheck LevelCheck::ForSingleLevel(const LevelConfig& rules, const DeepModeLevelGenInput& input,
                                      TenantLevelInput brought, const std::string& replayCommandsBase64,
                                      int replayVersion) {
    LevelCheck check = ForSingleLevel(rules, LevelGenInput(), brought, replayCommandsBase64, replayVersion);
    check.deepInput = input;
    return check;
}

std::vector<LevelCommand> LevelCheck::Unpack(const std::string& replayCommandsBase64) {
    constexpr size_t CountBytes = 4;
    const Base::Bytes bytes =
        Base::GzipDecompress(Base::FromBase64(replayCommandsBase64), CountBytes + MostCommands * MostCommandBytes);
    if (Base::BinaryReader(bytes).Int32() > MostCommands)
        throw Base::BinaryError("The recording has too many commands for a year.");
    Base::BinaryReader reader(bytes);
    std::vector<LevelCommand> commands = ReadLevelCommandArray(reader);
    if (!reader.AtEnd()) throw Base::BinaryError("The recording contains data after its last command.");
    return commands;
}

void LevelCheck::Run(const std::string& onErrorSavePath, const std::function<bool()>& isTooLong) {
    try {
        if (!ReadCommands()) return;
        Play(isTooLong);
        accepted = true;
    } catch (const std::exception& error) {
        ReplayLogger.Error(
            "Encountered an error while playing replay, not accepting it! PlayerID={},PlayerOccasion={}\n\n{}",
            playerID, occasion, error.what());
        SaveReplayOnError(submission, playerID, occasion, input, rules, onErrorSavePath);
    }
}

bool LevelCheck::ReadCommands() {
    if (submission.ReplayCommandsBase64.size() > LongestSubmission) {
        ReplayLogger.Error("Submitted replay is to long, not accepting it!");  // the misspelling is required
        return false;
    }
    const int version = submission.ReplayVersion;
    if (version != replayVersion && version != MpLevelReplay::EMPTY_SUBMISSION) {
        ReplayLogger.Error("Submitted replay follows the rules of version {}, not accepting it!", version);
        return false;
    }
    commands = Unpack(submission.ReplayCommandsBase64);
    const auto isPossible = [&](const LevelCommand& command) { return HasButton(rules, command.CommandID); };
    if (std::ranges::all_of(commands, isPossible)) return true;
    ReplayLogger.Error("Submitted replay has cheatmoney in it, not accepting it!");
    return false;
}

void LevelCheck::Play(const std::function<bool()>& isTooLong) {
    constexpr int TicksBetweenLooks = 64;
    const auto recording = OnlineRecording(rules, input, commands, replayVersion);
    recording->TenantLevelInput = brought;
    if (deepInput) {
        recording->DeepModeGenConfig = DeepModeLevelGenConfig::Classic();
        recording->DeepModeGenInput = deepInput;
    }
    const auto replay = Replay::FromData(recording, estatePrice);
    while (!replay->Level().Data().Done) {
        if (isTooLong && replay->Age() % TicksBetweenLooks == 0 && isTooLong()) {
            throw InvalidReplayActionException("The recording takes too long to play.");
        }
        replay->RequireEnd();
        replay->DoReplayTick();
    }
    const Level& level = replay->Level();
    if (deepInput) {
        profit = static_cast<int>(level.Data().Money.Double());
        depth = static_cast<int>(GetDepthReached(level.Data()));
        return;
    }
    profit = level.Stats->CalcMoneyEarned();
    readings = MpCampaignStats::ReadLevel(*replay);
    stats = *level.Stats;
}

void SaveReplayOnError(const Models::SubmitGameModel& replayData, int playerID, int occasion,
                       const LevelGenInput& genInput, const LevelConfig& config, const std::string& savePath) {
    if (savePath.find_first_not_of(" \t\r\n") == std::string::npos) {
        Base::Log("MpCampaign").Warn("[MpCampaign] OnErrorSavePath is not set, replay with error will not be saved.");
        return;
    }
    try {
        const std::filesystem::path folder = savePath;
        const std::string name = fmt::format("{}_{}_{}_{}.json", replayData.ReplayVersion, playerID, occasion, Stamp());
        std::filesystem::create_directories(folder);
        const std::filesystem::path replayFile = folder / ("replay_" + name);
        WriteFile(replayFile, ToJson(replayData));
        WriteFile(folder / ("config_" + name), ToJson(config));
        WriteFile(folder / ("input_" + name), ToJson(genInput));
        Base::Log("MpCampaign").Info("[MpCampaign] Wrote faulty replay data to '{}'", replayFile.string());
    } catch (const std::exception& error) {
        Base::Log("MpCampaign").Error("[MpCampaign] Could not save replay with error: {}", error.what());
    }
}

}  // namespace Gushmere::Multiplayer
