#include "server/serve/Backup.hpp"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <string_view>

#include "server/store/Database.hpp"

namespace Gushmere::Server {
namespace {

namespace fs = std::filesystem;

// Returns whether a file is the database itself or one of its accompanying files.
bool BelongsTo(const fs::path& database, const fs::path& file) {
    for (const char* part : {"", "-wal", "-shm", "-journal"}) {
        const fs::path own = database.string() + part;
        std::error_code error;
        if (fs::weakly_canonical(own) == fs::weakly_canonical(file) || fs::equivalent(own, file, error)) return true;
    }
    return false;
}

}  // namespace

std::string GetDatabaseFile(const std::string& database) {
    constexpr std::string_view Sqlite = "sqlite3:";
    return database.starts_with(Sqlite) ? database.substr(Sqlite.size()) : "";
}

void RequireDatabaseFile(const std::string& database) {
    const std::string file = GetDatabaseFile(database);
    if (file.empty() || fs::exists(file)) return;
    throw std::runtime_error("There is no database " + file +
                             ". Give the same --data and --database as when the server starts.");
}

// Writes to a temporary file first, so that the previous backup isn't replaced until the new one is complete.
void WriteBackup(const Options& options, const std::string& file) {
    const std::string& database = options.Database;
    const std::string source = GetDatabaseFile(database);
    if (source.empty()) {
        throw std::runtime_error(
            "--backup only supports SQLite. For PostgreSQL, run pg_dump --format=custom --file=FILE ADDRESS, with the "
            "address that --database has. The server may be running. server/HOSTING.md explains how to restore it.");
    }
    RequireDatabaseFile(database);
    if (!fs::exists(fs::path(options.Folder) / "server.key")) {
        throw std::runtime_error("There is no server.key in " + options.Folder +
                                 ", by which players know your server. Give the same --data as when it starts.");
    }
    const fs::path whole = fs::absolute(file), aside = whole.string() + ".new";
    if (BelongsTo(source, whole) || BelongsTo(source, aside)) {
        throw std::runtime_error(whole.string() + " is the server's own database: choose another name for the backup.");
    }
    if (!fs::is_directory(whole.parent_path())) {
        throw std::runtime_error("There is no folder " + whole.parent_path().string() + " for the backup.");
    }
    fs::remove(aside);
    try {
        Database(database).Backup(aside);
        Database("sqlite3:" + aside.string()).Do("UPDATE identity SET Secret = ?", ReadServerKey(options.Folder));
        const int written = open(aside.c_str(), O_RDONLY | O_CLOEXEC);
        const bool isSafe = written >= 0 && fsync(written) == 0;
        if (written >= 0) close(written);
        if (!isSafe) throw std::runtime_error(aside.string() + " can't be written.");
        fs::rename(aside, whole);
    } catch (const std::exception&) {  // deletes the incomplete file, which could fill up the disk
        std::error_code none;
        for (const char* part : {"", "-journal"}) fs::remove(aside.string() + part, none);
        throw;
    }
    std::printf(
        "%s holds all that is played here, and the key by which players know this server: keep it to yourself. To go "
        "back to it, stop the server, delete %s-wal and %s-shm, and put it in the place of %s.\n",
        whole.c_str(), source.c_str(), source.c_str(), source.c_str());
}

}  // namespace Gushmere::Server
