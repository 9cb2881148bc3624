#include "engine/app/Platform.hpp"

#include <SDL.h>

#include <string_view>

namespace Engine {

bool IsPhone() {
    const std::string_view system = SDL_GetPlatform();
    return system == "Android" || system == "iOS";
}

}  // namespace Engine
