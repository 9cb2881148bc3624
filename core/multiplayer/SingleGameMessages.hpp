#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/multiplayer/PlayMessages.hpp"
#include "core/multiplayer/SingleGameInfo.hpp"

// Messages about levels that several people play for a score: single games, challenges, leaderboards and stored
// recordings. Upgrades are comma-separated names, LevelConfig is the JSON text of the rules.
namespace Gushmere::Multiplayer::Models {

// ---- Single games

struct SingleGameLevelInfo {
    GUSHMERE_MEMBERS((int32_t, MatchID), (std::string, ServerAddress), (int64_t, ExpirationTime),
                     (Models::QueueType, QueueType), (uint64_t, Seed), (std::string, Province), (std::string, Campaign),
                     (int32_t, OilSupply), (int32_t, GasSupply), (int32_t, RockAmount), (int32_t, LavaAmount),
                     (int32_t, StartingMoney), (std::string, Upgrades), (std::string, LevelConfig),
                     (int32_t, ReplayVersion))
    DateTime expirationTime() const { return {ExpirationTime}; }
    LevelGenInput ToLevelGenInput() const;  // levels of single games never have water or hard rock
};

struct SubmitSingleLevelModel {
    GUSHMERE_MEMBERS((int32_t, Score), (std::string, ReplayCommandsBase64), (int32_t, ReplayVersion))
};

struct SingleGameResult {
    struct PlayerResult {
        GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, PlayerID), (std::string, UserName), (int32_t, Score),
                         (std::string, Badge))
    };
    GUSHMERE_MEMBERS((std::vector<PlayerResult>, PlayerResults))
};

// ---- Leaderboards

struct PlayerScore {
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Username), (int32_t, Score), (int32_t, Depth), (int32_t, UserID),
                     (int32_t, ReplayVersion))
};

struct MyNearHighscore {
    GUSHMERE_MEMBERS((std::vector<PlayerScore>, Scores), (int32_t, Page))
};

struct RowCount {
    GUSHMERE_MEMBERS((int32_t, Count))
};

// ---- Challenges

struct GetChallenge {
    GUSHMERE_MEMBERS((int32_t, Id), (int64_t, StartDate), (int64_t, EndDate), (std::string, Province))
    DateTime startDate() const { return {StartDate}; }
    DateTime endDate() const { return {EndDate}; }
};

struct GetChallengeScore {
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, ChallengeID), (int32_t, UserID), (int32_t, Score), (int32_t, Depth),
                     (int32_t, Rank))
};

struct GetChallengeInfo {
    GUSHMERE_MEMBERS((int32_t, ChallengeID), (std::vector<PlayerScore>, HighScores), (std::string, Province),
                     (std::string, Campaign), (int64_t, StartDate), (int64_t, EndDate))
    DateTime startDate() const { return {StartDate}; }
    DateTime endDate() const { return {EndDate}; }
};

struct GetChallengeLevelInput {
    GUSHMERE_MEMBERS((uint64_t, Seed), (std::string, Province), (std::string, Campaign), (int32_t, OilSupply),
                     (int32_t, GasSupply), (int32_t, WaterSupply), (int32_t, RockAmount), (int32_t, HardRockAmount),
                     (int32_t, LavaAmount), (int32_t, StartingMoney), (std::string, Upgrades),
                     (std::string, LevelConfig), (int32_t, ReplayVersion), (int32_t, RockSupplyPerCheckpoint),
                     (int32_t, WaterSupplyPerCheckpoint), (int32_t, Dynamites), (bool, DeepMode))
    LevelGenInput ToLevelGenInput() const;
    DeepModeLevelGenInput ToDeepModeLevelGenInput() const;
};

struct GetChallengeReplay {
    GUSHMERE_MEMBERS((std::string, ReplayCommandsBase64), (GetChallengeLevelInput, LevelInput))
};

struct RankedChallengeScore {
    GUSHMERE_MEMBERS((int32_t, ChallengeID), (std::string, Province), (int64_t, StartDate), (int64_t, EndDate),
                     (int32_t, Depth), (int32_t, Money), (int32_t, Position))
    DateTime startDate() const { return {StartDate}; }
    DateTime endDate() const { return {EndDate}; }
};

struct UserRankedChallengeScores {
    GUSHMERE_MEMBERS((std::vector<RankedChallengeScore>, RankedChallengeScores), (int32_t, UserID))
};

struct PostChallengeScore {
    GUSHMERE_MEMBERS((int32_t, Score), (int32_t, Depth), (std::string, ReplayCommandsBase64), (int32_t, ReplayVersion),
                     (int32_t, ChallengeID))
};

}  // namespace Gushmere::Multiplayer::Models
