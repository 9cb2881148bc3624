#include "engine/app/Clipboard.hpp"

#include <SDL.h>

namespace Engine {
namespace {

std::string& Own() {
    static std::string text;
    return text;
}

}  // namespace

std::string GetClipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return Own();
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void SetClipboard(const std::string& text) {
    Own() = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

}  // namespace Engine
