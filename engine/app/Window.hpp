#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/app/Screen.hpp"

namespace Engine {

struct AppOptions;
class Input;
struct Picture;

// Of a window or a display, in points of the desktop.
struct WindowSize {
    int Width = 0, Height = 0;
    bool operator==(const WindowSize&) const = default;
};

// The system's window with its OpenGL context. SDL_VIDEODRIVER=offscreen gives one without a display.
class Window {
public:
    explicit Window(const AppOptions& options);
    ~Window();

    // Turns what happened into input events, besides F11 and Alt+Enter: they switch to full screen and back. False once
    // the player closed the window, unless MayClose holds him back.
    std::function<bool()> MayClose;
    bool Poll(Input& input, Screen& screen);
    void Wait(float seconds);  // or until there is something for Poll
    void Present();
    bool IsSeen() const;    // false while it is minimized or hidden
    bool HasLostPicture();  // since it was last asked: some desktops don't keep what other windows cover
    // A new OpenGL context in place of a lost one. Nothing of the old one may be used any more.
    void RenewContext();
    void Raise();  // before all others, also from the taskbar; some desktops only let it blink
    void SetFullScreen(bool fullScreen);
    bool IsFullScreen() const;
    // While it neither fills the screen nor is maximized. Set while it does, the size holds afterwards.
    WindowSize GetSize() const;
    void SetSize(WindowSize size);
    std::vector<WindowSize> GetDisplaySizes() const;  // that the display could show, each once

    // What the mouse moves, held at a pixel counted from the picture's upper left. None: the system's own arrow.
    void SetPointer(const Picture* picture, int x = 0, int y = 0);

    // While the player types: the on-screen keyboard, and the input method's window beside the caret.
    void StartTyping();
    void StopTyping();
    bool ShowsKeyboard() const;  // over the lower part of a phone's screen
    void SetTypingPlace(const Rect& pixels, const Screen& screen);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

// For a program without a window: one of the system's own, until the player has read it.
void ShowSystemMessage(const std::string& title, const std::string& text);

}  // namespace Engine
