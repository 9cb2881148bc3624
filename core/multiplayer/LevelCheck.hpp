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

// A submitted level on its way into a campaign's record, or into that of a game of one level. It carries all that it
// needs: any number may run at once.
class LevelCheck {
public:
    // A level outside campaigns, by its finished rules.
    static LevelCheck OfLevel(const LevelConfig& rules, const LevelGenInput& input, TenantLevelInput brought,
                              const std::string& replayCommandsBase64, int replayVersion);
    static LevelCheck OfLevel(const LevelConfig& rules, const DeepModeLevelGenInput& input, TenantLevelInput brought,
                              const std::string& replayCommandsBase64, int replayVersion);

    // The commands of a submission. Throws a Base::BinaryError on what isn't such a list, and on one that is longer
    // than hands can make it, before it takes any memory.
    static std::vector<LevelCommand> Unpack(const std::string& replayCommandsBase64);

    // Plays the level again. A list of commands that doesn't hold, or isn't one, is refused, logged and, where there is
    // a path, written there for a closer look. So is one that takes until `isTooLong`.
    void Run(const std::string& onErrorSavePath, const std::function<bool()>& isTooLong = {});
    bool Accepted() const { return accepted; }
    const std::vector<MpCampaignStats::Reading>& Readings() const { return readings; }  // of an accepted level

    // Of an accepted level outside campaigns.
    int Profit() const { return profit; }
    int Depth() const { return depth; }  // 0 above the deep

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
    int32_t replayVersion = 0;  // of the rules that all players of this land follow
    Models::SubmitGameModel submission;

    bool accepted = false;
    std::vector<LevelCommand> commands;
    std::optional<LevelStats> stats;
    std::vector<MpCampaignStats::Reading> readings;
    int profit = 0;
    int depth = 0;
};

// The recording of an online level, as every client and server plays it.
std::shared_ptr<ReplayData> OnlineRecording(const LevelConfig& rules, const LevelGenInput& input,
                                            std::vector<LevelCommand> commands, int replayVersion);

// Writes a refused submission for inspection: "replay_", "config_" and "input_" files. Failures are only logged.
void SaveReplayOnError(const Models::SubmitGameModel& replayData, int playerID, int occasion,
                       const LevelGenInput& genInput, const LevelConfig& config, const std::string& savePath);

}  // namespace Gushmere::Multiplayer
