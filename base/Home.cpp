#include "base/Home.hpp"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <system_error>

namespace Base {

static std::optional<std::filesystem::path> Find(std::string_view name, const char* setting, const char* usual) {
    namespace Files = std::filesystem;
    const auto read = [](const char* variable) {
        const char* value = std::getenv(variable);
        return Files::path(value ? value : "");
    };
    const Files::path shared = read(setting), below = Files::path(usual) / name;
    if (shared.is_absolute()) return shared / name;  // a relative one would depend on the current folder
    Files::path home = read("HOME");
    std::error_code error;
    const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr;
    if (user) home = user->pw_dir;
    if (home.empty()) return std::nullopt;
    Files::create_directories(home / below.parent_path(), error);  // new users may lack ~/.local/share
    return error ? std::nullopt : std::optional(home / below);
}

std::optional<std::filesystem::path> FindOwnFolder(std::string_view name) {
    return Find(name, "XDG_DATA_HOME", ".local/share");
}
std::optional<std::filesystem::path> FindStateFolder(std::string_view name) {
    return Find(name, "XDG_STATE_HOME", ".local/state");
}

}  // namespace Base
