#include "engine/storage/SealedJson.hpp"

#include <fstream>
#include <nlohmann/json.hpp>

#include "base/Files.hpp"

namespace Engine {
namespace {

constexpr const char* Sum = "sum";

std::string GetChecksum(const nlohmann::json& object) {
    const std::string text = object.dump();
    return std::to_string(Base::Checksum({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
}

}  // namespace

std::string Seal(nlohmann::json object) {
    object[Sum] = GetChecksum(object);
    return object.dump(2);
}

nlohmann::json ReadSealed(const std::filesystem::path& file) {
    std::ifstream stream(file);
    auto json = stream ? nlohmann::json::parse(stream, nullptr, false) : nlohmann::json();
    if (!json.is_object() || !json.contains(Sum)) return json.is_object() ? json : nlohmann::json();
    const nlohmann::json sum = json[Sum];
    json.erase(Sum);
    return sum == GetChecksum(json) ? json : nlohmann::json();
}

}  // namespace Engine
