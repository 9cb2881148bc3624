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
    std::string Method;  // such as GET or POST
    std::string Target;  // path and query in their original form
    std::string Token;
    std::string Body;
    std::string From;      // the sender's address
    std::string Site;      // the address at which the client reached this server, such as "https://play.example.org"
    std::string Login;     // the site that a login over this connection must name: see Sites.hpp
    std::string Number{};  // identifies repeated requests: see Answers.hpp
};

struct Response {
    int Status = 200;
    std::string Body;
};

struct Options {
    std::string Folder;      // for the server's own files
    std::string DataFolder;  // the game's rules and content
    std::string Database;    // its address, as in Database.hpp
    std::string Address;     // how clients reach this process; empty: as in their requests
    bool IsInside = false;   // true for the server inside the game, which has only one player
    Gushmere::Server::Settings Settings;
    bool MayCheat = false;  // true inside a developer's game
    std::function<DateTime()> Clock = DateTime::Now;
    // Receives messages for the host; may be called by any thread.
    std::function<void(const std::string& line)> Journal{};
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

    // Deletes a player who asks to be forgotten, with all their data, and returns their name. The server may be
    // running. Returns nothing if no player has this friend code.
    std::optional<std::string> DeletePlayer(Database& db, const std::string& friendCode);

    // What is known about a request before its body has arrived.
    struct Kind {
        size_t MostBytes = 0;
        bool PlaysLevel = false;  // replaying a level takes a while
        bool IsLarge = false;     // the body is large, so each player may send only a few at the same time
        bool Changes = false;     // something, for which it may have to wait until others have written
        bool IsWelcome = true;    // false if the sender must log in first
        Owner GetClientOwner;     // whose limits apply
    };
    Kind Look(const Request& request) const;

    const Server::Options Options;
    const Server::Settings& Settings = Options.Settings;
    const Base::SigningKey Key;  // by which clients recognise this server
    const Server::Tokens Tokens;
    const Server::Rules Rules;
    Server::Limits Limits{Settings};
    Server::Definitions Definitions;
    PostponedRows Postponed;
    std::atomic<size_t> NextChore = 0;  // the kinds of chores take turns

private:
    GameServer(Server::Options options, Database db);
    GameServer(Server::Options options, Database&& db, const std::string& key);
    Response Fail(const Request& request, const std::string& why);
    void Commit(Call& call, Transaction& transaction);
    void RunAfterAnswer(Call& call);
    bool RunBackgroundTask(Database& db, const std::function<bool(Call&)>& chore);
    bool Postpone(Call& call, const std::string& why, bool isDamaged);
    bool SetAside(Database& db, int32_t game, const std::string& why);

    // Stays open, because opening the first connection creates files, for which a full disk has no space.
    const Database opened;
};

}  // namespace Gushmere::Server
