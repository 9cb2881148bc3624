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
    std::string Method;  // the HTTP method, such as GET or POST
    std::string Target;  // path and query in their original form
    std::string Token;
    std::string Body;
    std::string From;      // the sender's address
    std::string Site;      // the address at which the client reached this server, such as "https://play.example.org"
    std::string Login;     // the site name that a login over this connection must sign: see Sites.hpp
    std::string Number{};  // the request's number, to recognise repeated requests: see Answers.hpp
};

struct Response {
    int Status = 200;
    std::string Body;
};

struct Options {
    std::string Folder;         // the folder for the server's own files
    std::string DataFolder;     // the folder with the game's rules and content
    std::string Database;       // the database's address: see Database.hpp
    std::string Address;        // This process's public address. If it is empty, the address in each request is used.
    bool IsInsideGame = false;  // true for the server inside the game, which has only one player
    Gushmere::Server::Settings Settings;
    bool AllowsCheats = false;  // whether cheats are allowed, as in a developer's game
    std::function<DateTime()> Clock = DateTime::Now;
    // Receives messages for the host; may be called by any thread.
    std::function<void(const std::string& line)> Journal{};
};

// Rows for which a background task failed. They are skipped for one minute: see Call::FindDue.
class PostponedRows {
public:
    void Add(int32_t id, DateTime now);
    std::string List(DateTime now);  // returns the rows' IDs for SQL, such as "0, 12, 13"

private:
    std::mutex mutex;
    std::map<int32_t, int64_t> until;
};

// Answers requests, using a database. No data about players is kept in memory, so several processes can share a
// database. Several threads may call Answer, each with its own database connection.
class GameServer {
public:
    explicit GameServer(Server::Options options);

    Response Answer(Database& db, const Request& request);

    // Does one background task, such as playing an AI's turn. Returns false if there is none.
    bool RunBackgroundTask(Database& db);

    // Checks the database before the server starts. Throws with a readable message if it is damaged or read-only.
    void CheckDatabase();

    // Deletes a player and all their data at the player's request, and returns the player's name. Returns nothing if no
    // player has this friend code. Can be called while the server is running.
    std::optional<std::string> DeletePlayer(Database& db, const std::string& friendCode);

    // What is known about a request before its body has arrived.
    struct Kind {
        size_t MostBytes = 0;
        bool PlaysLevel = false;   // whether the request replays a level, which takes a while
        bool IsLarge = false;      // the body is large, so each player may send only a few at the same time
        bool Changes = false;      // whether the request writes to the database
        bool IsAuthorized = true;  // false if the sender must log in first
        Owner ClientOwner;         // the sender, whose requests and data are limited
    };
    Kind Look(const Request& request) const;

    const Server::Options Options;
    const Server::Settings& Settings = Options.Settings;
    const Base::SigningKey Key;  // the key by which clients recognise this server
    const Server::Tokens Tokens;
    const Server::Rules Rules;
    Server::Limits Limits{Settings};
    Server::Definitions Definitions;
    PostponedRows Postponed;
    std::atomic<size_t> NextChore = 0;  // the index of the kind of background task that is tried first next time

private:
    struct Store;
    GameServer(Server::Options options, Store store);
    Response Fail(const Request& request, const std::string& why);
    void Commit(Call& call, Transaction& transaction);
    void RunAfterCommit(Call& call);
    bool RunBackgroundTask(Database& db, const std::function<bool(Call&)>& chore);
    bool Postpone(Call& call, const std::string& why, bool isDamaged);
    bool SetAside(Database& db, int32_t game, const std::string& why);

    // Keeps one connection open, because opening the first one creates files, and a full disk would have no space for
    // them.
    const Database opened;
};

}  // namespace Gushmere::Server
