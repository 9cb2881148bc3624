#include "server/Settings.hpp"

#include <filesystem>
#include <fstream>

#include "base/Files.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Server::Settings)

namespace Gushmere::Server {

Settings ReadSettings(const std::string& folder) {
    if (std::filesystem::create_directories(folder)) {
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    }
    const std::filesystem::path path = std::filesystem::path(folder) / "settings.json";
    if (std::filesystem::exists(path)) return FromJson<Settings>(Base::ReadText(path));
    std::ofstream(path) << ToJson(Settings(), 4) << "\n";
    return {};
}

}  // namespace Gushmere::Server
