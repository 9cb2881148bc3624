#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.hpp"

// All that is stored, a record for each table. Times are ticks, 0 is never. A new table needs its line in MakeTables.
namespace Gushmere::Server {

class Database;

struct User {
    static constexpr auto Table = "users";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, PublisherID), (std::string, TokenHash),
                     (std::string, Name),     // empty until he has chosen one
                     (std::string, NameKey),  // the same whatever the case; unique
                     (int64_t, NameChanged), (std::string, FriendCode), (bool, Administrator), (bool, Blocked),
                     (int64_t, Created))
};

// What he did in all his games, by the labels of UserStatLabels.
struct UserStat {
    static constexpr auto Table = "userstats";
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, Label), (int64_t, Value))
};

// A level that several people play, each for himself. Level is a SingleGameLevelInfo as JSON.
struct Match {
    static constexpr auto Table = "matches";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Level), (std::string, Area), (int64_t, JoinUntil),
                     (int64_t, SubmitUntil), (int32_t, QueueType), (int32_t, FreeSeats), (bool, Completed))
};

struct MatchSeat {
    static constexpr auto Table = "matchseats";
    GUSHMERE_MEMBERS((int32_t, ID),                              // the player id of this game
                     (int32_t, MatchID), (int32_t, UserID, -1),  // -1: free, or a machine's
                     (std::string, BotName), (int64_t, Joined), (bool, Played), (int32_t, Score),
                     (std::string, Commands),  // Base64
                     (bool, HasLeft))
};

void MakeTables(Database& db);

}  // namespace Gushmere::Server
