/*
 * Runs a game server inside the fuzzing process and calls it directly, without a network. The
 * first input creates a Visitor, which starts the server in a temporary folder, logs in and
 * obtains two games. ListSoundRequests then turns the table of endpoints into requests with these
 * ids. Each input picks one request, damages its body and sometimes its target, and sends it. The
 * server, database and login are kept between inputs, so an answer can depend on earlier requests.
 */
#include <unistd.h>

#include <filesystem>

#include "base/Log.hpp"
#include "core/multiplayer/EndpointTexts.hpp"
#include "server/GameServer.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/fuzz/Damage.hpp"

// Sends every possible request of a logged-in user, with the ids of the user's own games. Each must get an answer and
// never cause an internal error.
namespace {

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

struct Visitor {
    Visitor() {
        Base::ConfigureLogging([](auto, std::string_view) {}, Base::LogLevel::Off);
        // The process id keeps fuzzers that run at the same time apart. Ids are reused, so a
        // folder left by an earlier process is deleted first.
        folder = std::filesystem::temp_directory_path() / ("gushmere-fuzz-" + std::to_string(::getpid()));
        std::filesystem::remove_all(folder);
        Server::Options options;
        options.Folder = folder;
        options.DataFolder = SourceFolder + "/data";
        options.Database = "sqlite3:" + folder.string() + "/server.db";
        options.Settings.Alone = true;
        options.Settings.LevelSeconds = 0.1;
        // A fuzzer sends far more requests per minute than a user, and would otherwise mostly test
        // the limits.
        options.Settings.SearchesPerMinute = options.Settings.CodesPerMinute = options.Settings.InvitationsPerMinute =
            1'000'000;
        server = std::make_unique<Server::GameServer>(options);
        db = std::make_unique<Server::Database>(options.Database);
        server->RunBackgroundTask(*db);
        // The login must come first, because Ask sends the token with each request. It is still
        // empty here, and both requests for games below need it.
        const auto login = Ask("POST", "/halvane/authenticate", R"({"UserId":"7","Token":"secret"})");
        token = FromJson<Models::HalvaneAuthUserResponse>(login.Body).AuthToken;
        game = std::to_string(FromJson<Models::RoomBegin>(Ask("GET", "/matchmaking/findroom", "").Body).GameID);
        match = std::to_string(
            FromJson<Models::SingleGameLevelInfo>(Ask("GET", "/matchmaking/findsinglegame", "").Body).MatchID);
    }
    ~Visitor() { std::filesystem::remove_all(folder); }

    Server::Response Ask(const std::string& method, const std::string& target, const std::string& body) {
        return server->Answer(*db, {method, target, token, body, "here", "here", {}, std::to_string(++asked)});
    }

    std::filesystem::path folder;
    std::unique_ptr<Server::GameServer> server;
    std::unique_ptr<Server::Database> db;
    std::string token, game, match;
    int asked = 0;
};

struct Sound {
    std::string Method, Target, Body;
};

std::vector<Sound> ListSoundRequests(const Visitor& visitor) {
    std::vector<Sound> all;
    const auto add = [&]<class Request, class Answer>(const Endpoint<Request, Answer>& endpoint) {
        // Skips this request, because it would delete the account that all other requests need.
        if (endpoint.Name == "DeleteUserData") return;
        std::string target(endpoint.Path);
        // Replaces one placeholder per round until none is left. If the game's id is 12,
        // "/a/{game}/b/{id}" becomes "/a/12/b/7".
        for (size_t open = target.find('{'); open != std::string::npos; open = target.find('{')) {
            const size_t close = target.find('}', open);
            const std::string name = target.substr(open + 1, close - open - 1);
            target.replace(open, close + 1 - open,
                           name == "game"    ? visitor.game
                           : name == "match" ? visitor.match
                                             : "7");
        }
        // Gives each name in the query a value: "?id&version" first becomes "?id=7&version" and
        // then "?id=7&version=7". After the last name there is no "&", so the value is added at
        // the end.
        for (size_t name = target.find_first_of("?&"); name != std::string::npos;
             name = target.find_first_of("&", name + 1)) {
            target.insert(std::min(target.find('&', name + 1), target.size()), "=7");
        }
        all.push_back({endpoint.Method == Verb::Post    ? "POST"
                       : endpoint.Method == Verb::Patch ? "PATCH"
                                                        : "GET",
                       target, EndpointText<Request>::Write(Request())});
    };
#define ADD(Name, ...) add(Endpoints::Name);
    GUSHMERE_ENDPOINTS(ADD)
#undef ADD
    return all;
}

std::string Damaged(const std::string& text, const uint8_t* data, size_t size) {
    const Base::Bytes bytes = Testing::Damage({text.begin(), text.end()}, data, size);
    return {bytes.begin(), bytes.end()};
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Visitor visitor;
    // Must follow the visitor, whose ids become part of the requests.
    static const std::vector<Sound> requests = ListSoundRequests(visitor);
    if (size < 2) return 0;
    const Sound& sound = requests[data[0] % requests.size()];
    // A third of the values of the second byte also damage the target, with up to nine bytes:
    // Damage's first byte and two changes of four bytes. Of 30 bytes, 2 are used for the choices,
    // 9 for the target and 19 for the body.
    const size_t forTarget = data[1] % 3 == 0 ? std::min<size_t>(size - 2, 9) : 0;
    const std::string target = forTarget ? Damaged(sound.Target, data + 2, forTarget) : sound.Target;
    const auto answer =
        visitor.Ask(sound.Method, target, Damaged(sound.Body, data + 2 + forTarget, size - 2 - forTarget));
    if (answer.Status >= 500) std::abort();
    return 0;
}
