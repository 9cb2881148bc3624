#include "server/GameServer.hpp"

#include <array>
#include <filesystem>

#include "base/Log.hpp"
#include "core/records/Json.hpp"
#include "server/Call.hpp"
#include "server/Routes.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"
#include "server/games/Challenges.hpp"
#include "server/games/Clearing.hpp"
#include "server/games/Matches.hpp"

namespace Gushmere::Server {
namespace {

constexpr Base::Log ServerLog("Server");

Database OpenStore(const Options& options) {
    namespace fs = std::filesystem;
    if (fs::create_directories(options.Folder)) fs::permissions(options.Folder, fs::perms::owner_all);
    Database db(options.Database);
    MakeTables(db);
    db.Do("DELETE FROM asidegames");  // they may have been repaired
    return db;
}

void LogIn(Call& call, Multiplayer::Who may) {
    if (may == Multiplayer::Who::Anyone) return;
    const auto session = call.Server.Tokens.Read(call.Request.Token, call.Now);
    const auto user = session ? call.Db.Find<User>("WHERE ID = ?", session->UserID) : std::nullopt;
    if (!user) throw Refusal(401);
    if (user->Blocked) throw Refusal(403, "login_blocked");
    if (may == Multiplayer::Who::Administrator && !IsAdministrator(call.Server.Settings, *user)) throw Refusal(403);
    call.User = *user;
}

}  // namespace

GameServer::GameServer(Server::Options options) : GameServer(options, OpenStore(options)) {}

GameServer::GameServer(Server::Options options, Database db)
    : Options(std::move(options)), Tokens(Options.Folder), Rules(Options.DataFolder), Definitions(Rules, db) {}

GameServer::Kind GameServer::Look(const Request& request) const {
    Multiplayer::Parameters parameters;
    const Route* route = FindRoute(request.Method, request.Target, parameters);
    const auto session = Tokens.Read(request.Token, Options.Clock());
    Kind kind;
    kind.Sender = session ? std::to_string(session->UserID) : request.From;
    if (!route) return kind;
    kind.MostBytes = route->MostBytes;
    kind.PlaysLevel = route->PlaysLevel;
    kind.IsLarge = route->IsLarge;
    kind.IsWelcome = session || route->May == Multiplayer::Who::Anyone;
    return kind;
}

// Nobody is told more than that it failed: neither the log nor the player learns what was sent. What fails again and
// again is said once a minute.
Response GameServer::Fail(const Request& request, const std::string& why) {
    const std::string what = request.Target.substr(0, request.Target.find('?')) + ": " + why;
    if (Limits.MayAgain("log " + why, 1, Options.Clock())) ServerLog.Error("{} {}", request.Method, what);
    return {500, ""};
}

// Only the first one who meets a damaged game tells the log.
bool GameServer::SetAside(Database& db, int32_t game, const std::string& why) {
    db.Begin(Database::Access::Changes);
    const bool isNew = db.Insert(AsideGame{game, why.substr(0, 1000), Options.Clock().Ticks});
    db.Commit();
    if (isNew) {
        ServerLog.Error(
            "Game {} is damaged and set aside, the others go on. It is tried again when the server starts. {}", game,
            why);
    }
    return isNew;
}

Response GameServer::Answer(Database& db, const Request& request) {
    Call call(*this, db, request);
    const Route* route = FindRoute(request.Method, request.Target, call.Parameters);
    if (!route) return {404, ""};
    if (request.Body.size() > route->MostBytes) return {413, ""};
    if (!Look(request).IsWelcome) return {401, ""};
    Route::Work work;
    try {
        work = route->Read(request.Body);
    } catch (const JsonError&) {
        return {400, "bad_request"};
    }
    // A level is only read until it has been played.
    const auto access = route->Changes && !route->PlaysLevel ? Database::Access::Changes : Database::Access::Reads;
    constexpr int MostAttempts = 3;  // where the database was restarted, or two transactions waited for each other
    for (int attempt = 1;; ++attempt) {
        try {
            db.Begin(access);
            LogIn(call, route->May);
            const Route::Writer write = work(call);
            try {
                db.Commit();
            } catch (const DatabaseError& error) {  // it may have happened: whoever asked has to look
                db.Rollback();
                return Fail(request, error.what());
            }
            return {200, write()};
        } catch (const Refusal& refusal) {
            db.Rollback();
            return {refusal.Status, refusal.Key};
        } catch (const DamagedGame& game) {
            db.Rollback();
            if (!SetAside(db, game.ID, game.what())) return {400, "game_is_damaged"};
            --attempt;  // each one is set aside once, and the rest is answered
            continue;
        } catch (const JsonError&) {
            db.Rollback();
            return {400, "bad_request"};
        } catch (const UnstorableText&) {
            db.Rollback();
            return {400, "bad_request"};
        } catch (const DatabaseError& error) {
            if (attempt == MostAttempts) return Fail(request, error.what());
        } catch (const std::exception& error) {
            db.Rollback();
            return Fail(request, error.what());
        }
        try {
            db.Rollback();
        } catch (const DatabaseError& error) {
            return Fail(request, error.what());
        }
    }
}

void GameServer::ExpectWell() {
    Database db(Options.Database);
    db.ExpectSound();
    const Request nobody{"", "start", "", "", "", ""};
    db.Begin(Database::Access::Changes);
    Call call(*this, db, nobody);
    TakeOverGames(call);
    db.Commit();
}

bool GameServer::DoChore(Database& db) {
    constexpr std::array Chores{TakeOverGames,  PlanChallenges, EndTurn,    FillWithMachines, FillMatchWithMachines,
                                PlayForMachine, EndLateMatch,   ClearGames, PackOldRecord};
    const Request nobody{"", "chores", "", "", "", ""};
    if (!db.IsThere()) {
        Fail(nobody,
             "The database's file is gone, and what is played now is lost. Stop the server and put the file back.");
        return false;
    }
    for (const auto chore : Chores) {
        Call call(*this, db, nobody);
        try {
            db.Begin(Database::Access::Changes);
            const bool wasNeeded = chore(call);
            db.Commit();
            if (wasNeeded) return true;
        } catch (const DatabaseError& error) {
            Fail(nobody, error.what());
            db.Rollback();
        } catch (const std::exception& error) {
            db.Rollback();
            if (!call.Game) {
                Fail(nobody, error.what());
            } else if (SetAside(db, call.Game, error.what())) {
                return true;
            }
        }
    }
    return false;
}

std::optional<std::string> GameServer::DeletePlayer(Database& db, const std::string& friendCode) {
    const Request nobody{"", "deletion", "", "", "", ""};
    db.Begin(Database::Access::Changes);
    try {
        Call call(*this, db, nobody);
        const auto user = db.Find<User>("WHERE FriendCode = UPPER(?)", friendCode);
        if (user) {
            call.User = *user;
            DeleteUserData(call);
        }
        db.Commit();
        return user ? std::optional(user->Name) : std::nullopt;
    } catch (...) {
        db.Rollback();
        throw;
    }
}

}  // namespace Gushmere::Server
