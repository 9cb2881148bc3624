#pragma once
#include <filesystem>

namespace Engine {

// Returns the folder `name` beside the program, where installed games have their files. If that folder doesn't exist,
// returns `ofBuild`.
std::filesystem::path FindFolder(const std::filesystem::path& name, const std::filesystem::path& ofBuild);

}  // namespace Engine
