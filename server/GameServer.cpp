#include "server/GameServer.hpp"

#include <algorithm>
#include <array>
#include <filesystem>
#include <new>
#include <system_error>

#include "base/Log.hpp"
#include "core/records/Json.hpp"
#include "server/Answers.hpp"
#include "server/Call.hpp"
#include "server/Routes.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"
#include "server/games/Challenges.hpp"
#include "server/games/Clearing.hpp"
#include "server/games/Matches.hpp"
#include "server/games/StorageLimits.hpp"
#include "server/games/UserDeletion.hpp"

namespace Gushmere::Server {
namespace {

constexpr Base::Log ServerLog("Server");

Database OpenDatabase(const Options& options) {
    namespace fs = std::filesystem;
    if (fs::create_directories(options.Folder)) fs::permissions(options.Folder, fs::perms::owner_all);
    Database db(options.Database);
    MakeTables(db);
    db.Do("DELETE FROM asidegames");  // damaged games may be opened again: the host may have repaired them
    return db;
}

// Returns the server's secret key, and creates it if necessary. The server inside the game stores the key in its
// database; other servers store it in a separate file.
std::string LoadOrCreateKey(const Options& options, Database& db) {
    Transaction transaction(db, Database::Access::Changes);
    const auto kept = db.Find<Identity>("WHERE ID = 1");
    std::string key = kept ? kept->Secret : "";
    if (options.IsInsideGame) {
        if (key.empty()) key = DrawSecret();
    } else {
        if (!key.empty()) RestoreServerKey(options.Folder, key);
        key = ReadServerKey(options.Folder);
    }
    const Identity own{1, MakeServerKey(key).Public, options.IsInsideGame ? key : ""};
    if (!kept) db.Insert(own);
    if (kept && kept->PublicKey != own.PublicKey) {
        ServerLog.Warn(
            "The key in {}/server.key isn't the one by which players' games know this server, so everybody counts as a "
            "new player. Restore the original file, for example from a backup.",
            options.Folder);
    } else if (kept && kept->Secret != own.Secret) {
        db.Update(own);
    }
    transaction.Commit();
    if (kept && kept->Secret != own.Secret) db.CheckpointLog();  // also removes the key from the database file
    return key;
}

void LogIn(Call& call, Multiplayer::Who may) {
    if (may == Multiplayer::Who::Anyone) return;
    const auto session = call.Server.Tokens.Read(call.Request.Token, call.Now);
    const auto user = session ? call.Db.Find<User>("WHERE ID = ?", session->UserID) : std::nullopt;
    if (!user || session->Mark != user->Mark) throw Refusal(401);
    if (user->Blocked) throw Refusal(403, "login_blocked");
    if (may == Multiplayer::Who::Administrator && !IsAdministrator(call.Server.Settings, *user)) throw Refusal(403);
    call.User = *user;
}

Request MakeSystemRequest(const char* why) { return {"", why, "", "", "", "", ""}; }

// Performs a request and returns a function that writes the answer. If the request was already performed, the function
// returns the stored answer. Answers to requests that change nothing are written after the transaction, so that other
// requests don't have to wait.
Route::Writer DoOnce(Call& call, const Route& route, const Route::Work& work) {
    const auto say = [](std::string text) { return [text = std::move(text)] { return text; }; };
    if (auto given = route.Changes ? FindStoredAnswer(call) : std::nullopt) return say(*std::move(given));
    if (call.User.IsLeaving) throw Refusal(401);
    Route::Writer write = work(call);
    if (!route.Changes) return write;
    std::string text = write();
    StoreAnswer(call, text);
    return say(std::move(text));
}

}  // namespace

struct GameServer::Store {
    explicit Store(const Server::Options& options) : Db(OpenDatabase(options)), Key(LoadOrCreateKey(options, Db)) {}
    Database Db;
    std::string Key;  // secret
};

GameServer::GameServer(Server::Options options) : GameServer(options, Store(options)) {}

GameServer::GameServer(Server::Options options, Store store)
    : Options(std::move(options)),
      Key(MakeServerKey(store.Key)),
      Tokens(Base::Hmac(store.Key, "tokens")),
      Rules(Options.DataFolder),
      Definitions(Rules, store.Db),
      opened(std::move(store.Db)) {
    if (Settings.PublicCampaign.empty())
        ServerLog.Warn("settings.json: \"PublicCampaign\" is empty, so players can't join public games.");
    else if (!Definitions.FindCurrentID(Settings.PublicCampaign))
        throw std::runtime_error("settings.json: \"PublicCampaign\" names no online campaign: " +
                                 Settings.PublicCampaign);
}

// Determines what kind of request this is. Requests that can't be parsed are refused.
GameServer::Kind GameServer::Look(const Request& request) const try {
    Multiplayer::Parameters parameters;
    const Route* route = FindRoute(request.Method, request.Target, parameters);
    const auto session = Tokens.Read(request.Token, Options.Clock());
    Kind kind;
    kind.ClientOwner = Owner::At(request.From, session ? std::to_string(session->UserID) : "");
    if (!route) return kind;
    kind.MostBytes = route->MostBytes;
    kind.PlaysLevel = route->PlaysLevel;
    kind.IsLarge = route->IsLarge;
    kind.Changes = route->Changes;
    kind.IsAuthorized = session || route->RequiredRole == Multiplayer::Who::Anyone;
    return kind;
} catch (const std::exception&) {
    return {.IsAuthorized = false, .ClientOwner = Owner::At(request.From)};
}

// Logs the failure. The client only learns that something failed, because the details could contain data of the
// request. A repeated failure is logged once per minute.
Response GameServer::Fail(const Request& request, const std::string& why) {
    const std::string what = request.Target.substr(0, request.Target.find('?')) + ": " + why;
    if (Limits.ShouldLog(why, Options.Clock())) ServerLog.Error("{} {}", request.Method, what);
    return {500, ""};
}

// Excludes a damaged game from processing and logs the reason. Returns false if the game was already excluded.
bool GameServer::SetAside(Database& db, int32_t game, const std::string& why) {
    Transaction transaction(db, Database::Access::Changes);
    const bool isNew = db.Insert(AsideGame{game, why.substr(0, 1000), Options.Clock().Ticks});
    transaction.Commit();
    if (isNew) {
        ServerLog.Error(
            "Game {} is damaged and was set aside; all others continue. The server tries it again at its next start: "
            "see \"When something is damaged\" in server/HOSTING.md. {}",
            game, why);
    }
    return isNew;
}

Response GameServer::Answer(Database& db, const Request& request) {
    Multiplayer::Parameters parameters;
    const Route* route = FindRoute(request.Method, request.Target, parameters);
    if (!route) return {404, ""};
    if (request.Body.size() > route->MostBytes) return {413, ""};
    if (!Look(request).IsAuthorized) return {401, ""};
    Route::Work work;
    try {
        work = route->Read(request.Body);
    } catch (const JsonError&) {
        return {400, "bad_request"};
    }
    // A submitted level needs only read access until it has been replayed.
    const auto access = route->Changes && !route->PlaysLevel ? Database::Access::Changes : Database::Access::Reads;
    constexpr int MostAttempts = 3;  // enough for a restarted database or a deadlock of two transactions
    for (int attempt = 1;; ++attempt) {
        bool isCommitting = false;
        try {
            Call call(*this, db, request, parameters);
            Transaction transaction(db, access);
            LogIn(call, route->RequiredRole);
            const Route::Writer write = DoOnce(call, *route, work);
            isCommitting = true;
            Commit(call, transaction);
            return {200, write()};
        } catch (const Refusal& refusal) {
            return {refusal.Status, refusal.Key};
        } catch (const DamagedGame& game) {
            try {
                if (!SetAside(db, game.ID, game.what())) return {400, "game_is_damaged"};
            } catch (const DatabaseError& error) {
                return Fail(request, error.what());
            }
            --attempt;  // repeats the request, which no longer includes the damaged game
        } catch (const JsonError&) {
            return {400, "bad_request"};
        } catch (const UnstorableText&) {
            return {400, "bad_request"};
        } catch (const DatabaseError& error) {
            // Whether another attempt may succeed. If a commit fails, the change may still have happened, so the
            // request isn't repeated here; the client must check. Requests that failed because of a full disk or a lock
            // aren't repeated either.
            const bool mayPass = error.Fault == DatabaseFault::Other || error.Fault == DatabaseFault::Unreachable;
            const bool mayHaveHappened = isCommitting && route->Changes;
            if (mayHaveHappened || !mayPass || attempt == MostAttempts) return Fail(request, error.what());
        } catch (const std::exception& error) {
            return Fail(request, error.what());
        }
    }
}

void GameServer::Commit(Call& call, Transaction& transaction) {
    transaction.Commit();
    if (Options.Journal) std::ranges::for_each(call.News, Options.Journal);
    RunAfterCommit(call);
}

void GameServer::RunAfterCommit(Call& call) try {
    if (!call.Afterwards) return;
    Transaction transaction(call.Db, Database::Access::Changes);
    call.Afterwards();
    transaction.Commit();
} catch (const DatabaseError& error) {
    Fail(call.Request, error.what());
}

void GameServer::CheckDatabase() {
    Database db(Options.Database);
    db.CheckIntegrity();
    const Request nobody = MakeSystemRequest("start");
    Transaction transaction(db, Database::Access::Changes);
    Call call(*this, db, nobody);
    AdoptAbandonedGames(call);
    Commit(call, transaction);
}

bool GameServer::RunBackgroundTask(Database& db) {
    constexpr std::array Always{AdoptAbandonedGames, PlanChallenges};
    constexpr std::array InTurn{EndTurn,         FillCampaignWithAIs, FillMatchWithAIs,    PlayAiLevel,
                                EndExpiredMatch, DeletePlayerData,    DeleteUnusedAccount, DeleteOldGame};
    if (!db.IsThere()) {
        Fail(MakeSystemRequest("chores"),
             "The database file is missing, so current games can't be saved. Stop the server and restore the file.");
        return false;
    }
    try {
        for (const auto chore : Always) RunBackgroundTask(db, chore);
        const size_t first = NextChore;
        for (size_t i = 0; i < InTurn.size(); ++i) {
            const size_t place = (first + i) % InTurn.size();
            if (!RunBackgroundTask(db, InTurn[place])) continue;
            NextChore = place + 1;  // next time, starts with the next kind of task, so that all get a turn
            return true;
        }
    } catch (const DatabaseError& locked) {  // if the database is locked, none of the tasks can run
        Fail(MakeSystemRequest("chores"), locked.what());
    }
    return false;
}

// Runs one background task. Throws only if the database is locked.
bool GameServer::RunBackgroundTask(Database& db, const std::function<bool(Call&)>& chore) {
    const Request nobody = MakeSystemRequest("chores");
    Call call(*this, db, nobody);
    try {
        Transaction transaction(db, Database::Access::Changes);
        const bool wasNeeded = chore(call);
        Commit(call, transaction);
        return wasNeeded;
    } catch (const DatabaseError& error) {
        if (error.Fault == DatabaseFault::Locked) throw;
        return Postpone(call, error.what(), error.Fault == DatabaseFault::Damaged);
    } catch (const DamagedGame& game) {  // the damaged game isn't necessarily the one that the task is for
        call.Due = game.ID;
        call.IsGameDue = true;
        return Postpone(call, game.what(), true);
    } catch (const std::system_error& error) {  // a lack of threads or memory doesn't mean that the game is damaged
        return Postpone(call, error.what(), false);
    } catch (const std::bad_alloc& error) {
        return Postpone(call, error.what(), false);
    } catch (const std::exception& error) {
        return Postpone(call, error.what(), true);
    }
}

// Postpones a row for which a task failed, so that other rows get their turn. If the row is a damaged game, excludes it
// from processing and returns true. Other errors may be temporary, so the task is tried again later.
bool GameServer::Postpone(Call& call, const std::string& why, bool isDamaged) try {
    if (call.Due != 0) Postponed.Add(call.Due, call.Now);
    const bool isAside = call.Due != 0 && call.IsGameDue && isDamaged && SetAside(call.Db, call.Due, why);
    if (!isAside) Fail(call.Request, why);
    return isAside;
} catch (const DatabaseError& error) {
    Fail(call.Request, error.what());
    return false;
}

void PostponedRows::Add(int32_t id, DateTime now) {
    const std::lock_guard lock(mutex);
    until[id] = now.Ticks + 60 * DateTime::TicksPerSecond;
}

std::string PostponedRows::List(DateTime now) {
    const std::lock_guard lock(mutex);
    std::erase_if(until, [&](const auto& row) { return row.second <= now.Ticks; });
    std::string ids = "0";
    for (const auto& [id, end] : until) ids += ", " + std::to_string(id);
    return ids;
}

std::optional<std::string> GameServer::DeletePlayer(Database& db, const std::string& friendCode) {
    const Request nobody = MakeSystemRequest("deletion");
    std::optional<User> user;
    const auto work = [&](const std::function<bool(Call&)>& step) {
        try {
            Transaction transaction(db, Database::Access::Changes);
            Call call(*this, db, nobody);
            const bool hasMore = step(call);
            transaction.Commit();
            return hasMore;
        } catch (const DamagedGame& game) {
            if (!SetAside(db, game.ID, game.what())) throw;
            return true;
        }
    };
    const auto begin = [&](Call& call) {
        user = db.Find<User>("WHERE FriendCode = UPPER(?) AND IsLeaving = 0", friendCode);
        if (!user) return false;
        call.User = *user;
        DeleteUserData(call);
        return true;
    };
    if (!work(begin)) return std::nullopt;
    while (work([&](Call& call) { return DeleteNextPart(call, user->ID); })) continue;
    return user->Name;
}

}  // namespace Gushmere::Server
