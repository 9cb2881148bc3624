#pragma once
#include <filesystem>

namespace Gushmere::Server {

// What became of the file with the games of the server inside, when it was opened.
enum class StoreState {
    Whole,
    Restored,  // damaged: set aside, and the copy of an earlier start took its place
    Lost,      // damaged, and there is no copy: it begins anew
};

// Before the server opens its files. What is damaged is set aside, never deleted.
StoreState MendFiles(const std::filesystem::path& folder);
// A copy to fall back on, from a server that runs.
void CopyStore(const std::filesystem::path& folder);

std::string GetStoreAddress(const std::filesystem::path& folder);

}  // namespace Gushmere::Server
