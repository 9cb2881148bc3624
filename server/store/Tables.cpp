/*
 * Brings the database's layout in line with the records of Tables.hpp. Tables come first, since
 * the indexes refer to their columns. Everything runs in one transaction, so an error on the way
 * cancels all of it. The index calls name tables and columns as plain texts, which the compiler
 * can't compare with the records: rename them here too.
 */
#include "server/store/Tables.hpp"

#include "server/store/Database.hpp"

namespace Gushmere::Server {
void MakeTables(Database& db) {
    // The advisory lock below lasts as long as this transaction. A second server waits there until
    // the first has committed, and then finds the tables already made.
    Transaction transaction(db, Database::Access::Changes);
    // A lock prevents several servers that start at the same time from creating the tables simultaneously.
    if (db.IsPostgres()) db.Number("SELECT 1 FROM (SELECT pg_advisory_xact_lock(1)) AS alone");
    // Insert uses ON CONFLICT DO NOTHING, so these rules decide when it returns false: a user with
    // a new ID but a taken NameKey isn't inserted either.
    db.MakeTable<User>("UNIQUE (ID), UNIQUE (Account), UNIQUE (NameKey), UNIQUE (NameLook), UNIQUE (FriendCode)");
    db.MakeTable<Identity>("UNIQUE (ID)");
    // Update selects by the first field alone, which here would match all rows of a user.
    db.MakeTable<GivenAnswer>("UNIQUE (UserID, Place)");
    db.MakeTable<UserStat>("UNIQUE (UserID, Label)");
    db.MakeTable<Friendship>("UNIQUE (UserID, FriendID)");
    db.MakeTable<FriendRequestRow>("UNIQUE (FromID, ToID)");
    db.MakeTable<Looks>("UNIQUE (UserID)");
    db.MakeTable<SaveCopy>("UNIQUE (UserID)");
    db.MakeTable<Lobby>("UNIQUE (ID)");
    db.MakeTable<Invitation>("UNIQUE (LobbyID, UserID)");
    db.MakeTable<Challenge>("UNIQUE (ID), UNIQUE (StartDate)");
    db.MakeTable<ChallengeScore>("UNIQUE (ID), UNIQUE (ChallengeID, UserID)");
    db.MakeTable<ChallengePlay>("UNIQUE (ChallengeID, Player)");
    db.MakeTable<Match>("UNIQUE (ID)");
    db.MakeTable<MatchSeat>("UNIQUE (ID)");
    db.MakeTable<MatchBadge>("UNIQUE (MatchID, SeatID, Badge)");
    db.MakeTable<Definition>("UNIQUE (ID)");
    db.MakeTable<LevelRules>("UNIQUE (ID)");
    db.MakeTable<Game>("UNIQUE (ID)");
    db.MakeTable<GameRecord>("UNIQUE (ID)");
    db.MakeTable<GameSeat>("UNIQUE (GameID, UserID)");
    db.MakeTable<Leaver>("UNIQUE (GameID, UserID)");
    db.MakeTable<LostSeat>("UNIQUE (GameID, UserID)");
    db.MakeTable<AsideGame>("UNIQUE (GameID)");
    db.MakeTable<Recording>("UNIQUE (GameID, PlayerID, Occasion)");
    db.MakeTable<Process>("UNIQUE (Address)");
    db.MakeIndex("users", "IsLeaving");
    db.MakeIndex("users", "Home");
    db.MakeIndex("users", "Premises");
    db.MakeIndex("users", "Network");
    db.MakeIndex("users", "HasPlayed, Seen");
    db.MakeIndex("recordings", "UserID, Stored, Size");
    // The index behind the UNIQUE rule begins with UserID, so it doesn't help a search by
    // FriendID.
    db.MakeIndex("friendships", "FriendID");
    db.MakeIndex("friendwishes", "ToID");
    db.MakeIndex("invitations", "UserID");
    // With ChallengeID and Banned fixed, the entries are already sorted by Place, then Sent, then
    // ID.
    db.MakeIndex("challengescores", "ChallengeID, Banned, Place, Sent, ID");
    db.MakeIndex("challengescores", "UserID");
    // No index begins with a column that has few different values, such as IsOver. SQLite might use such an index and
    // search all games instead of those of one player.
    db.MakeIndex("games", "Opened", "FreeSeats > 0 AND IsOver = 0");
    db.MakeIndex("games", "TurnEnd, ID");
    db.MakeIndex("games", "Changed");
    db.MakeIndex("games", "Owner");
    db.MakeIndex("gameseats", "UserID");
    db.MakeIndex("lostseats", "UserID");
    db.MakeIndex("leavers", "UserID");
    db.MakeIndex("matches", "JoinUntil");
    db.MakeIndex("matches", "JoinUntil, ID", "FreeSeats > 0");
    db.MakeIndex("matches", "SettleAt, ID");
    db.MakeIndex("lobbies", "Created");
    db.MakeIndex("lobbies", "CreatorID");
    db.MakeIndex("matchseats", "MatchID");
    db.MakeIndex("matchseats", "UserID");
    db.MakeIndex("matchseats", "MatchID, ID", "Played = 0 AND BotName > ''");
    // Without this call, the destructor would cancel everything.
    transaction.Commit();
}

}  // namespace Gushmere::Server
