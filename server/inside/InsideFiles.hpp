#pragma once
#include <filesystem>

namespace Gushmere::Server {

// The state in which the internal server's database was found when it was opened.
enum class StoreState {
    Whole,
    Restored,  // the database was damaged and was replaced by an earlier backup
    Lost,      // the database was damaged and had no backup, so a new one was created
};

// Repairs the files before the server opens them. Damaged files are renamed, never deleted.
StoreState RepairFiles(const std::filesystem::path& folder);
// Writes a backup while the server is running.
void BackUpStore(const std::filesystem::path& folder);

std::string GetStoreAddress(const std::filesystem::path& folder);

}  // namespace Gushmere::Server
