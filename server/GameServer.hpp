#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "core/level/DateTime.hpp"
#include "server/Limits.hpp"
#include "server/Rules.hpp"
#include "server/Secrets.hpp"
#include "server/Settings.hpp"
#include "server/games/Definitions.hpp"
#include "server/store/Database.hpp"

namespace Gushmere::Server {

class Call;
class Transaction;

struct Request {
    std::string Method;  // GET, POST ...
    std::string Target;  // path and query, as they came
    std::string Token;
    std::string Body;
    std::string From;      // the address of who asks
    std::string Site;      // where he found this server, as "https://play.example.org"
    std::string Login;     // what a login must name that comes this way: see Sites.hpp
    std::string Number{};  // by which it is known again: see Answers.hpp
};

struct Response {
    int Status = 200;
    std::string Body;
};

struct Options {
    std::string Folder;      // of the server's own files
    std::string DataFolder;  // the game's: rules and content
    std::string Database;    // see there
    std::string Address;     // how clients reach this process; empty: as they came
    bool IsInside = false;   // the game's own, for one player
    Gushmere::Server::Settings Settings;
    bool MayCheat = false;  // a developer's own, inside his game
    std::function<DateTime()> Clock = DateTime::Now;
    std::function<void(const std::string& line)> Journal{};  // what the host reads; called by any thread
};

// Rows that a chore has failed at, for a minute each. Chores look for others meanwhile: see Call::FindDue.
class PostponedRows {
public:
    void Add(int32_t id, DateTime now);
    std::string List(DateTime now);  // for SQL, "0, 12, 13"

private:
    std::mutex mutex;
    std::map<int32_t, int64_t> until;
};

// From request to response over a store. Nothing that players did is kept in memory: any number of processes may share
// a database. Answer may be called by many threads, each with a database of its own.
class GameServer {
public:
    explicit GameServer(Server::Options options);

    Response Answer(Database& db, const Request& request);

    // What nobody asks for: machines play, time runs out. False when nothing is left to do for now.
    bool DoChore(Database& db);

    // Before anybody comes. Throws, and says in words what is wrong, where the database is damaged or can't be written.
    void ExpectWell();

    // For who keeps the server: a player wants to be forgotten. Deletes them with all that is kept of them, also while
    // others play, and returns their name. None: nobody has this friend code.
    std::optional<std::string> DeletePlayer(Database& db, const std::string& friendCode);

    // What is known of a request before its body has come.
    struct Kind {
        size_t MostBytes = 0;
        bool PlaysLevel = false;  // again, which takes a while
        bool IsLarge = false;     // it carries so much that one player has few of them at once
        bool Changes = false;     // something, for which it may have to wait until others have written
        bool IsWelcome = true;    // false: he has to log in first
        Owner Asker;              // by whom all is counted
    };
    Kind Look(const Request& request) const;

    const Server::Options Options;
    const Server::Settings& Settings = Options.Settings;
    const Base::SigningKey Key;  // by which players know this server
    const Server::Tokens Tokens;
    const Server::Rules Rules;
    Server::Limits Limits{Settings};
    Server::Definitions Definitions;
    PostponedRows Postponed;
    std::atomic<size_t> NextChore = 0;  // they take turns

private:
    GameServer(Server::Options options, Database db);
    GameServer(Server::Options options, Database&& db, const std::string& key);
    Response Fail(const Request& request, const std::string& why);
    void Commit(Call& call, Transaction& transaction);
    void DoAfterwards(Call& call);
    bool DoChore(Database& db, const std::function<bool(Call&)>& chore);
    bool Postpone(Call& call, const std::string& why, bool isDamaged);
    bool SetAside(Database& db, int32_t game, const std::string& why);

    const Database opened;  // for good: the first one makes files beside it, for which a full disk has no room
};

}  // namespace Gushmere::Server
