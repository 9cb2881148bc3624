#pragma once
#include <algorithm>
#include <exception>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/multiplayer/Endpoints.hpp"
#include "server/GameServer.hpp"
#include "server/store/Tables.hpp"

namespace Gushmere::Multiplayer {
class LevelCheck;
}

namespace Gushmere::Server {

namespace Models = Multiplayer::Models;

// Thrown if a request can't be performed; none of its changes are kept. Status 400 comes with the key of a text that
// tells the player the reason: see data/texts/english/server.json. 404: not found. 429: too many requests. 491: the
// game runs on another server.
struct Refusal : std::exception {
    explicit Refusal(int status, std::string key = "") : Status(status), Key(std::move(key)) {}
    explicit Refusal(std::string key) : Refusal(400, std::move(key)) {}
    const char* what() const noexcept override { return Key.c_str(); }
    int Status;
    std::string Key;
};

// Returns the row that a query has found, or refuses the request if there is none.
template <class Row>
Row Require(std::optional<Row> found) {
    if (!found) throw Refusal(404);
    return std::move(*found);
}

// Thrown if the record of a match or a campaign can't be read. The server then stops processing this game. All other
// games continue.
struct DamagedGame : std::runtime_error {
    DamagedGame(int32_t id, const std::string& why) : std::runtime_error(why), ID(id) {}
    int32_t ID;
};
// Excludes games that were set aside as damaged. Use it in queries: "... AND ID" + NotSetAside.
inline const std::string NotSetAside = " NOT IN (SELECT GameID FROM asidegames) ";

// Runs long work on a thread with low priority and waits for it. Must not be called while holding a transaction or a
// lock, because other requests would have to wait as well.
void RunWithLowPriority(const std::function<void()>& work);

// Returns whether the user is an administrator, according to the database or the host's settings.
bool IsAdministrator(const Settings& settings, const User& user);

// One attempt to execute a request or background task. Each attempt has its own transaction, which is committed before
// the answer is sent. If the database fails temporarily, the endpoint is called again with a new Call, so any effects
// outside the database must be repeatable.
class Call {
public:
    Call(GameServer& server, Database& db, const Gushmere::Server::Request& request,
         Multiplayer::Parameters parameters = {})
        : Server(server), Db(db), Request(request), Now(server.Options.Clock()), Parameters(std::move(parameters)) {}

    GameServer& Server;
    Database& Db;
    const Gushmere::Server::Request& Request;
    const DateTime Now;
    const Multiplayer::Parameters Parameters;  // parameters from the request's path and query
    Gushmere::Server::User User;               // the sender, identified by their token, never by other request data
    int32_t Due = 0;                           // the ID of the row that a background task is processing: see FindDue
    bool IsGameDue = false;                    // whether `Due` is a game's ID, so that a damaged game can be excluded
    std::vector<std::string> News;             // messages for the host's log, written after the commit
    // Work to do after the commit, in a separate transaction. If it fails, for example because the disk is full, the
    // request still succeeds.
    std::function<void()> Afterwards;

    std::string Text(std::string_view name) const;  // returns a parameter; empty if it is missing
    int32_t Number(std::string_view name) const;    // returns a parameter; refuses the request if it isn't a number
    int32_t Number(std::string_view name, int32_t otherwise) const;

    DateTime In(double seconds) const { return {Now.Ticks + static_cast<int64_t>(seconds * DateTime::TicksPerSecond)}; }
    DateTime InHours(double hours) const { return In(hours * 3600); }

    // Returns `owner`, the configured address of a server. If it is empty, returns the address to which the current
    // request was sent.
    std::string AddressOf(const std::string& owner) const;
    std::string NameOf(int32_t user);  // empty for an AI

    Owner GetClientOwner() const { return Owner::At(Request.From, User.ID ? std::to_string(User.ID) : ""); }
    void Limit(Limits::Use use, int64_t amount = 1);  // counts a use; refuses the request if the limit is exceeded
    // Refuses a wrong login, and any further attempt after too many wrong logins. This only affects logins with the
    // same name from the same internet connection.
    void CheckLogin(const std::string& name, const std::function<bool()>& isRight);

    // Finds and locks the first row that needs a background task. Returns nothing if another server is already
    // processing that row. Rows for which a task failed recently are skipped, so that others get their turn.
    template <class Row, class... Values>
    std::optional<Row> FindDue(const std::string& condition, const std::string& order, const Values&... values) {
        const std::string ids = std::string("SELECT ID FROM ") + Row::Table + " WHERE " + condition +
                                " AND ID NOT IN (" + Server.Postponed.List(Now) + ") ORDER BY " + order + " LIMIT 1";
        Due = static_cast<int32_t>(Db.Number(ids, values...));
        IsGameDue = std::is_same_v<Row, Game> || std::is_same_v<Row, Match>;
        // Another server may have dealt with the row since the first query, so its condition is checked again.
        return Due ? Db.LockFirstFree<Row>("WHERE " + condition + " AND ID = ?", values..., Due) : std::nullopt;
    }

    // Inserts a new row with a random, unused ID. The ID must be the row's only key.
    template <class Row>
    void InsertWithNewID(Row& row) {
        do row.ID = RandomID();
        while (!Db.Insert(row));
    }

    // Runs long work outside the transaction, so that other requests don't have to wait. Data that was read before may
    // have changed, so lock and read it again afterwards.
    void RunOutsideTransaction(const std::function<void()>& work);
    void Run(Multiplayer::LevelCheck& check);  // replays a submitted level outside the transaction

private:
    std::map<int32_t, std::string> names;
};

}  // namespace Gushmere::Server
