#pragma once
#include <memory>
#include <string>

#include "engine/app/Screen.hpp"

namespace Engine {

struct AppOptions;
class Input;

// The system's window with its OpenGL context. SDL_VIDEODRIVER=offscreen gives one without a display.
class Window {
public:
    explicit Window(const AppOptions& options);
    ~Window();

    // Turns what happened into input events, besides F11 and Alt+Enter: they switch to full screen and back. False once
    // the player closed the window.
    bool Poll(Input& input, Screen& screen);
    void Present();
    // A new OpenGL context in place of a lost one. Nothing of the old one may be used any more.
    void RenewContext();
    void SetFullScreen(bool fullScreen);
    bool IsFullScreen() const;

    // While the player types: the on-screen keyboard, and the input method's window beside the caret.
    void StartTyping();
    void StopTyping();
    bool ShowsKeyboard() const;  // over the lower part of a phone's screen
    void SetTypingPlace(const Rect& pixels, const Screen& screen);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace Engine
