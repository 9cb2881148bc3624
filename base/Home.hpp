#pragma once
#include <filesystem>
#include <optional>
#include <string_view>

namespace Base {

// The folder of this name where the system keeps a user's own files: below XDG_DATA_HOME, or .local/share at home.
// Nothing for who has no home, as services often do.
std::optional<std::filesystem::path> FindOwnFolder(std::string_view name);

}  // namespace Base
