#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/DateTime.hpp"
#include "core/records/Addition.hpp"

namespace Gushmere::Multiplayer::Models {

// Which queue a game came from: who leaves or cheats plays among his like.
enum class QueueType : int32_t { Regular = 0, Leavers = 1, Cheaters = 2, Private = 3 };

// A single game in its player's list.
struct SingleGameInfo {
    struct PlayerResult {
        GUSHMERE_MEMBERS((int32_t, PlayerID), (int32_t, UserID), (int32_t, Score), (bool, IsOpenSpot),
                         (std::string, Username), (Addition<bool>, HasPlayed))  // HasPlayed: perhaps for nothing
    };
    GUSHMERE_MEMBERS((int32_t, MatchID), (int64_t, JoinTimeThreshold), (int64_t, SubmissionThreshold),
                     (std::string, Area), (bool, Completed), (bool, PlayedLevel), (std::string, ServerAddress),
                     (Models::QueueType, QueueType), (std::vector<PlayerResult>, PlayerResults))
    DateTime joinTimeThreshold() const { return {JoinTimeThreshold}; }
    DateTime submissionThreshold() const { return {SubmissionThreshold}; }
};

}  // namespace Gushmere::Multiplayer::Models
