#pragma once
#include <filesystem>

namespace Engine {

// Where the game's files are: beside the program, as players have it, or else where the build put them.
std::filesystem::path FindFolder(const std::filesystem::path& name, const std::filesystem::path& ofBuild);

}  // namespace Engine
