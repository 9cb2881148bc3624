#pragma once
#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <string>

// Small readable files with a checksum. Without it, a file in which a digit has changed would still look valid. To edit
// such a file by hand, remove its "sum".
namespace Engine {

std::string Seal(nlohmann::json object);  // returns the file's contents with the checksum

// Reads a file that was written with Seal. Returns null if it's missing or damaged.
nlohmann::json ReadSealed(const std::filesystem::path& file);

}  // namespace Engine
