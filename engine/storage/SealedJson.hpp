#pragma once
#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <string>

// Small readable files with a checksum, since a file in which one digit has changed would still be valid JSON. To edit
// one by hand, remove its "sum".
namespace Engine {

std::string Seal(nlohmann::json object);  // returns the file's contents with the checksum

// Returns null if the file is missing or damaged.
nlohmann::json ReadSealed(const std::filesystem::path& file);

}  // namespace Engine
