#pragma once
#include <sys/prctl.h>
#include <sys/wait.h>

#include <set>

#include "core/multiplayer/MpCampaign.hpp"
#include "server/GameServer.hpp"
#include "server/store/Tables.hpp"
#include "tests/client/journeys/Guest.hpp"

// Runs several players of a campaign, each in their own process, and restarts those who quit until the campaign is
// over.
namespace Gushmere::Client {

using Way = pid_t (*)(const Party&, const std::string&);
constexpr int ClosedGame = 7;  // the exit code of a player who closes the game and continues later

template <class Who>
pid_t Send(const Party& party, const std::string& name) {
    const pid_t process = ::fork();
    if (process != 0) return process;
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    try {
        Who guest(party, name);
        guest.Play();
        ::_exit(0);
    } catch (const Guest::ClosesGame&) {
        ::_exit(ClosedGame);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", name.c_str(), error.what());
    } catch (...) {
        std::fprintf(stderr, "%s: a requirement failed\n", name.c_str());
    }
    ::_exit(1);
}

// Runs all players until the campaign is over. Returns how often a player's process was killed and restarted. This only
// happens to the players in `mortals`.
inline int RunPlayers(const Party& party, const std::map<std::string, Way>& ways,
                      const std::set<std::string>& mortals) {
    std::map<pid_t, std::string> playing;
    for (const auto& [name, way] : ways) playing[way(party, name)] = name;
    int deaths = 0;
    while (!playing.empty()) {
        int end = 0;
        const pid_t process = ::waitpid(-1, &end, 0);
        const auto found = playing.find(process);
        REQUIRE(found != playing.end());  // fails if a server has stopped unexpectedly
        const std::string name = found->second;
        playing.erase(found);
        const bool isKilled = WIFSIGNALED(end) && WTERMSIG(end) == SIGKILL && mortals.contains(name);
        deaths += isKilled;
        if (isKilled || (WIFEXITED(end) && WEXITSTATUS(end) == ClosedGame)) {
            playing[ways.at(name)(party, name)] = name;
            continue;
        }
        CAPTURE(name);
        CHECK(WIFEXITED(end));
        CHECK(WEXITSTATUS(end) == 0);
        if (end == 0) continue;
        for (const auto& [other, who] : playing) ::kill(other, SIGKILL);
        for (const auto& [other, who] : playing) ::waitpid(other, nullptr, 0);
        FAIL("the others can't go on");
    }
    return deaths;
}

// Reads the campaign from the server's database.
inline Multiplayer::MpCampaign ReadCampaign(const Party& party) {
    using namespace Gushmere::Server;
    Options options;
    options.Folder = party.Folder;
    options.DataFolder = SourceFolder + "/data";
    options.Database = party.Database;
    GameServer server(options);
    Database db(party.Database);
    const auto games = db.List<GameRecord>("");
    REQUIRE(games.size() == 1);
    return Multiplayer::MpCampaign::FromStoredText(games[0].Record,
                                                   [&](int id) { return server.Definitions.Get(db, id); });
}

}  // namespace Gushmere::Client
