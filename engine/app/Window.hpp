#pragma once
#include <memory>
#include <string>

#include "engine/app/Screen.hpp"

namespace Engine {

class Input;

// The system's window with its OpenGL context. SDL_VIDEODRIVER=offscreen gives one without a display.
class Window {
public:
    Window(const std::string& title, int width, int height, bool fullScreen);
    ~Window();

    // Turns what happened into input events. False once the player closed the window.
    bool Poll(Input& input, Screen& screen);
    void Present();
    // A new OpenGL context in place of a lost one. Nothing of the old one may be used any more.
    void RenewContext();
    void SetFullScreen(bool fullScreen);

    // While the player types: the on-screen keyboard, and the input method's window beside the caret.
    void StartTyping();
    void StopTyping();
    void SetTypingPlace(const Rect& pixels, const Screen& screen);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace Engine
