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
#include "server/games/Matches.hpp"

namespace Gushmere::Server {
namespace {

constexpr Base::Log ServerLog("Server");

// Nobody is told more than that it failed: neither the log nor the player learns what was sent.
Response Fail(const Request& request, const char* why) {
    ServerLog.Error("{} {}: {}", request.Method, request.Target.substr(0, request.Target.find('?')), why);
    return {500, ""};
}

Database OpenStore(const Options& options) {
    namespace fs = std::filesystem;
    if (fs::create_directories(options.Folder)) fs::permissions(options.Folder, fs::perms::owner_all);
    Database db(options.Database);
    MakeTables(db);
    return db;
}

void LogIn(Call& call, Multiplayer::Who may) {
    if (may == Multiplayer::Who::Anyone) return;
    const auto session = call.Server.Tokens.Read(call.Request.Token, call.Now);
    const auto user = session ? call.Db.Find<User>("WHERE ID = ?", session->UserID) : std::nullopt;
    if (!user) throw Refusal(401);
    if (user->Blocked) throw Refusal(403);
    if (may == Multiplayer::Who::Administrator && !IsAdministrator(call.Server.Settings, *user)) throw Refusal(403);
    call.User = *user;
}

}  // namespace

GameServer::GameServer(Server::Options options) : GameServer(options, OpenStore(options)) {}

GameServer::GameServer(Server::Options options, Database db)
    : Options(std::move(options)), Tokens(Options.Folder), Rules(Options.DataFolder), Definitions(Rules, db) {}

GameServer::Kind GameServer::GetKind(std::string_view method, std::string_view target) {
    Multiplayer::Parameters parameters;
    const Route* route = FindRoute(method, target, parameters);
    return route ? Kind{route->MostBytes, route->PlaysLevel} : Kind{};
}

Response GameServer::Answer(Database& db, const Request& request) {
    Call call(*this, db, request);
    const Route* route = FindRoute(request.Method, request.Target, call.Parameters);
    if (!route) return {404, ""};
    if (request.Body.size() > route->MostBytes) return {413, ""};
    constexpr int MostAttempts = 3;  // where the database was restarted, or two transactions waited for each other
    for (int attempt = 1;; ++attempt) {
        try {
            db.Begin(route->Changes ? Database::Access::Changes : Database::Access::Reads);
            LogIn(call, route->May);
            Response response{200, route->Run(call, request.Body)};
            try {
                db.Commit();
            } catch (const DatabaseError& error) {  // it may have happened: whoever asked has to look
                db.Rollback();
                return Fail(request, error.what());
            }
            return response;
        } catch (const Refusal& refusal) {
            db.Rollback();
            return {refusal.Status, refusal.Key};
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

bool GameServer::DoChore(Database& db) {
    constexpr std::array Chores{TakeOverGames,         PlanChallenges, EndTurn,     FillWithMachines,
                                FillMatchWithMachines, PlayForMachine, EndLateMatch};
    const Request nobody{"", "chores", "", "", "", ""};
    for (const auto chore : Chores) {
        try {
            db.Begin(Database::Access::Changes);
            Call call(*this, db, nobody);
            const bool wasNeeded = chore(call);
            db.Commit();
            if (wasNeeded) return true;
        } catch (const std::exception& error) {
            Fail(nobody, error.what());
            db.Rollback();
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
