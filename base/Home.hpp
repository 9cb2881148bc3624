#pragma once
#include <filesystem>
#include <optional>
#include <string_view>

namespace Base {

// Returns the folder of this name in the user's data directory: below XDG_DATA_HOME, or ~/.local/share by default.
// Empty if the user has no home directory, as is usual for services.
std::optional<std::filesystem::path> FindOwnFolder(std::string_view name);
// Returns the folder for data that only concerns this device: below XDG_STATE_HOME, or ~/.local/state by default.
std::optional<std::filesystem::path> FindStateFolder(std::string_view name);

}  // namespace Base
