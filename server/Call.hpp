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

// The answer to a request that can't be done; nothing that it changed stays. With 400 goes the key of a text that tells
// the player why: see data/texts/english/server.json. 404: nothing there. 429: too often. 491: the game is elsewhere.
struct Refusal : std::exception {
    explicit Refusal(int status, std::string key = "") : Status(status), Key(std::move(key)) {}
    explicit Refusal(std::string key) : Refusal(400, std::move(key)) {}
    const char* what() const noexcept override { return Key.c_str(); }
    int Status;
    std::string Key;
};

// What is stored of a game of one level or a campaign can't be read. It is set aside, and the others go on.
struct DamagedGame : std::runtime_error {
    DamagedGame(int32_t id, const std::string& why) : std::runtime_error(why), ID(id) {}
    int32_t ID;
};
// For questions about games that somebody has to play on: "... AND ID" + NotAside.
inline const std::string NotAside = " NOT IN (SELECT GameID FROM asidegames) ";

// Does what takes long on a thread that lets others go first, and waits for it. Whoever holds up others, as with a
// transaction, doesn't let anybody go first.
void Patiently(const std::function<void()>& work);

// By the database, or because the server's keeper names him.
bool IsAdministrator(const Settings& settings, const User& user);

// One attempt at a request or a chore. It is one transaction, committed before the answer leaves. Where the database
// fails in the middle, the endpoint begins anew with a new Call: what it does beside the database must bear that.
class Call {
public:
    Call(GameServer& server, Database& db, const Gushmere::Server::Request& request,
         Multiplayer::Parameters parameters = {})
        : Server(server), Db(db), Request(request), Now(server.Options.Clock()), Parameters(std::move(parameters)) {}

    GameServer& Server;
    Database& Db;
    const Gushmere::Server::Request& Request;
    const DateTime Now;
    const Multiplayer::Parameters Parameters;  // of path and query
    Gushmere::Server::User User;               // who asks, by his token: never take him from the request
    int32_t Due = 0;                           // the row that a chore is busy with: see FindDue
    bool IsGameDue = false;                    // it is one that can be set aside
    std::vector<std::string> News;             // for the host's journal, which reads them after the commit
    // Done after the commit, in a transaction of its own: it fails without anybody's answer, as on a full disk.
    std::function<void()> Afterwards;

    std::string Text(std::string_view name) const;  // empty where it isn't given
    int32_t Number(std::string_view name) const;    // refuses what isn't one
    int32_t Number(std::string_view name, int32_t otherwise) const;

    DateTime In(double seconds) const { return {Now.Ticks + static_cast<int64_t>(seconds * DateTime::TicksPerSecond)}; }
    DateTime InHours(double hours) const { return In(hours * 3600); }

    // How whoever asks reaches a server of this database. One without a public address is where he found it.
    std::string AddressOf(const std::string& owner) const;
    std::string NameOf(int32_t user);  // empty for a machine

    Owner Asker() const { return Owner::At(Request.From, User.ID ? std::to_string(User.ID) : ""); }
    void Limit(Limits::Use use, int64_t amount = 1);  // refuses who does it too often
    // Refuses a login that isn't right, and who has tried the same in vain too often: him alone, not all of his home.
    void ExpectLogin(const std::string& name, const std::function<bool()>& isRight);

    // The first row that a chore has to do something about, locked, unless another server is at work on it. A row that
    // a chore has failed at lately is left out, so that the others have their turn.
    template <class Row, class... Values>
    std::optional<Row> FindDue(const std::string& condition, const std::string& order, const Values&... values) {
        const std::string ids = std::string("SELECT ID FROM ") + Row::Table + " WHERE " + condition +
                                " AND ID NOT IN (" + Server.Postponed.List(Now) + ") ORDER BY " + order + " LIMIT 1";
        Due = static_cast<int32_t>(Db.Number(ids, values...));
        IsGameDue = std::is_same_v<Row, Game> || std::is_same_v<Row, Match>;
        return Due ? Db.LockFree<Row>("WHERE ID = ?", Due) : std::nullopt;
    }

    // Writes a new row that has no other key than its id.
    template <class Row>
    void InsertWithNewID(Row& row) {
        do row.ID = RandomID();
        while (!Db.Insert(row));
    }

    // What takes long: outside the transaction, so that nobody waits for it. What was read before may have changed
    // since: lock and look again.
    void DoAside(const std::function<void()>& work);
    void Run(Multiplayer::LevelCheck& check);  // plays a submitted level again, aside

private:
    std::map<int32_t, std::string> names;
};

}  // namespace Gushmere::Server
