#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.hpp"

// The records of all tables. Times are in ticks, 0 means never. Each new table needs an entry in MakeTables.
namespace Gushmere::Server {

class Database;

struct User {
    static constexpr auto Table = "users";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Account),  // the login to which the account belongs: see Accounts.cpp
                     (std::string, TokenHash),  // the hash of a publisher's login token; empty for other accounts
                     (std::string, Name),       // empty until the user has chosen one
                     (std::string, NameKey),    // the name with case differences removed; unique
                     // NameLook: the same text for all names that look alike. It must be unique, so that nobody can
                     // imitate another player's name.
                     (std::string, NameLook), (int64_t, NameChanged), (std::string, FriendCode), (bool, Administrator),
                     (bool, Blocked), (int64_t, Created),
                     // Included in the user's login tokens, so that old tokens can't open a later account with the same
                     // ID.
                     (std::string, Mark),
                     // Whether the account is being deleted. Nobody can log in to it any more, and the server removes
                     // the user from one game after another.
                     (bool, IsLeaving),
                     // Where and when the account was last used. The limits for users of the same network and the
                     // deletion of unused accounts depend on this: see games/StorageLimits.hpp.
                     (std::string, Home), (std::string, Premises), (std::string, Network), (int64_t, Seen),
                     (bool, HasPlayed), (int64_t, KeptBytes))
};

// The public key by which clients recognise the server at any address. The table has a single row. The secret key is
// normally in a separate file, so that a copy of the database isn't enough to imitate the server. Only backups and the
// server inside the game store it in this table.
struct Identity {
    static constexpr auto Table = "identity";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, PublicKey), (std::string, Secret))
};

// The answers to recent requests that changed something, identified by the clients' request numbers.
struct GivenAnswer {
    static constexpr auto Table = "answers";
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, Place), (std::string, Number), (std::string, Text))
};

// A user's statistics over all games, by the labels of UserStatLabels.
struct UserStat {
    static constexpr auto Table = "userstats";
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, Label), (int64_t, Value))
};

// Each friendship is stored twice, once for each friend.
struct Friendship {
    static constexpr auto Table = "friendships";
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, FriendID))
};
struct FriendRequestRow {
    static constexpr auto Table = "friendwishes";
    GUSHMERE_MEMBERS((int32_t, FromID), (int32_t, ToID), (int64_t, Created))
};

// A user's portrait and the copy of their saves, which only clients interpret. Binary data is stored as Base64.
struct Looks {
    static constexpr auto Table = "looks";
    static constexpr int32_t Unchosen = -1;  // the value of Frame if the portrait was assigned, not chosen
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, Portrait), (int32_t, Frame))
};
struct SaveCopy {
    static constexpr auto Table = "savecopies";
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, Bytes), (int64_t, SavedAt))
};

// A private game that waits for all invited players to accept. Wish is the original request.
struct Lobby {
    static constexpr auto Table = "lobbies";
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, CreatorID), (bool, IsSingleGame), (std::string, Wish), (int64_t, Created))
};
struct Invitation {
    static constexpr auto Table = "invitations";
    GUSHMERE_MEMBERS((int32_t, LobbyID), (int32_t, UserID), (int32_t, Seat), (bool, Accepted), (bool, Declined))
};

// A level for all players, who can each play it once. Level is a GetChallengeLevelInput as JSON.
struct Challenge {
    static constexpr auto Table = "challenges";
    GUSHMERE_MEMBERS((int32_t, ID), (int64_t, StartDate), (int64_t, EndDate), (std::string, Province),
                     (std::string, Campaign), (std::string, Level))
};
struct ChallengeScore {
    static constexpr auto Table = "challengescores";
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, ChallengeID), (int32_t, UserID), (int32_t, Score), (int32_t, Depth),
                     (int64_t, Place),  // a sort key that combines depth and money; lower is better
                     (int64_t, Sent), (bool, Banned))
};
// Records who has played a challenge. The record remains when users delete their data, so that they can't play the
// challenge again. Player is a hash.
struct ChallengePlay {
    static constexpr auto Table = "challengeplays";
    GUSHMERE_MEMBERS((int32_t, ChallengeID), (std::string, Player))
};

// A level that several people play independently. Level is a SingleGameLevelInfo as JSON.
struct Match {
    static constexpr auto Table = "matches";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Level), (std::string, Area), (int64_t, JoinUntil),
                     (int64_t, SubmitUntil), (int32_t, QueueType), (int32_t, FreeSeats), (bool, Completed),
                     (int64_t, SettleAt))  // the time at which a background task ends the match
};

struct MatchSeat {
    static constexpr auto Table = "matchseats";
    GUSHMERE_MEMBERS((int32_t, ID),                              // also used as the player's ID in this game
                     (int32_t, MatchID), (int32_t, UserID, -1),  // -1 if the seat is free or taken by an AI
                     (std::string, BotName), (int64_t, Joined), (bool, Played), (int32_t, Score), (bool, HasLeft))
    bool IsOpen() const { return UserID < 0 && BotName.empty(); }
};

// A badge that a seat's level qualifies for: see BadgeRule. Value is a raw fixed-point number.
struct MatchBadge {
    static constexpr auto Table = "matchbadges";
    GUSHMERE_MEMBERS((int32_t, MatchID), (int32_t, SeatID), (std::string, Badge), (int64_t, Value))
};

// A campaign's rules as texts in JSON. Running games keep the rules with which they began.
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

// An online campaign, with the data for lists and status requests. The complete record is stored separately because it
// is large.
struct Game {
    static constexpr auto Table = "games";
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, DefinitionID), (int32_t, QueueType),
                     (std::string, Owner),  // the address of the server on which this game runs
                     // TurnMinutes is 0 if there is no time limit.
                     (int64_t, Opened), (int64_t, Changed), (int32_t, TurnMinutes), (int64_t, TurnEnd),
                     (int32_t, StartingMoney), (int32_t, Difficulty), (int32_t, FreeSeats), (int32_t, Occasion),
                     (bool, IsOver), (std::string, Summary),
                     (int32_t, Year))  // the year to which the time limit applies
};
struct GameRecord {
    static constexpr auto Table = "gamerecords";
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Record))
};
struct GameSeat {
    static constexpr auto Table = "gameseats";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID), (int64_t, Joined))
};

// A user who has left a game or lost their seat. They can't return to the game.
struct Leaver {
    static constexpr auto Table = "leavers";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID))
};

// A seat that an AI has taken over because the user was absent for too long. The row is deleted once the user has been
// notified.
struct LostSeat {
    static constexpr auto Table = "lostseats";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, UserID))
};

// A game whose record can't be read. Nobody can play it until the server is restarted.
struct AsideGame {
    static constexpr auto Table = "asidegames";
    GUSHMERE_MEMBERS((int32_t, GameID), (std::string, Why), (int64_t, Since))
};

// The recorded commands of a played level, packed as clients send them. In a game of one level, PlayerID is the seat;
// in a challenge, it is the score's ID. Occasion is the year, and is only used by campaigns.
struct Recording {
    static constexpr auto Table = "recordings";
    GUSHMERE_MEMBERS((int32_t, GameID), (int32_t, PlayerID), (int32_t, Occasion), (std::string, Commands),
                     // The user whose storage limit applies: see games/StorageLimits.hpp.
                     (int32_t, UserID, -1), (int64_t, Stored), (int32_t, Size))
};

// A server process that uses this database, and when it was last active.
struct Process {
    static constexpr auto Table = "processes";
    GUSHMERE_MEMBERS((std::string, Address), (int64_t, Seen))
};

void MakeTables(Database& db);

}  // namespace Gushmere::Server
