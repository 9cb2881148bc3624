/*
 * Runs a real game server inside the test process, with its own folder and database, a simulated
 * clock and a local address. The constructors gather the options and hand them to Start, which
 * creates the game server and then the web server that refers to it. Time stands still until a
 * test calls Sleep or Pass, and by default the chores wait for RunBackgroundTasks, so a test
 * decides what happens when. AskWeb sends the requests, the login methods turn their answers into
 * players, and PlayMatch produces a level's result to submit.
 */
#include "tests/server/TestServer.hpp"

#include <curl/curl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "base/Keys.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/RequestNumber.hpp"
#include "core/multiplayer/Sites.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/PostgresServer.hpp"
#include "tests/server/ServerProcess.hpp"

namespace Gushmere::Testing {
namespace {

// libcurl calls this for each piece of an answer, so it appends. Returning fewer bytes than it
// received would abort the transfer.
size_t Collect(const char* data, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(data, size * count);
    return size * count;
}

std::string MakeFolder() {
    // mkdtemp replaces the six X in the string itself and creates the folder, so tests running at
    // the same time get different ones.
    std::string folder = (std::filesystem::temp_directory_path() / "gushmere-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder");
    return folder;
}

}  // namespace

// Sends one request and waits for its answer. If the transfer fails, it doesn't throw, but leaves
// the answer's status at its initial value.
WebAnswer AskWeb(const std::string& method, const std::string& address, const std::string& token,
                 const std::string& body, const std::vector<std::string>& moreHeaders) {
    // A libcurl handle must not be used by two threads at once, so each thread has its own, which
    // is freed when the thread ends.
    thread_local const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    curl_easy_reset(curl.get());   // resets all options, but keeps the connections open
    constexpr long Seconds = 600;  // a busy machine with sanitizers can need minutes
    WebAnswer answer;
    curl_easy_setopt(curl.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_CUSTOMREQUEST, method.c_str());
    if (method != "GET") {
        curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
        // libcurl doesn't copy the body, so it must live until the request is done. Even an empty
        // body is set, and is then sent with length 0.
        curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDS, body.c_str());
    }
    curl_easy_setopt(curl.get(), CURLOPT_SSL_VERIFYPEER, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_SSL_VERIFYHOST, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    // A colon marks an IPv6 address, which is only told in a header, as a proxy would do. Any
    // other address becomes the real source of the connection; "host!" keeps libcurl from taking
    // it for the name of an interface.
    const bool isToldByProxy = AskingFrom.find(':') != std::string::npos;
    if (!AskingFrom.empty() && !isToldByProxy)
        curl_easy_setopt(curl.get(), CURLOPT_INTERFACE, ("host!" + AskingFrom).c_str());
    curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT, Seconds);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, Collect);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &answer.Body);
    // The empty header stops libcurl from announcing large bodies with "Expect: 100-continue" and
    // waiting for a reply before sending them.
    curl_slist* headers = curl_slist_append(nullptr, "Expect:");
    if (!token.empty()) headers = curl_slist_append(headers, ("Authorization: bearer " + token).c_str());
    if (isToldByProxy) headers = curl_slist_append(headers, ("X-Forwarded-For: " + AskingFrom).c_str());
    for (const std::string& header : moreHeaders) headers = curl_slist_append(headers, header.c_str());
    const auto isNumber = [](const std::string& header) { return header.starts_with(Multiplayer::RequestNumber); };
    // A test that repeats a request passes its own number. All others get a new one, from an
    // atomic counter because several threads may ask at once.
    if (std::ranges::none_of(moreHeaders, isNumber)) {
        static std::atomic<int> count = 0;
        headers = curl_slist_append(headers, fmt::format("{}: test-{}", Multiplayer::RequestNumber, ++count).c_str());
    }
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers);
    if (curl_easy_perform(curl.get()) == CURLE_OK) {
        long status = 0;
        curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        answer.Status = static_cast<int>(status);
    }
    curl_slist_free_all(headers);
    return answer;
}

TestServer::TestServer(const std::function<void(Server::Settings&)>& choose)
    : TestServer(choose, [](const std::string&, const std::string&) {}) {}

TestServer::TestServer(const std::function<void(Server::Settings&)>& choose,
                       const std::function<void(const std::string&, const std::string&)>& layOut)
    : ticks(std::make_shared<std::atomic<int64_t>>(DateTime::FromUnixSeconds(1'800'000'000).Ticks)),
      folder(MakeFolder()) {
    Server::Options options;
    options.Folder = folder;
    options.DataFolder = SourceFolder + "/data";
    options.Database = WantsPostgres() ? MakePostgresDatabase() : "sqlite3:" + folder + "/server.db";
    // Captures the shared counter and not this object, so that a sibling that copies the options
    // follows the same clock.
    options.Clock = [ticks = ticks] { return DateTime{ticks->load()}; };
    options.Settings.LoginsPerMinute = options.Settings.AccountsPerMinute = 1000;
    options.Settings.PlayersPerHousehold = 1000;  // all simulated players share this machine's address
    options.Settings.Chores = false;
    options.Settings.PlainHttp = true;
    // Threads of the server can write to the journal at the same time, hence the lock.
    options.Journal = [this](const std::string& line) {
        const std::lock_guard lock(journalMutex);
        Journal.push_back(line);
    };
    // Comes after the defaults above, so that a test can override each of them.
    if (choose) choose(options.Settings);
    // Lets a test prepare the folder and the database before the server opens them.
    layOut(folder, options.Database);
    Start(std::move(options));
}

// Starts another server on the same database and clock. Its own folder stays empty, so its
// destructor deletes nothing; the first server owns the files and should outlive it. The journal
// is cleared, because the copied function would write into the first server's.
TestServer::TestServer(const TestServer& sibling) : ticks(sibling.ticks) {
    Server::Options options = sibling.Game->Options;
    options.Journal = {};
    Start(std::move(options));
}

void TestServer::Start(Server::Options options) {
    const int port = FindFreePort();
    Address = fmt::format("{}://127.0.0.1:{}", IsUnencrypted(options.Settings) ? "http" : "https", port);
    // Behind a proxy, the game server has to know itself by its public address, while the tests
    // still connect to the local one.
    options.Address = options.Settings.BehindProxy ? options.Settings.PublicAddress : Address;
    Game = std::make_unique<Server::GameServer>(std::move(options));
    web = std::make_unique<Server::WebServer>(*Game, port);
}

TestServer::~TestServer() {
    // The web server refers to the game, so it has to stop first, and before its files disappear.
    web.reset();
    if (!folder.empty()) std::filesystem::remove_all(folder);
}

Player TestServer::LogIn(const std::string& publisherID, const std::string& secret) {
    Player player{.Address = Address};
    const auto login = player.Ask(Endpoints::AuthHalvaneUser, {}, {publisherID, secret, "", ""});
    player.Token = login.AuthToken;
    player.ID = login.UserID;
    player.Name = login.UserName;
    player.FriendCode = login.FriendCode;
    return player;
}

// The signature covers both the site and the question, so it fits neither another server nor
// another question.
Models::KeyLogin SignLogin(const std::string& seed, const std::string& site, const std::string& question) {
    const Base::SigningKey key(seed);
    return {key.Public, question, key.Sign(Multiplayer::MakeLoginText(site, question))};
}

Player TestServer::LogInWithKey(const std::string& seed) const {
    Player player{.Address = Address};
    const auto asked = player.Ask(Endpoints::GetLoginQuestion);
    const bool isPlain = IsUnencrypted(Game->Settings);
    // Without encryption there is no server key to name, so the address identifies the site.
    // Otherwise the pin of the key from the server's answer does.
    const std::string site =
        isPlain ? Multiplayer::NormalizeAddress(Game->Options.Address) : Base::GetPin(asked.Server);
    const auto login = player.Ask(Endpoints::LogInWithKey, {}, SignLogin(seed, site, asked.Question));
    player.Token = login.AuthToken;
    player.ID = login.UserID;
    return player;
}

Player TestServer::Join(const std::string& name) {
    Player player = LogIn("account of " + name, "secret of " + name);
    // Only a new account lacks a name. Joining again with the same name logs in to the existing
    // account.
    if (player.Name.empty()) player.Ask(Endpoints::RequestHalvaneUsername, {}, {name, 1, ""});
    player.Name = name;
    return player;
}

// Moves the clock for siblings too, but leaves the last signs of life of all processes as they
// are. After a long enough sleep, another server can take over the games.
void TestServer::Sleep(std::chrono::seconds time) { *ticks += time.count() * DateTime::TicksPerSecond; }

// Lets time pass as if all processes had kept running: each is marked as seen just now, so no
// server seems to have failed.
void TestServer::Pass(std::chrono::seconds time) {
    Sleep(time);
    OpenStore().Do("UPDATE processes SET Seen = ?", ticks->load());
}

// Stops listening before it opens the new port. Port 0 leaves the server unreachable, while the
// game server itself lives on.
void TestServer::MoveTo(int port) {
    web.reset();
    if (port) web = std::make_unique<Server::WebServer>(*Game, port);
}

void TestServer::RunBackgroundTasks() {
    Server::Database db = OpenStore();
    // A chore that stays due after its run would keep the loop going for ever. The limit turns
    // this into an error.
    constexpr int Most = 5000;
    for (int done = 0; Game->RunBackgroundTask(db); ++done) {
        if (done == Most) throw std::runtime_error("a chore that can't be done is found again for ever");
    }
}

// Builds the level from the server's rules and the match's information, plays it, and returns the
// score with the recorded commands. The style must be one that FindPlayStyle knows, since its
// result is used unchecked.
Models::SubmitSingleLevelModel PlayMatch(const TestServer& server, const Models::SingleGameLevelInfo& info,
                                         std::string_view style) {
    const LevelConfig rules = server.Game->Rules.GetLevelRules(info.LevelConfig, info.Upgrades, info.Campaign);
    const auto level = Level::Create(rules, LevelGenConfig::Classic(), info.ToLevelGenInput(), TenantLevelInput{}, true,
                                     true, false, Level::LATEST_REPLAY_VERSION);
    const int score = PlayLevel(*level, *FindPlayStyle(style));
    level->StoreWagonAssignmentCommands();
    return {score, ToBase64(level->Replay->Commands), Level::LATEST_REPLAY_VERSION};
}

}  // namespace Gushmere::Testing
