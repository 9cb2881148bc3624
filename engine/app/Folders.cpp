#include "engine/app/Folders.hpp"

#include <SDL.h>

namespace Engine {

std::filesystem::path FindFolder(const std::filesystem::path& name, const std::filesystem::path& ofBuild) {
    char* base = SDL_GetBasePath();
    const std::filesystem::path beside = std::filesystem::path(base ? base : "") / name;
    SDL_free(base);
    return std::filesystem::is_directory(beside) ? beside : ofBuild;
}

}  // namespace Engine
