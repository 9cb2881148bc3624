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

// A campaign's rules as they were when games began with them: running games keep theirs. Texts are JSON.
struct Definition {
    static constexpr auto Table = "definitions";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name), (int32_t, Version), (int32_t, Difficulty),
                     (std::string, Campaign), (int32_t, LevelRulesID), (int32_t, RivalsID), (std::string, Rivals))
};
struct LevelRules {
    static constexpr auto Table = "levelrules";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name), (int32_t, Version), (std::string, Rules),
                     (std::string, DeepRules))
};

// An online campaign: all that lobby and polls ask for. Its record lies apart, since it is large.
struct Game {
    static constexpr auto Table = "games";
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, DefinitionID), (int32_t, QueueType),
                     (std::string, Owner),  // the address of the server that plays it
                     (int64_t, Opened), (int64_t, Changed), (int32_t, TurnMinutes),  // 0: everybody takes his time
                     (int64_t, TurnEnd), (int32_t, StartingMoney), (int32_t, Difficulty), (int32_t, FreeSeats),
                     (int32_t, Occasion), (bool, IsOver), (std::string, Summary))
};
struct GameRecord {
    static constexpr auto Table = "gamerecords";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Record))
};
struct GameSeat {
    static constexpr auto Table = "gameseats";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID), (int64_t, Joined))
};

// Another process on this database, and when it last showed that it runs.
struct Process {
    static constexpr auto Table = "processes";
    GUSHMERE_MEMBERS((std::string, Address), (int64_t, Seen))
};

void MakeTables(Database& db);

}  // namespace Gushmere::Server
