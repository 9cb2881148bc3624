#include "base/Home.hpp"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <system_error>

namespace Base {

std::optional<std::filesystem::path> FindOwnFolder(std::string_view name) {
    namespace Files = std::filesystem;
    const auto read = [](const char* variable) {
        const char* value = std::getenv(variable);
        return Files::path(value ? value : "");
    };
    const Files::path shared = read("XDG_DATA_HOME"), below = Files::path(".local/share") / name;
    if (!shared.empty()) return shared / name;
    Files::path home = read("HOME");
    std::error_code error;
    const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr;
    if (user) home = user->pw_dir;
    if (home.empty()) return std::nullopt;
    Files::create_directories(home / below.parent_path(), error);
    return error ? std::nullopt : std::optional(home / below);
}

}  // namespace Base
