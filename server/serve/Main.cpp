#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "base/Files.hpp"
#include "base/Home.hpp"
#include "base/Log.hpp"
#include "server/web/WebServer.hpp"

using namespace Gushmere;

namespace {

constexpr int UsualPort = 8190;

std::string TakeOption(std::vector<std::string>& words, const std::string& name, std::string otherwise) {
    for (size_t i = 0; i < words.size(); ++i) {
        if (words[i] != name) continue;
        if (i + 1 == words.size()) throw std::runtime_error(name + " wants a value");
        otherwise = words[i + 1];
        words.erase(words.begin() + static_cast<std::ptrdiff_t>(i), words.begin() + static_cast<std::ptrdiff_t>(i) + 2);
        --i;
    }
    return otherwise;
}

int ReadPort(const std::string& text) {
    int port = -1;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    if (!isNumber || port < 0 || port > 65535) throw std::runtime_error("--port is a number up to 65535");
    return port;
}

std::string GetUsualFolder() {
    if (const auto folder = Base::FindOwnFolder("gushmere-server")) return *folder;
    const std::filesystem::path here = std::filesystem::current_path() / ".local/share/gushmere-server";
    std::printf("This user has no home: the server keeps its files in %s. --data names another folder.\n",
                here.c_str());
    return here;
}

std::string GetHostName() {
    char name[256] = "localhost";
    gethostname(name, sizeof name - 1);
    return name;
}

void DeletePlayer(Server::GameServer& server, const std::string& friendCode) {
    Server::Database db(server.Options.Database);
    const auto name = server.DeletePlayer(db, friendCode);
    if (!name) {
        throw std::runtime_error("Nobody here has the friend code " + friendCode +
                                 ". Are --data and --database those of your server?");
    }
    std::printf("%s is deleted, with all that this server kept of them.\n",
                (name->empty() ? friendCode : *name).c_str());
}

constexpr std::string_view Sqlite = "sqlite3:";

// Accounts and games would seem to be lost.
void WarnOfNewDatabase(const Server::Options& options) {
    const bool isFile = options.Database.starts_with(Sqlite);
    if (!isFile || std::filesystem::exists(options.Database.substr(Sqlite.size()))) return;
    if (!std::filesystem::exists(options.Folder + "/token.key")) return;  // the first time
    Base::Log("Server").Warn(
        "There is no {} any more: a new one begins. If yours lies elsewhere, name it with --database.",
        options.Database.substr(Sqlite.size()));
}

// Aside first: whoever copies it away meanwhile gets the last whole one.
void Backup(const std::string& database, const std::string& file) {
    namespace fs = std::filesystem;
    if (!database.starts_with(Sqlite)) {
        throw std::runtime_error(
            "PostgreSQL has a tool for that, also while the server runs: pg_dump --format=custom "
            "--file=FILE ADDRESS, with the address that --database has. pg_restore reads it.");
    }
    if (!fs::exists(database.substr(Sqlite.size()))) {
        throw std::runtime_error("There is no database " + database.substr(Sqlite.size()) +
                                 ". Are --data and --database those of your server?");
    }
    const fs::path whole = fs::absolute(file), aside = whole.string() + ".new";
    fs::remove(aside);
    umask(S_IRWXG | S_IRWXO);  // it holds what players log in with
    Server::Database(database).Backup(aside);
    const int written = open(aside.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSafe = written >= 0 && fsync(written) == 0;
    if (written >= 0) close(written);
    if (!isSafe) throw std::runtime_error(aside.string() + " can't be written.");
    fs::rename(aside, whole);
    std::printf(
        "%s holds all that is played here. To go back to it, stop the server, delete server.db-wal and "
        "server.db-shm, and put it in the place of server.db.\n",
        whole.c_str());
}

// With its time. Nobody fills the disk by sending nonsense.
void Say(Base::LogLevel, std::string_view line) {
    constexpr int MostInMinute = 300;
    static std::time_t minute = 0;
    static int lines = 0;
    const std::time_t now = std::time(nullptr);
    if (std::exchange(minute, now / 60) != now / 60) lines = 0;
    if (++lines > MostInMinute) return;
    if (lines == MostInMinute) line = "There is more to say than anybody reads: the rest of this minute is left out.";
    std::tm local{};
    char text[32] = "";
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", localtime_r(&now, &local));
    std::fprintf(stderr, "%s %.*s\n", text, static_cast<int>(line.size()), line.data());
}

// Beside the program, wherever that was moved to, or else where it was built.
std::filesystem::path FindData() {
    std::error_code error;
    const auto beside = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "data";
    return std::filesystem::is_directory(beside, error) ? beside : GUSHMERE_DATA_DIR;
}

}  // namespace

int main(int count, char** arguments) {
    Base::ConfigureLogging(Say, Base::LogLevel::Warn);
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        if (std::ranges::count(words, "--help")) {
            std::fputs(Base::ReadText(FindData() / "help/gushmere-serve.txt").c_str(), stdout);
            return 0;
        }
        const int port = ReadPort(TakeOption(words, "--port", std::to_string(UsualPort)));
        Server::Options options;
        options.Folder = TakeOption(words, "--data", "");
        if (options.Folder.empty()) options.Folder = GetUsualFolder();
        options.Database = TakeOption(words, "--database", "sqlite3:" + options.Folder + "/server.db");
        options.DataFolder = FindData();
        options.Journal = [](const std::string& line) {
            std::printf("%s\n", line.c_str());
            std::fflush(stdout);
        };
        const std::string unwanted = TakeOption(words, "--delete", ""), backup = TakeOption(words, "--backup", "");
        if (!words.empty())
            throw std::runtime_error("What does " + words.front() + " mean? --help lists all there is.");
        if (!backup.empty()) {
            Backup(options.Database, backup);
            return 0;
        }
        options.Settings = Server::ReadSettings(options.Folder);
        options.Address = options.Settings.PublicAddress;

        sigset_t ends;
        sigemptyset(&ends);
        for (const int signal : {SIGINT, SIGTERM}) sigaddset(&ends, signal);
        pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for all threads to come
        std::signal(SIGPIPE, SIG_IGN);
        WarnOfNewDatabase(options);
        Server::GameServer server(std::move(options));
        if (!unwanted.empty()) {
            DeletePlayer(server, unwanted);
            return 0;
        }
        server.ExpectWell();
        const Server::WebServer web(server, port);
        std::printf("Gushmere's server is ready: %s\n",
                    (server.Options.Address.empty() ? "http://" + GetHostName() + ":" + std::to_string(web.Port())
                                                    : server.Options.Address)
                        .c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
        return 0;
    } catch (const Server::DatabaseError& error) {
        const bool isAway = error.Fault == Server::DatabaseFault::Unreachable;
        Base::Log("Server").Error("{}.{}", error.what(), isAway ? " Does it run, and is its address right?" : "");
        return 1;
    } catch (const std::exception& error) {
        Base::Log("Server").Error("{}", error.what());
        return 1;
    }
}
