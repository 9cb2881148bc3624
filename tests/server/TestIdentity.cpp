#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "core/multiplayer/Sites.hpp"
#include "server/store/Tables.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/PostgresServer.hpp"
#include "tests/server/ServerProcess.hpp"
#include "tests/server/TestServer.hpp"

// Tests that nobody can log in as somebody else, even with overheard, copied or forwarded data.
using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;
namespace fs = std::filesystem;

namespace {

constexpr const char* Domain = "https://play.example.org";

void EnableTls(Server::Settings& settings) { settings.PlainHttp = false; }
void SetUpProxy(Server::Settings& settings) {
    settings.BehindProxy = true;
    settings.PublicAddress = Domain;
}

Models::LoginQuestion AskLoginQuestion(const std::string& address) {
    return Player{.Address = address}.Ask(Endpoints::GetLoginQuestion);
}
std::string TryLogin(const std::string& address, const Models::KeyLogin& login) {
    return Player{.Address = address}.Refusal(Endpoints::LogInWithKey, {}, login);
}

}  // namespace

TEST_CASE("a key login stores only the public key, and an observer can't reuse it") {
    TestServer server;
    const Player ada = server.LogInWithKey("ada");
    CHECK(server.LogInWithKey("ada").ID == ada.ID);
    CHECK(server.LogInWithKey("bob").ID != ada.ID);

    const std::string site = server.Address, question = AskLoginQuestion(site).Question;
    const Models::KeyLogin good = SignLogin("ada", site, question);
    Models::KeyLogin forged = SignLogin("eve", site, question);
    forged.Key = good.Key;
    CHECK(TryLogin(site, forged) == "401");
    for (const std::string& nonsense : {std::string(), std::string("x"), std::string("1.2"), "9" + question,
                                        std::string("99999999999999999999999.x")}) {
        CHECK(TryLogin(site, SignLogin("ada", site, nonsense)) == "401");
    }
    server.Pass(11min);
    CHECK(TryLogin(site, good) == "401");

    // Anybody can claim to have a publisher's user number, so a number alone must not be enough for a login.
    const auto account = server.OpenStore().Find<Server::User>("WHERE ID = ?", ada.ID)->Account;
    for (const std::string& number : {account, good.Key, std::to_string(ada.ID)}) {
        CHECK(server.LogIn(number, "a guess").ID != ada.ID);
    }
    CHECK(server.LogInWithKey("ada").ID == ada.ID);
}

TEST_CASE("a server that forwards another one's login challenge can't use the answer there") {
    for (const auto& choose : {EnableTls, SetUpProxy, +[](Server::Settings&) {}}) {
        TestServer real(choose), hostile(EnableTls);
        const std::string domain = real.Game->Settings.PublicAddress;
        const auto asked = AskLoginQuestion(real.Address);
        const std::string pin = Base::GetPin(asked.Server), evil = Base::GetPin(hostile.Game->Key.Public);
        const std::string own = !domain.empty() ? domain : real.Address.starts_with("https") ? pin : real.Address;
        CAPTURE(own);
        // The server signs the address that the client uses. The signature must not be valid for another address.
        CHECK(Base::IsSignedBy(asked.Server, Multiplayer::MakeLoginText(own, asked.Question), asked.Signature));
        for (const std::string& site :
             {evil, hostile.Address, std::string("https://evil.example.org"), std::string()}) {
            CAPTURE(site);
            CHECK_FALSE(
                Base::IsSignedBy(asked.Server, Multiplayer::MakeLoginText(site, asked.Question), asked.Signature));
            CHECK(TryLogin(real.Address, SignLogin("ada", site, asked.Question)) == "401");
        }
        CHECK(TryLogin(real.Address, SignLogin("ada", own, asked.Question)) == "200");
        CHECK(TryLogin(hostile.Address, SignLogin("ada", own, asked.Question)) == "401");
    }
}

TEST_CASE("a copy of the database doesn't allow logins, here or elsewhere") {
    TestServer server;
    const Player ada = server.LogInWithKey("ada"), bob = server.LogIn("4711", "sesame");
    const auto rows = server.OpenStore().List<Server::User>("");
    const auto identity = server.OpenStore().Find<Server::Identity>("").value();
    CHECK(identity.Secret.empty());
    for (const Server::User& user : rows) {
        for (const std::string& secret : {user.TokenHash, user.Mark, user.Account}) {
            if (secret.empty()) continue;
            CHECK_THROWS_AS(server.LogIn("4711", secret), Refused);
            CHECK(server.LogInWithKey(secret).ID != ada.ID);
        }
        const Server::Session session{user.ID, true, {DateTime::MaxTicks}, user.Mark};
        for (const std::string& key : {identity.PublicKey, user.Mark, std::string()}) {
            Player thief{.Address = server.Address};
            thief.Token = Server::Tokens(key).Write(session, user.Name, server.Game->Options.Clock());
            CHECK(thief.Refusal(Endpoints::GetFriends) == "401");
        }
    }
    CHECK(bob.Refusal(Endpoints::GetFriends) == "200");
    struct stat file {};
    REQUIRE(stat((server.Game->Options.Folder + "/server.key").c_str(), &file) == 0);
    CHECK((file.st_mode & 0777) == 0600);
}

TEST_CASE("web pages in a browser can't use a server, whatever name they use for it") {
    struct {
        std::string Header;  // the header to send; "PORT" stands for the server's port
        int Plain, Tls;
    } const cases[]{{"Host: localhost:PORT", 200, 200},     {"Host: 127.0.0.1:PORT", 200, 200},
                    {"Host: play.example.org", 200, 200},   {"Host: evil.example.org:PORT", 421, 200},
                    {"Host: play.example.org:1", 421, 200}, {"Host: 127.0.0.1.example.org:PORT", 421, 200},
                    {"Host: localhost:9", 421, 200},        {"Host: 192.168.77.77:PORT", 421, 200},
                    {"Host: localhost", 421, 200},          {"Host:", 421, 200},
                    {"Origin: http://localhost", 421, 421}, {"Origin: null", 421, 421}};
    for (const bool isPlain : {true, false}) {
        TestServer server([&](Server::Settings& settings) {
            settings.PlainHttp = isPlain;
            settings.PublicAddress = Domain;
        });
        for (const auto& one : cases) {
            CAPTURE(one.Header);
            const int wanted = isPlain ? one.Plain : one.Tls;
            std::string header = one.Header;
            if (const size_t port = header.find("PORT"); port != std::string::npos)
                header.replace(port, 4, server.Address.substr(server.Address.rfind(':') + 1));
            CHECK(AskWeb("GET", server.Address + "/version", "", "", {header}).Status == wanted);
        }
    }
}

TEST_CASE("players recognise a moved or restored server, and notice a different one") {
    if (WantsPostgres()) return;  // this test copies SQLite files; PostgreSQL has its own backup tool
    const fs::path home = fs::temp_directory_path() / ("gushmere-move-" + std::to_string(getpid()));
    fs::remove_all(home);
    const auto store = [&](const char* name) { return (home / name / "server.db").string(); };
    const auto make = [&](const char* name) {
        fs::create_directories(home / name);
        return std::make_unique<ServerProcess>(home / name, "sqlite3:" + store(name), FindFreePort());
    };
    const auto logIn = [](const ServerProcess& server) {
        const auto asked = AskLoginQuestion(server.Address());
        const Player ada{.Address = server.Address()};
        return ada.Ask(Endpoints::LogInWithKey, {}, SignLogin("ada", Base::GetPin(asked.Server), asked.Question))
            .UserID;
    };
    const auto first = make("first");
    first->Start();
    const std::string key = AskLoginQuestion(first->Address()).Server;
    const int ada = logIn(*first);
    // An unencrypted request gets no answer, not even a redirect.
    CHECK(AskWeb("GET", "http" + first->Address().substr(5) + "/version").Status == 0);
    const std::string program = BuiltFolder + "/../server/gushmere-serve", backup = home / "gushmere.backup";
    REQUIRE(std::system(
                (program + " --data " + (home / "first").string() + " --backup " + backup + " > /dev/null").c_str()) ==
            0);
    first->Kill();
    first->Start();
    CHECK(AskLoginQuestion(first->Address()).Server == key);

    const auto second = make("second");
    second->Start();  // simulates a host who starts the server before restoring the backup
    CHECK(AskLoginQuestion(second->Address()).Server != key);
    second->Kill();
    for (const char* part : {"", "-wal", "-shm"}) fs::remove(store("second") + part);
    fs::copy_file(backup, store("second"));
    second->Start();
    CHECK(AskLoginQuestion(second->Address()).Server == key);
    CHECK(logIn(*second) == ada);
    CHECK(Server::Database("sqlite3:" + store("second")).Find<Server::Identity>("")->Secret.empty());
    const std::string secret = Server::ReadServerKey(home / "second");
    for (const auto& file : fs::directory_iterator(home / "second")) {
        if (file.path().filename() == "server.key") continue;
        CAPTURE(file.path().string());
        CHECK(Base::ReadText(file.path()).find(secret) == std::string::npos);
    }
    second->Kill();
    fs::remove_all(home);
}
