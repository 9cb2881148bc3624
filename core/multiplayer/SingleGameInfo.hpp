#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/DateTime.hpp"
#include "core/records/Addition.hpp"

namespace Gushmere::Multiplayer::Models {

// The queue that a game came from. Players who often leave or cheat are matched with each other.
enum class QueueType : int32_t { Regular = 0, Leavers = 1, Cheaters = 2, Private = 3 };

// A single game in a player's list of games.
struct SingleGameInfo {
    struct PlayerResult {
        GUSHMERE_MEMBERS((int32_t, PlayerID), (int32_t, UserID), (int32_t, Score), (bool, IsOpenSpot),
                         // HasPlayed distinguishes a result of 0 from a missing one.
                         (std::string, Username), (Addition<bool>, HasPlayed))
    };
    GUSHMERE_MEMBERS((int32_t, MatchID), (int64_t, JoinTimeThreshold), (int64_t, SubmissionThreshold),
                     (std::string, Area), (bool, Completed), (bool, PlayedLevel), (std::string, ServerAddress),
                     (Models::QueueType, QueueType), (std::vector<PlayerResult>, PlayerResults))
    DateTime joinTimeThreshold() const { return {JoinTimeThreshold}; }
    DateTime submissionThreshold() const { return {SubmissionThreshold}; }
};

}  // namespace Gushmere::Multiplayer::Models
