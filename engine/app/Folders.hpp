#pragma once
#include <filesystem>

namespace Engine {

// Returns the folder `name` beside the program, where an installed game has its files, or `ofBuild` if there is none.
std::filesystem::path FindFolder(const std::filesystem::path& name, const std::filesystem::path& ofBuild);

}  // namespace Engine
