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
// tells the player the reason: see data/texts/english/server.json. 404: not found. 429: too many requests. 491: another
// server plays this game.
struct Refusal : std::exception {
    explicit Refusal(int status, std::string key = "") : Status(status), Key(std::move(key)) {}
    explicit Refusal(std::string key) : Refusal(400, std::move(key)) {}
    const char* what() const noexcept override { return Key.c_str(); }
    int Status;
    std::string Key;
};

// Thrown if the record of a match or a campaign can't be read. The game is set aside, and all others continue.
struct DamagedGame : std::runtime_error {
    DamagedGame(int32_t id, const std::string& why) : std::runtime_error(why), ID(id) {}
    int32_t ID;
};
// For queries about games that still need to be played on: "... AND ID" + NotAside.
inline const std::string NotAside = " NOT IN (SELECT GameID FROM asidegames) ";

// Runs long work on a thread with low priority and waits for it. Don't use it while holding a transaction or a lock,
// because others would have to wait as well.
void RunWithLowPriority(const std::function<void()>& work);

// Returns whether the database or the host's settings make the user an administrator.
bool IsAdministrator(const Settings& settings, const User& user);

// One attempt to execute a request or background task. It is one transaction, which is committed before the answer is
// sent. If the database fails temporarily, the endpoint is called again with a new Call, so its other effects must
// allow repetition.
class Call {
public:
    Call(GameServer& server, Database& db, const Gushmere::Server::Request& request,
         Multiplayer::Parameters parameters = {})
        : Server(server), Db(db), Request(request), Now(server.Options.Clock()), Parameters(std::move(parameters)) {}

    GameServer& Server;
    Database& Db;
    const Gushmere::Server::Request& Request;
    const DateTime Now;
    const Multiplayer::Parameters Parameters;  // from the path and the query
    Gushmere::Server::User User;               // the sender, identified by their token; never take it from the request
    int32_t Due = 0;                           // the row that a chore is busy with: see FindDue
    bool IsGameDue = false;                    // it is one that can be set aside
    std::vector<std::string> News;             // for the host's journal, which reads them after the commit
    // Done after the commit, in a transaction of its own: it fails without anybody's answer, as on a full disk.
    std::function<void()> Afterwards;

    std::string Text(std::string_view name) const;  // empty if the parameter is missing
    int32_t Number(std::string_view name) const;    // refuses the request if it isn't a number
    int32_t Number(std::string_view name, int32_t otherwise) const;

    DateTime In(double seconds) const { return {Now.Ticks + static_cast<int64_t>(seconds * DateTime::TicksPerSecond)}; }
    DateTime InHours(double hours) const { return In(hours * 3600); }

    // Returns the address at which the sender can reach a server of this database. A server without a public address
    // uses the one in the request.
    std::string AddressOf(const std::string& owner) const;
    std::string NameOf(int32_t user);  // empty for an AI

    Owner GetClientOwner() const { return Owner::At(Request.From, User.ID ? std::to_string(User.ID) : ""); }
    void Limit(Limits::Use use, int64_t amount = 1);  // refuses the request if there were too many
    // Refuses a wrong login, and further attempts after too many wrong ones. This affects only the sender, not the
    // whole household.
    void CheckLogin(const std::string& name, const std::function<bool()>& isRight);

    // The first row that a chore has to do something about, locked, unless another server is at work on it. A row that
    // a chore has failed at lately is left out, so that the others have their turn.
    template <class Row, class... Values>
    std::optional<Row> FindDue(const std::string& condition, const std::string& order, const Values&... values) {
        const std::string ids = std::string("SELECT ID FROM ") + Row::Table + " WHERE " + condition +
                                " AND ID NOT IN (" + Server.Postponed.List(Now) + ") ORDER BY " + order + " LIMIT 1";
        Due = static_cast<int32_t>(Db.Number(ids, values...));
        IsGameDue = std::is_same_v<Row, Game> || std::is_same_v<Row, Match>;
        return Due ? Db.LockFirstFree<Row>("WHERE ID = ?", Due) : std::nullopt;
    }

    // Inserts a new row whose only key is its id.
    template <class Row>
    void InsertWithNewID(Row& row) {
        do row.ID = RandomID();
        while (!Db.Insert(row));
    }

    // Runs long work outside the transaction, so that nobody has to wait for it. Data that was read before may have
    // changed, so lock and read it again afterwards.
    void RunOutsideTransaction(const std::function<void()>& work);
    void Run(Multiplayer::LevelCheck& check);  // replays a submitted level outside the transaction

private:
    std::map<int32_t, std::string> names;
};

}  // namespace Gushmere::Server
