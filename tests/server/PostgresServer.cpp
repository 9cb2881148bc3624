#include "tests/server/PostgresServer.hpp"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "server/store/Database.hpp"
#include "tests/server/ServerProcess.hpp"

namespace Gushmere::Testing {
namespace {

namespace fs = std::filesystem;

void Run(const std::string& command) {
    if (std::system(command.c_str()) != 0) throw std::runtime_error("This failed: " + command);
}

// Runs a PostgreSQL server in a temporary folder. The server's socket is in the same folder, because the path of a
// socket must be short. If the tests run as root, the server runs as another user, because PostgreSQL refuses to run as
// root.
class PostgresServer {
public:
    PostgresServer() : Folder(fmt::format("/tmp/gushmere-pg-{}", getpid())) {
        for (const auto& version : fs::directory_iterator("/usr/lib/postgresql")) programs = version.path() / "bin";
        fs::create_directory(Folder);
        if (geteuid() == 0) {
            Run("chown nobody " + Folder);
            asNobody = "setpriv --reuid=nobody --regid=nogroup --clear-groups ";
        }
        Run(fmt::format("cd {0} && {1}{2}/initdb -D {0}/data -A trust -U postgres -E UTF8 --no-sync > /dev/null",
                        Folder, asNobody, programs.string()));
        std::ofstream(Folder + "/data/postgresql.conf", std::ios::app) << "fsync = off\n";
        Control("start");
    }
    ~PostgresServer() {
        Control("stop -m immediate");
        fs::remove_all(Folder);
    }
    void Control(const std::string& what) const {
        Run(fmt::format(
            "cd {0} && {1}{2}/pg_ctl -D {0}/data -l {0}/log -w -o \"-k {0} -c listen_addresses=127.0.0.1 -p {4} "
            "-c max_connections=200\" {3} > /dev/null",
            Folder, asNobody, programs.string(), what, Port));
    }
    std::string Address(const std::string& database) const {
        return fmt::format("postgresql:///{}?host={}&port={}&user=postgres", database, Folder, Port);
    }
    const std::string Folder;
    const int Port = FindFreePort();

private:
    fs::path programs;
    std::string asNobody;
};

// The processor time of a process and its finished children, and the id of its parent.
struct Usage {
    int Parent = 0;
    double Seconds = 0;
};
Usage ReadUsage(const fs::path& process) {
    std::ifstream file(process / "stat");
    std::string text;
    std::getline(file, text);
    // Skips the name of the process, which may contain any characters.
    std::istringstream rest(text.substr(std::min(text.size(), text.rfind(')') + 1)));
    std::string word;
    Usage usage;
    constexpr int Parent = 4, FirstTime = 14, LastTime = 17;
    for (int field = 3; field <= LastTime && rest >> word; ++field) {
        if (field == Parent) usage.Parent = std::stoi(word);
        if (field >= FirstTime) usage.Seconds += std::stod(word) / static_cast<double>(sysconf(_SC_CLK_TCK));
    }
    return usage;
}

PostgresServer& Running() {
    static PostgresServer server;
    return server;
}

std::string Create() {
    static int count = 0;
    const std::string name = fmt::format("game{}", ++count);
    Server::Database(Running().Address("postgres")).Do("CREATE DATABASE " + name);
    return name;
}

}  // namespace

bool WantsPostgres() {
    const char* store = std::getenv("GUSHMERE_STORE");
    return store && std::string_view(store) == "postgresql";
}

std::string MakePostgresDatabase() { return Running().Address(Create()); }

std::string MakePostgresDatabaseAtHost() {
    return fmt::format("postgresql://postgres@127.0.0.1:{}/{}", Running().Port, Create());
}

double PostgresSeconds() {
    if (!WantsPostgres()) return 0;
    int first = 0;
    std::ifstream(Running().Folder + "/data/postmaster.pid") >> first;
    double seconds = ReadUsage("/proc/" + std::to_string(first)).Seconds;
    for (const auto& process : fs::directory_iterator("/proc")) {
        const Usage usage = ReadUsage(process);
        if (usage.Parent == first) seconds += usage.Seconds;
    }
    return seconds;
}

void RestartPostgres() { Running().Control("restart -m immediate"); }

}  // namespace Gushmere::Testing
