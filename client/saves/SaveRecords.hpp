#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/Binary.hpp"
#include "client/saves/SaveHistory.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/level/DateTime.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"
#include "core/multiplayer/OccasionRecap.hpp"

// The records in the player's files. Each has a list of its fields in stored order, with the version that added each
// field. The newest version is always written. When reading, fields that an older version lacks keep their default
// values, and invalid data throws Base::BinaryError. To add a field, append it with the next version and increase
// Newest.
namespace Gushmere::Client {

#define GUSHMERE_DECLARE_STORED(Since, Type, Name, ...) Type Name = __VA_ARGS__;
#define GUSHMERE_VISIT_STORED(Since, Type, Name, ...) field(Since, self.Name);
#define GUSHMERE_SINCE_STORED(Since, ...) Since,
#define GUSHMERE_STORED(LIST) \
    GUSHMERE_RECORD(LIST, GUSHMERE_DECLARE_STORED, GUSHMERE_SINCE_STORED, GUSHMERE_VISIT_STORED)
#define GUSHMERE_RECORD(LIST, DECLARE, SINCE, VISIT)          \
    LIST(DECLARE)                                             \
    static constexpr int32_t FieldVersions[] = {LIST(SINCE)}; \
    template <class Self, class Visitor>                      \
    static void Stored(Self& self, Visitor&& field) {         \
        LIST(VISIT)                                           \
    }

// Declares a field of a record that can be merged with another device's copy. `Merge` is the function that merges this
// field, from SaveRecords.cpp.
#define GUSHMERE_DECLARE_MERGED(Merge, ...) GUSHMERE_DECLARE_STORED(__VA_ARGS__)
#define GUSHMERE_VISIT_MERGED(Merge, ...) GUSHMERE_VISIT_STORED(__VA_ARGS__)
#define GUSHMERE_MERGE(Merge, Since, Type, Name, ...) Merge(Name, other.Name);
#define GUSHMERE_SINCE_MERGED(Merge, ...) GUSHMERE_SINCE_STORED(__VA_ARGS__)
#define GUSHMERE_MERGED(LIST) \
    GUSHMERE_RECORD(LIST, GUSHMERE_DECLARE_MERGED, GUSHMERE_SINCE_MERGED, GUSHMERE_VISIT_MERGED)

struct MpGameResult {
    int32_t PlayerID = 0;
    int32_t Rank = 0;
    friend bool operator==(const MpGameResult&, const MpGameResult&) = default;
};
using GameResults = std::map<int32_t, std::vector<MpGameResult>>;  // the results of each game, by its id

// clang-format off
#define GUSHMERE_GLOBAL_PROGRESS_FIELDS(F) \
    F(Own, 1, DateTime, LastCloudSave, {}) /* when this device last sent a copy to any server */ \
    F(Either, 1, bool, HasWonGushmere, false) \
    F(Either, 1, bool, HasWonGushmereExpert, false) \
    F(Either, 1, bool, HasWonVantrel, false) \
    F(Either, 1, bool, HasWonVantrelExpert, false) \
    F(Either, 10, bool, HasWonUnderground, false) \
    F(Either, 10, bool, HasWonUndergroundExpert, false) \
    F(Either, 7, bool, HasCompletedClassicTutorial, false) \
    F(Own, 2, bool, HasShowRateUsAfterLevel5, false) \
    F(Own, 2, bool, HasShowRateUsAfterFirstArea, false) \
    F(Own, 2, bool, HasShowRateUsAfterCampaign, false) \
    F(All, 1, std::vector<std::string>, UnlockedAchievements, {}) \
    F(All, 1, std::vector<std::string>, UnlockedUpgrades, {}) \
    F(Higher, 1, int32_t, HighestGushmereArea, 0) \
    F(Higher, 1, int32_t, HighestVantrelArea, -1) \
    F(Higher, 10, int32_t, HighestUndergroundArea, -1) \
    F(Higher, 1, int32_t, HighestMPArea, -1) \
    F(All, 1, std::set<int32_t>, HiddenGameInvites, {}) \
    F(All, 9, std::set<int32_t>, HiddenSingleGameInvites, {}) \
    F(All, 6, GameResults, MpGameResults, {}) /* ranks count from 1 */ \
    F(Missing, 3, std::vector<std::string>, KeptStrings, {}) /* not used by the game, but preserved */ \
    F(Higher, 4, uint8_t, MergedOldSaveData, 0) \
    F(All, 8, std::vector<std::string>, DisplayedWarnings, {}) \
    F(All, 9, GameResults, MpSingleGameResults, {}) /* ranks count from 0 */ \
    F(Either, 9, bool, SeenMultiplayerIntro, false)

#define GUSHMERE_TUTORIAL_DATA_FIELDS(F) \
    F(1, std::vector<std::string>, CheckedUpgrades, {}) \
    F(1, std::vector<std::string>, CompletedTutorials, {}) \
    F(1, bool, IsInitialTutorial, false) \
    F(1, bool, BeginnerTutorialEnabled, false) \
    F(1, bool, SkipTutorials, false)

#define GUSHMERE_MULTIPLAYER_CAMPAIGN_DATA_FIELDS(F) \
    F(1, bool, TotalStatsAnnounced, false) \
    F(1, int32_t, PlayerOccasion, 0) \
    F(1, bool, SeenEndgameCinematic, false) \
    F(1, int32_t, OccasionRecapSeen, 0) \
    F(1, std::vector<Multiplayer::Models::OccasionRecap>, OccasionRecaps, {}) \
    F(2, std::vector<int32_t>, BankruptcyNotifiedPlayerIDs, {}) \
    F(3, std::vector<int32_t>, LeaveNotifiedPlayerIDs, {})

#define GUSHMERE_LEVEL_PROGRESS_FIELDS(F) \
    F(1, std::vector<LevelCommand>, Commands, {}) \
    F(1, int32_t, LastTick, 0) \
    F(1, int32_t, EstateCost, 0) \
    F(1, int32_t, ReplayVersion, 0) \
    F(1, bool, IsFinishedLevel, false) \
    F(1, int32_t, Score, 0) \
    F(1, std::string, FoundArtifact, {}) \
    F(1, bool, FoundDiamond, false) \
    F(2, int32_t, Occasion, 0) \
    F(3, bool, IsBonusIsland, false) \
    F(3, uint64_t, BonusIslandSeed, 0) \
    F(1, std::optional<LevelGenInput>, SingleGameLevelInput, {}) \
    F(4, bool, IsDeepMode, false) \
    F(5, Base::Bytes, Origin, {}) /* PackOrigin */

#define GUSHMERE_DICE_ON_TABLE_FIELDS(F) \
    F(1, int32_t, Stake, 0) \
    F(1, int32_t, Round, 0) \
    F(1, std::vector<int32_t>, Kept, {}) \
    F(1, std::vector<int32_t>, Thrown, {})

#define GUSHMERE_LAND_BIDDING_FIELDS(F) \
    F(1, int32_t, Occasion, 0) \
    F(1, std::vector<int32_t>, Estates, {}) /* the estate of each bid, in the order of the bids */

#define GUSHMERE_CAMPAIGN_SAVE_FIELDS(F) \
    F(1, std::optional<Campaign::CampaignData>, CampaignData, {}) \
    F(1, std::optional<MultiplayerCampaignData>, MultiplayerData, MultiplayerCampaignData{}) \
    F(1, std::vector<bool>, OpenedMayorsTips, std::vector<bool>(MAXTIPS)) \
    F(1, Client::TutorialData, TutorialData, {}) \
    F(1, std::vector<std::string>, SeenSaloonOffers, {}) \
    F(1, std::vector<std::string>, SeenUpgrades, {}) \
    F(1, DateTime, Timestamp, {}) \
    F(1, std::optional<LevelStats>, LastLevelStats, {}) \
    F(1, std::optional<Client::LevelProgressData>, LevelProgressData, {}) \
    F(2, int32_t, higherLowerIndex, -1) /* -1: no game is open */ \
    F(2, int32_t, higherLowerOccasion, -1) \
    F(3, int32_t, LastOccasionDebt, 0) /* the debt that the player repaid after the last level */ \
    F(3, std::string, RivalRules, {}) /* a developer's changes to the rules, see RivalOverrides.hpp */ \
    F(3, std::optional<DrillfestCampaignValues>, DrillfestChallenge, {}) /* the limits of a Drillfest campaign */ \
    F(3, Base::Bytes, Definition, {}) /* the rules with which the campaign began, see Campaign::PackDefinition */ \
    F(3, std::optional<Client::DiceOnTable>, DiceOnTable, {}) \
    F(3, bool, IsYearNew, false) /* whether a year has ended and the town must still show its news */ \
    F(3, std::optional<Client::LandBidding>, LandBidding, {}) \
    F(3, Client::SaveHistory, SaveHistory, {}) \
    F(3, bool, IsOver, false) /* true if the campaign was deleted; also copied to other devices */

#define GUSHMERE_SINGLE_GAME_SAVE_FIELDS(F) \
    F(1, SingleGameSaveType, Type, {}) \
    F(1, DateTime, Timestamp, {}) \
    F(1, std::optional<Client::LevelProgressData>, LevelProgressData, {}) \
    F(2, Client::SaveHistory, SaveHistory, {}) \
    F(2, bool, IsOver, false) /* whether the level was finished or given up; also copied to other devices */ \
    F(3, int32_t, ChallengeID, -1)

#define GUSHMERE_CHALLENGE_SUBMISSION_FIELDS(F) \
    F(1, int32_t, ChallengeID, 0) \
    F(1, int32_t, Profit, 0) \
    F(2, int32_t, Depth, 0) \
    F(1, int32_t, ReplayVersion, 0) \
    F(1, std::vector<LevelCommand>, ReplayCommands, {})

#define GUSHMERE_SEED_SCORE_FIELDS(F) \
    F(1, uint64_t, Seed, 0) \
    F(1, int32_t, Score, 0) \
    F(2, DateTime, Time, {})

#define GUSHMERE_DRILLFEST_CAMPAIGN_VALUES_FIELDS(F) \
    F(1, int32_t, noLoansPeriod, 0) \
    F(1, int32_t, upgradeBuyPeriod, 0)

#define GUSHMERE_CAMPAIGN_CHALLENGE_SCORE_FIELDS(F) \
    F(1, std::string, ConfigName, {}) \
    F(1, std::optional<DrillfestCampaignValues>, Values, {}) \
    F(1, int32_t, Score, 0) \
    F(2, DateTime, Time, {})

#define GUSHMERE_DRILLFEST_SAVE_FIELDS(F) \
    F(1, std::vector<SeedScore>, SeedScores, {}) \
    F(1, std::vector<CampaignChallengeScore>, CampaignChallengeScores, {}) \
    F(2, DateTime, ResetTime, {}) /* results from before this time are deleted on every device */

#define GUSHMERE_LOGIN_SESSION_FIELDS(F) \
    F(1, std::string, Token, {}) /* secret */ \
    F(1, std::string, Username, {}) \
    F(1, DateTime, Expiration, {}) \
    F(1, int32_t, UserID, 0) \
    F(1, std::string, HashedPassword, {}) /* secret */ \
    F(1, bool, Blocked, false) \
    F(1, std::vector<std::string>, KeptStrings, {}) \
    F(2, uint64_t, SteamID, 0) \
    F(3, std::string, FriendCode, {}) \
    F(4, int32_t, SaveFolder, 0) /* the user of SavefileHelper whose saves were open */

#define GUSHMERE_CLOUD_SAVE_FIELDS(F) \
    F(1, DateTime, LastKnownSave, {}) \
    F(1, GlobalProgress, Progress, {}) \
    F(1, std::vector<CampaignSave>, CampaignSaves, {}) \
    F(1, std::vector<std::string>, CampaignSaveNames, {}) \
    F(1, std::vector<CampaignSave>, MultiplayerSaves, {}) \
    F(1, std::vector<int32_t>, MultiplayerSaveIDs, {}) \
    F(1, std::vector<SingleGameSave>, SingleGameSaves, {}) \
    F(1, std::optional<Client::DrillfestSaveData>, DrillfestSaveData, {})
// clang-format on

// The player's progress in all campaigns together.
struct GlobalProgress {
    static constexpr const char *Magic = "gpsav", *RecordName = "GlobalProgress";
    static constexpr int32_t Newest = 10;
    GUSHMERE_MERGED(GUSHMERE_GLOBAL_PROGRESS_FIELDS)

    // Merges another device's progress, keeping the better value of each field. Values that belong to this device, such
    // as the time of its last copy, aren't changed.
    void MergeIntoThis(const GlobalProgress& other);
};

struct TutorialData {
    static constexpr int32_t Newest = 0;  // 0, because this record doesn't store a version
    GUSHMERE_STORED(GUSHMERE_TUTORIAL_DATA_FIELDS)
};

// What the player has already seen of an online campaign.
struct MultiplayerCampaignData {
    static constexpr const char *Magic = nullptr, *RecordName = "MultiplayerCampaignData";
    static constexpr int32_t Newest = 3;
    GUSHMERE_STORED(GUSHMERE_MULTIPLAYER_CAMPAIGN_DATA_FIELDS)
};

// An unfinished level, stored as a recording with its original rules, land and commands. It continues unchanged even if
// definitions or upgrades change in the meantime.
struct LevelProgressData {
    static constexpr const char *Magic = nullptr, *RecordName = "LevelProgressData";
    static constexpr int32_t Newest = 5;
    GUSHMERE_STORED(GUSHMERE_LEVEL_PROGRESS_FIELDS)
    // DeepModeLevelGenInput is only stored in deep mode, TenantLevelInput always. Both are stored last, without a flag
    // for their presence.
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;

    // Returns the recording for resuming the level. Levels from versions 1 to 4 can't be resumed, because their rules
    // are unknown.
    std::shared_ptr<ReplayData> ToRecording() const;

    // Return the recording with other rules. Without `levelInput`, the level's own input is used.
    ReplayData ToReplayData(const LevelConfig& config, const LevelGenConfig& levelGenConfig,
                            const Gushmere::LevelGenInput& levelInput) const;
    ReplayData ToSingleGameReplayData(const LevelConfig& config, const LevelGenConfig& levelGenConfig) const;
    ReplayData ToSingleGameReplayData(const LevelConfig& config,
                                      const DeepModeLevelGenConfig& deepModeLevelGenConfig) const;
};

// The limits of a Drillfest campaign.
struct DrillfestCampaignValues {
    static constexpr const char *Magic = nullptr, *RecordName = "DrillfestCampaignValues";
    static constexpr int32_t Newest = 1;
    GUSHMERE_STORED(GUSHMERE_DRILLFEST_CAMPAIGN_VALUES_FIELDS)
    friend bool operator==(const DrillfestCampaignValues&, const DrillfestCampaignValues&) = default;
};

// An interrupted game of dice, whose stake has already been paid.
struct DiceOnTable {
    static constexpr const char *Magic = nullptr, *RecordName = "DiceOnTable";
    static constexpr int32_t Newest = 1;
    GUSHMERE_STORED(GUSHMERE_DICE_ON_TABLE_FIELDS)
};

// An interrupted land auction with all its bids.
struct LandBidding {
    static constexpr const char *Magic = nullptr, *RecordName = "LandBidding";
    static constexpr int32_t Newest = 1;
    GUSHMERE_STORED(GUSHMERE_LAND_BIDDING_FIELDS)
};

struct CampaignSave {
    static constexpr const char *Magic = "qcsav", *RecordName = "CampaignSave";
    static constexpr int32_t Newest = 3;
    static constexpr int MAXTIPS = 20;
    GUSHMERE_STORED(GUSHMERE_CAMPAIGN_SAVE_FIELDS)
};

enum class SingleGameSaveType : int32_t {
    SingleGame = 0,
    WeeklyChallenge = 1,
    DrillfestChallenge = 2,
    MultiplayerSingleGame = 3
};

// An unfinished level outside campaigns.
struct SingleGameSave {
    static constexpr const char *Magic = "sgsav", *RecordName = "SingleGameSave";
    static constexpr int32_t Newest = 3;
    GUSHMERE_STORED(GUSHMERE_SINGLE_GAME_SAVE_FIELDS)
};

// A challenge's score that the server hasn't accepted yet.
struct ChallengeSubmission {
    static constexpr const char *Magic = nullptr, *RecordName = "ChallengeSubmission";
    static constexpr int32_t Newest = 2;
    GUSHMERE_STORED(GUSHMERE_CHALLENGE_SUBMISSION_FIELDS)
};

struct SeedScore {
    static constexpr const char *Magic = nullptr, *RecordName = "SeedScore";
    static constexpr int32_t Newest = 2;
    GUSHMERE_STORED(GUSHMERE_SEED_SCORE_FIELDS)
    auto GetChallenge() const { return Seed; }
};

struct CampaignChallengeScore {
    static constexpr const char *Magic = nullptr, *RecordName = "CampaignChallengeScore";
    static constexpr int32_t Newest = 2;
    GUSHMERE_STORED(GUSHMERE_CAMPAIGN_CHALLENGE_SCORE_FIELDS)
    auto GetChallenge() const { return std::pair(ConfigName, Values); }
};

// The highest scores of the Drillfest challenges. An earlier and a later score of the same challenge are both kept if
// the earlier one is higher, because another device may have reset the scores between them.
struct DrillfestSaveData {
    static constexpr const char *Magic = "kdsav", *RecordName = "DrillfestSaveData";
    static constexpr int32_t Newest = 2;
    GUSHMERE_STORED(GUSHMERE_DRILLFEST_SAVE_FIELDS)
    void RecordSeedScore(uint64_t seed, int32_t score, DateTime time = DateTime::Now());
    void RecordCampaignScore(const std::string& configName, const DrillfestCampaignValues& values, int32_t score,
                             DateTime time = DateTime::Now());
    // Return the highest score, or null if there is none.
    const int32_t* FindSeedScore(uint64_t seed) const;
    const int32_t* FindCampaignScore(const std::string& configName, const DrillfestCampaignValues& values) const;
    void MergeIntoThis(DrillfestSaveData other);  // drops the scores from before a reset on either device
    void Reset(DateTime time);
};

// The user who is logged in at the server.
struct LoginSession {
    static constexpr const char *Magic = nullptr, *RecordName = "Session";
    static constexpr int32_t Newest = 4;
    GUSHMERE_STORED(GUSHMERE_LOGIN_SESSION_FIELDS)
    bool IsAdmin = false;  // not stored, because the server sends it with each login
    bool HasValidToken() const { return DateTime::Now() < Expiration; }  // for other editions
};

// All saves of a player in one record, for synchronisation.
struct CloudSaveData {
    static constexpr const char *Magic = nullptr, *RecordName = "CloudSaveData";
    static constexpr int32_t Newest = 2;
    GUSHMERE_STORED(GUSHMERE_CLOUD_SAVE_FIELDS)
};

// Read and write a record in the format of its file.
template <class T>
T ReadSave(Base::BinaryReader& reader);
template <class T>
Base::Bytes BytesOf(const T& save);

}  // namespace Gushmere::Client
