#include "tests/server/PostgresServer.hpp"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include "server/store/Database.hpp"

namespace Gushmere::Testing {
namespace {

namespace fs = std::filesystem;

void Run(const std::string& command) {
    if (std::system(command.c_str()) != 0) throw std::runtime_error("This failed: " + command);
}

// Runs in a temporary folder, on a socket there: the path of a socket must be short. It refuses root.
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
        Control("start");
    }
    ~PostgresServer() {
        Control("stop -m immediate");
        fs::remove_all(Folder);
    }
    void Control(const std::string& what) const {
        Run(
            fmt::format("cd {0} && {1}{2}/pg_ctl -D {0}/data -l {0}/log -w -o \"-k {0} -c listen_addresses='' "
                        "-c max_connections=200 -c fsync=off\" {3} > /dev/null",
                        Folder, asNobody, programs.string(), what));
    }
    std::string Address(const std::string& database) const {
        return fmt::format("postgresql:///{}?host={}&user=postgres", database, Folder);
    }
    const std::string Folder;

private:
    fs::path programs;
    std::string asNobody;
};

PostgresServer& Running() {
    static PostgresServer server;
    return server;
}

}  // namespace

bool WantsPostgres() {
    const char* store = std::getenv("GUSHMERE_STORE");
    return store && std::string_view(store) == "postgresql";
}

std::string MakePostgresDatabase() {
    static int count = 0;
    const std::string name = fmt::format("game{}", ++count);
    Server::Database(Running().Address("postgres")).Do("CREATE DATABASE " + name);
    return Running().Address(name);
}

void RestartPostgres() { Running().Control("restart -m immediate"); }

}  // namespace Gushmere::Testing
