#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.hpp"

// All that is stored, a record for each table. Times are ticks, 0 is never. A new table needs its line in MakeTables.
namespace Gushmere::Server {

class Database;

struct User {
    static constexpr auto Table = "users";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Account),  // by what he logs in: see Accounts.cpp
                     (std::string, TokenHash),               // of a publisher's account alone
                     (std::string, Name),                    // empty until he has chosen one
                     (std::string, NameKey),                 // the same whatever the case; unique
                     (std::string, NameLook),                // the same for names that look alike; unique
                     (int64_t, NameChanged), (std::string, FriendCode), (bool, Administrator), (bool, Blocked),
                     (int64_t, Created),
                     (std::string, Mark),  // in his tokens: a later account has another, whatever its number
                     (bool, IsLeaving),    // deleted: he can't come back, and leaves one game after the other
                     // By what he is counted, and how long he is kept: see games/Holdings.hpp.
                     (std::string, Home), (std::string, Premises), (std::string, Network), (int64_t, Seen),
                     (bool, HasPlayed), (int64_t, KeptBytes))
};

// By which key players know the server, wherever it moves. One row. The secret lies in a file of its own, so that
// nobody is let in by a copy of the database; only a backup has it, and the server inside the game.
struct Identity {
    static constexpr auto Table = "identity";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, PublicKey), (std::string, Secret))
};

// What was answered to the latest requests that changed something, by the numbers that clients give them.
struct GivenAnswer {
    static constexpr auto Table = "answers";
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, Place), (std::string, Number), (std::string, Text))
};

// What he did in all his games, by the labels of UserStatLabels.
struct UserStat {
    static constexpr auto Table = "userstats";
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, Label), (int64_t, Value))
};

// Each friendship stands here twice, once for each of them.
struct Friendship {
    static constexpr auto Table = "friendships";
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, FriendID))
};
struct FriendWish {
    static constexpr auto Table = "friendwishes";
    GUSHMERE_MEMBERS((int32_t, FromID), (int32_t, ToID), (int64_t, Created))
};

// What a user wears, and the copy of his saves: the client's business alone. Bytes are Base64.
struct Looks {
    static constexpr auto Table = "looks";
    static constexpr int32_t Unchosen = -1;  // the frame, while the portrait is one that the player was given
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, Portrait), (int32_t, Frame))
};
struct SaveCopy {
    static constexpr auto Table = "savecopies";
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, Bytes), (int64_t, SavedAt))
};

// A private game that waits until all whom it invites have accepted. Wish is the message that asked for it.
struct Lobby {
    static constexpr auto Table = "lobbies";
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, CreatorID), (bool, IsSingleGame), (std::string, Wish), (int64_t, Created))
};
struct Invitation {
    static constexpr auto Table = "invitations";
    GUSHMERE_MEMBERS((int32_t, LobbyID), (int32_t, UserID), (int32_t, Seat), (bool, Accepted), (bool, Declined))
};

// A level for everybody, once for each. Level is a GetChallengeLevelInput as JSON.
struct Challenge {
    static constexpr auto Table = "challenges";
    GUSHMERE_MEMBERS((int32_t, ID), (int64_t, StartDate), (int64_t, EndDate), (std::string, Province),
                     (std::string, Campaign), (std::string, Level))
};
struct ChallengeScore {
    static constexpr auto Table = "challengescores";
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, ChallengeID), (int32_t, UserID), (int32_t, Score), (int32_t, Depth),
                     (int64_t, Place),  // by depth and money: the smaller, the better
                     (int64_t, Sent), (bool, Banned))
};
// Who played which: stays when he has his data deleted, or he could play again. Player is a hash.
struct ChallengePlay {
    static constexpr auto Table = "challengeplays";
    GUSHMERE_MEMBERS((int32_t, ChallengeID), (std::string, Player))
};

// A level that several people play, each for himself. Level is a SingleGameLevelInfo as JSON.
struct Match {
    static constexpr auto Table = "matches";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Level), (std::string, Area), (int64_t, JoinUntil),
                     (int64_t, SubmitUntil), (int32_t, QueueType), (int32_t, FreeSeats), (bool, Completed),
                     (int64_t, SettleAt))  // when it ends if nobody does anything more; see SettleMatch
};

struct MatchSeat {
    static constexpr auto Table = "matchseats";
    GUSHMERE_MEMBERS((int32_t, ID),                              // the player id of this game
                     (int32_t, MatchID), (int32_t, UserID, -1),  // -1: free, or a machine's
                     (std::string, BotName), (int64_t, Joined), (bool, Played), (int32_t, Score), (bool, HasLeft))
};

// What a seat's level deserves: see BadgeRule. Value is a raw fixed-point number.
struct MatchBadge {
    static constexpr auto Table = "matchbadges";
    GUSHMERE_MEMBERS((int32_t, MatchID), (int32_t, SeatID), (std::string, Badge), (int64_t, Value))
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
                     (int32_t, Occasion), (bool, IsOver), (std::string, Summary),
                     (int32_t, Year))  // whose time has begun to run
};
struct GameRecord {
    static constexpr auto Table = "gamerecords";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Record))
};
struct GameSeat {
    static constexpr auto Table = "gameseats";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID), (int64_t, Joined))
};

// Who has left a game, of one level or a campaign, or lost his seat there: he doesn't get it back.
struct Leaver {
    static constexpr auto Table = "leavers";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID))
};

// Whose seat a machine has taken, for he was away too long. Until he has been told.
struct LostSeat {
    static constexpr auto Table = "lostseats";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID))
};

// A game that can't be read. Nobody plays it until the server starts anew.
struct AsideGame {
    static constexpr auto Table = "asidegames";
    GUSHMERE_MEMBERS((int32_t, GameID), (std::string, Why), (int64_t, Since))
};

// What a player pressed in a level, packed as clients send it. It lies apart from its game, and is read when somebody
// watches it. In a game of one level the seat is the player, in a challenge his score, and there is no occasion.
struct Recording {
    static constexpr auto Table = "recordings";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, PlayerID), (int32_t, Occasion), (std::string, Commands),
                     (int32_t, UserID, -1), (int64_t, Stored), (int32_t, Size))  // whose it is: see games/Holdings.hpp
};

// Another process on this database, and when it last showed that it runs.
struct Process {
    static constexpr auto Table = "processes";
    GUSHMERE_MEMBERS((std::string, Address), (int64_t, Seen))
};

void MakeTables(Database& db);

}  // namespace Gushmere::Server
