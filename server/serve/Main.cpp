#include <sys/stat.h>

#include <algorithm>
#include <cctype>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "base/Files.hpp"
#include "base/Home.hpp"
#include "base/Log.hpp"
#include "base/Options.hpp"
#include "base/ParseNumber.hpp"
#include "server/serve/Addresses.hpp"
#include "server/serve/Backup.hpp"
#include "server/serve/Reserve.hpp"
#include "server/web/WebServer.hpp"

using namespace Gushmere;

namespace {

constexpr int DefaultPort = 8190;

int ReadPort(const std::string& text) {
    const int port = Base::ParseNumber<int>(text).value_or(-1);
    if (port < 0 || port > 65535) throw std::runtime_error("--port needs a number up to 65535");
    return port;
}

std::string GetDefaultFolder() {
    if (const auto folder = Base::FindOwnFolder("gushmere-server")) return *folder;
    const std::filesystem::path here = std::filesystem::current_path() / ".local/share/gushmere-server";
    std::printf("This user has no home: the server keeps its files in %s. --data names another folder.\n",
                here.c_str());
    return here;
}

void DeletePlayer(Server::GameServer& server, const std::string& friendCode) {
    Server::Database db(server.Options.Database);
    const auto name = server.DeletePlayer(db, friendCode);
    if (!name) {
        throw std::runtime_error("No player has the friend code " + friendCode +
                                 ". Are --data and --database those of your server?");
    }
    std::printf("Deleted %s and all their data on this server.\n", (name->empty() ? friendCode : *name).c_str());
}

// Warns if the server would begin with an empty database although it has been used before.
void WarnOfNewDatabase(const Server::Options& options) {
    const std::string file = Server::GetDatabaseFile(options.Database);
    if (file.empty() || std::filesystem::exists(file)) return;
    // The first start of a server needs no warning: there is no key yet.
    if (!std::filesystem::exists(options.Folder + "/server.key")) return;
    Base::Log("Server").Warn(
        "The database {} is missing, so a new one is created. If yours is elsewhere, specify it with --database.",
        file);
}

// Prints the address and other data that friends need to connect, and where the server's data is stored.
void PrintStartMessage(const Server::Options& options, int port) {
    const Server::Settings& settings = options.Settings;
    const std::string own = Server::GetListenAddress(settings), colon = ":" + std::to_string(port);
    const std::string scheme = IsUnencrypted(settings) ? "http://" : "";
    const bool isOpen = own.empty() || own == "0.0.0.0" || own == "::";
    std::string text = "Gushmere's server is ready. In the game's main menu, press \"Join a server\" and enter\n";
    const auto tell = [&text](const std::string& address, const char* who) { text += "  " + address + who + "\n"; };
    const bool isHere = own.starts_with("127.") || own == "::1";
    if (!options.Address.empty()) tell(options.Address, "  from everywhere");
    if (settings.BehindProxy) {
        text += "Your proxy finds it at " + (isOpen ? "port " : scheme + own + ":") + std::to_string(port) + ".\n";
    } else if (isOpen) {
        for (const std::string& nearby : Server::FindOwnAddresses()) tell(scheme + nearby + colon, "  in this network");
        tell(scheme + "localhost" + colon, "  on this machine");
    } else {
        const std::string host = own.find(':') == std::string::npos ? own : "[" + own + "]";
        tell(scheme + host + colon, isHere ? "  on this machine, and nowhere else" : "  in its network");
    }
    if (options.Address.empty() && isOpen) text += "For friends outside this network, see server/HOSTING.md.\n";
    text += "Its data and settings.json are in " + options.Folder + "\n";
    std::fputs(text.c_str(), stdout);
    std::fflush(stdout);
}

// Returns a log line's kind, because the number of lines of each kind is limited. Lines from the simulation are grouped
// by their source, because players can cause many of them. Each message of the server itself is a separate kind, so it
// is always printed.
std::string FindKind(std::string_view line) {
    if (!line.starts_with("[Server]")) return std::string(line.substr(0, line.find(']')));
    std::string words(line);
    std::erase_if(words, [](unsigned char letter) { return std::isdigit(letter); });
    return words;
}

std::string GetTime() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    char text[32] = "";
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", localtime_r(&now, &local));
    return text;
}

// Prints a message with the time. Limits the number of similar messages, so that players can't fill the disk or hide
// important ones.
void Say(Base::LogLevel, std::string_view line) {
    constexpr int MostInMinute = 30;  // how many similar messages are printed in one minute
    static std::time_t minute = 0;
    static std::map<std::string, int> lines;
    const std::time_t now = std::time(nullptr);
    if (std::exchange(minute, now / 60) != now / 60) lines.clear();
    const int count = ++lines[FindKind(line)];
    if (count > MostInMinute) return;
    if (count == MostInMinute)
        line = "There are too many similar messages. No more of them are printed in this minute.";
    std::fprintf(stderr, "%s %.*s\n", GetTime().c_str(), static_cast<int>(line.size()), line.data());
}

// Returns the data folder beside the program or, if there is none, the one from which the program was built.
std::filesystem::path FindData() {
    std::error_code error;
    const auto beside = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "data";
    return std::filesystem::is_directory(beside, error) ? beside : GUSHMERE_DATA_DIR;
}

}  // namespace

int main(int count, char** arguments) {
    Base::ConfigureLogging(Say, Base::LogLevel::Warn);
    umask(S_IRWXG | S_IRWXO);  // other users of this machine can't read the server's files
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        if (std::ranges::count(words, "--help")) {
            std::fputs(Base::ReadText(FindData() / "help/gushmere-serve.txt").c_str(), stdout);
            return 0;
        }
        const int port = ReadPort(Base::TakeOption(words, "--port").value_or(std::to_string(DefaultPort)));
        Server::Options options;
        options.Folder = Base::TakeOption(words, "--data").value_or("");
        if (options.Folder.empty()) options.Folder = GetDefaultFolder();
        options.Database = Base::TakeOption(words, "--database").value_or("sqlite3:" + options.Folder + "/server.db");
        options.DataFolder = FindData();
        options.Journal = [](const std::string& line) {
            std::printf("%s %s\n", GetTime().c_str(), line.c_str());
            std::fflush(stdout);
        };
        const std::string unwanted = Base::TakeOption(words, "--delete").value_or(""),
                          backup = Base::TakeOption(words, "--backup").value_or("");
        if (!words.empty())
            throw std::runtime_error("Unknown option " + words.front() + ". Use --help for a list of all options.");
        if (!backup.empty()) {
            Server::WriteBackup(options, backup);
            return 0;
        }
        if (!unwanted.empty()) Server::RequireDatabaseFile(options.Database);
        options.Settings = Server::ReadSettings(options.Folder);
        options.Address = options.Settings.PublicAddress;

        sigset_t ends;
        sigemptyset(&ends);
        for (const int signal : {SIGINT, SIGTERM}) sigaddset(&ends, signal);
        pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // set before other threads start, since they inherit it
        std::signal(SIGPIPE, SIG_IGN);
        WarnOfNewDatabase(options);
        const Server::Reserve reserve(options.Database);
        Server::GameServer server(std::move(options));
        if (!unwanted.empty()) {
            DeletePlayer(server, unwanted);
            reserve.Keep();
            return 0;
        }
        server.CheckDatabase();
        reserve.Keep();
        const Server::WebServer web(server, port);
        PrintStartMessage(server.Options, web.Port());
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
