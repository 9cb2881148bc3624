#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/level/LevelCommand.hpp"
#include "core/level/LevelStats.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"
#include "core/multiplayer/PlayMessages.hpp"

namespace Gushmere::Multiplayer {

// Checks a submitted level before it is added to an online campaign or a single game. The object has its own copies of
// all data, so several checks can run at the same time.
class LevelCheck {
public:
    // Creates a check for a level that isn't part of a campaign, from its final rules.
    static LevelCheck ForSingleLevel(const LevelConfig& rules, const LevelGenInput& input, TenantLevelInput brought,
                                     const std::string& replayCommandsBase64, int replayVersion);
    static LevelCheck ForSingleLevel(const LevelConfig& rules, const DeepModeLevelGenInput& input,
                                     TenantLevelInput brought, const std::string& replayCommandsBase64,
                                     int replayVersion);

    // Unpacks the commands of a submission. Throws Base::BinaryError if the data isn't a list of commands, or if the
    // list is longer than a human could produce. The length is checked before memory is reserved.
    static std::vector<LevelCommand> Unpack(const std::string& replayCommandsBase64);

    // Replays the level. If the commands are invalid, or if `isTooLong` returns true during the replay, the submission
    // is refused and logged. If a path is given, the submission is also saved there for inspection.
    void Run(const std::string& onErrorSavePath, const std::function<bool()>& isTooLong = {});
    bool Accepted() const { return accepted; }
    // Returns the values for the campaign's statistics; empty unless the level was accepted.
    const std::vector<MpCampaignStats::Reading>& Readings() const { return readings; }

    // Returns the profit. Only valid for an accepted level outside campaigns.
    int Profit() const { return profit; }
    int Depth() const { return depth; }  // 0 except in deep mode

private:
    friend struct MpCampaign;
    bool ReadCommands();
    void Play(const std::function<bool()>& isTooLong);

    int32_t playerID = 0;
    int32_t userID = 0;
    int32_t occasion = 0;
    std::vector<std::string> upgrades;
    std::vector<int32_t> takenOffers;
    LevelConfig rules;
    LevelGenInput input;
    std::optional<DeepModeLevelGenInput> deepInput;
    TenantLevelInput brought;
    int32_t estatePrice = 0;
    int32_t replayVersion = 0;  // the version of the rules, which is the same for all players
    Models::SubmitGameModel submission;

    bool accepted = false;
    std::vector<LevelCommand> commands;
    std::optional<LevelStats> stats;
    std::vector<MpCampaignStats::Reading> readings;
    int profit = 0;
    int depth = 0;
};

// Creates the recording of an online level, in the form that every client and server replays.
std::shared_ptr<ReplayData> OnlineRecording(const LevelConfig& rules, const LevelGenInput& input,
                                            std::vector<LevelCommand> commands, int replayVersion);

// Saves a refused submission for inspection, as files beginning with "replay_", "config_" and "input_". Errors are only
// logged.
void SaveReplayOnError(const Models::SubmitGameModel& replayData, int playerID, int occasion,
                       const LevelGenInput& genInput, const LevelConfig& config, const std::string& savePath);

}  // namespace Gushmere::Multiplayer
