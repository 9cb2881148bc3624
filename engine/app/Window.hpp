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

// Size of a window or a display, in points of the desktop.
struct WindowSize {
    int Width = 0, Height = 0;
    bool operator==(const WindowSize&) const = default;
};

// The game's window and its OpenGL context. With SDL_VIDEODRIVER=offscreen it needs no display.
class Window {
public:
    explicit Window(const AppOptions& options);
    ~Window();

    // Turns the system's events into input events. F11 and Alt+Enter switch to full screen and back instead. Returns
    // false once the player has closed the window, unless MayClose returns false.
    std::function<bool()> MayClose;
    bool Poll(Input& input, Screen& screen);
    void Wait(float seconds);  // returns earlier if Poll has new events
    void Present();
    bool IsSeen() const;    // false while the window is minimized or hidden
    bool HasLostPicture();  // true if the window was covered since the last call: some desktops forget covered pictures
    // Replaces a lost OpenGL context by a new one. All objects of the old context are invalid afterwards.
    void RenewContext();
    void Raise();  // brings the window to the front, also if it is minimized; some desktops only highlight its icon
    void SetFullScreen(bool fullScreen);
    bool IsFullScreen() const;
    // The size while the window is neither full screen nor maximized. A new size takes effect when it is so again.
    WindowSize GetSize() const;
    void SetSize(WindowSize size);
    std::vector<WindowSize> GetDisplaySizes() const;  // the resolutions of the window's display, without duplicates

    // Sets the mouse pointer, which points with its pixel x, y from the upper left. Null restores the system's arrow.
    void SetPointer(const Picture* picture, int x = 0, int y = 0);

    // Start and end text input. SetTypingPlace tells the system where the caret is, for windows of input methods.
    void StartTyping();
    void StopTyping();
    bool ShowsKeyboard() const;  // true while an on-screen keyboard covers the lower part of the screen
    void SetTypingPlace(const Rect& pixels, const Screen& screen);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

// Shows a message box of the system and waits until the player closes it. For programs without a window.
void ShowSystemMessage(const std::string& title, const std::string& text);

}  // namespace Engine
