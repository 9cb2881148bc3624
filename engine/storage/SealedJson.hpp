#pragma once
#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <string>

// Small files that people may look into, with a sum over all that stands there: one changed digit would still read. Who
// edits one by hand takes "sum" out.
namespace Engine {

std::string Seal(nlohmann::json object);  // as such a file holds it

// Null where there is none or it is damaged.
nlohmann::json ReadSealed(const std::filesystem::path& file);

}  // namespace Engine
