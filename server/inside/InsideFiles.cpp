#include "server/inside/InsideFiles.hpp"

#include <fstream>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "server/store/Database.hpp"

namespace Gushmere::Server {
namespace {

namespace fs = std::filesystem;

constexpr Base::Log ServerLog("Server");

fs::path GetStorePath(const fs::path& folder) { return folder / "server.db"; }
fs::path GetBackupPath(const fs::path& folder) { return folder / "server_backup.db"; }
std::string GetAddress(const fs::path& store) { return "sqlite3:" + store.string(); }

// Returns true also if the database can't be checked, for example because another program has locked it. The server
// then reports the problem when it starts.
bool IsUndamaged(const fs::path& store) {
    try {
        Database(GetAddress(store)).CheckIntegrity();
        return true;
    } catch (const DatabaseError& error) {
        return error.Fault != DatabaseFault::Damaged;
    }
}

// Returns whether files in the folder can be opened. If not, the problem is temporary, and the database isn't damaged.
bool CanOpenFiles(const fs::path& folder, const fs::path& file) {
    constexpr size_t SomeBytes = 1 << 16;
    const fs::path probe = folder / "probe";
    const bool isWritten = (std::ofstream(probe) << std::string(SomeBytes, ' ') << std::flush).good();
    std::error_code ignored;
    fs::remove(probe, ignored);
    return isWritten && std::ifstream(file).good();
}

// Renames a damaged database together with its write-ahead log, because a new database would otherwise adopt the log.
void ArchiveDatabase(const fs::path& store) {
    const fs::path aside = fs::exists(store) ? Base::SetAside(store) : Base::GetAsideName(store);
    for (const char* part : {"-wal", "-shm"}) {
        std::error_code none;
        fs::rename(store.string() + part, aside.string() + part, none);
    }
}

}  // namespace

std::string GetStoreAddress(const fs::path& folder) { return GetAddress(GetStorePath(folder)); }

StoreState RepairFiles(const fs::path& folder) {
    const fs::path store = GetStorePath(folder), copy = GetBackupPath(folder);
    if (fs::exists(store)) {
        const bool isEmptied = fs::file_size(store) == 0 && fs::exists(copy);
        if (!isEmptied && IsUndamaged(store)) return StoreState::Whole;
        // If files can't be opened at all, the database isn't necessarily damaged. The server reports the actual
        // problem when it starts.
        if (!CanOpenFiles(folder, store)) return StoreState::Whole;
        ServerLog.Error("{} is damaged and was renamed.", store.string());
    } else if (!fs::exists(copy)) {
        return StoreState::Whole;
    }
    ArchiveDatabase(store);
    if (!fs::exists(copy) || !IsUndamaged(copy)) return StoreState::Lost;
    fs::copy_file(copy, store);
    return StoreState::Restored;
}

void BackUpStore(const fs::path& folder) {
    const fs::path made = folder / "server_backup.new";
    try {
        fs::remove(made);
        Database(GetStoreAddress(folder)).Backup(made);
        fs::rename(made, GetBackupPath(folder));
    } catch (const std::exception& error) {
        ServerLog.Warn("The internal server's games couldn't be backed up: {}", error.what());
        std::error_code ignored;
        fs::remove(made, ignored);
    }
}

}  // namespace Gushmere::Server
