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

// The game's window and its OpenGL context. No display is needed if SDL_VIDEODRIVER=offscreen is set.
class Window {
public:
    explicit Window(const AppOptions& options);
    ~Window();

    // MayClose is called when the player tries to close the window. If it returns false, the window stays open. Poll
    // converts the system's events into input events, and returns false once the window was closed. Poll also handles
    // F11 and Alt+Enter, which switch to full screen and back.
    std::function<bool()> MayClose;
    bool Poll(Input& input, Screen& screen);
    void Wait(float seconds);  // waits for this time, or until Poll has new events
    void Present();
    bool IsSeen() const;    // false while the window is minimized or hidden
    bool HasLostPicture();  // true if the picture may be lost, because another window covered this one
    // Replaces a lost OpenGL context by a new one. Everything that was created in the old context becomes invalid.
    void RenewContext();
    void SetTitle(const std::string& title);
    void Raise();  // brings the window to the front; some desktops only highlight its icon
    void SetFullScreen(bool fullScreen);
    bool IsFullScreen() const;
    // Returns the window's size while it is neither full screen nor maximised. A new size takes effect when the window
    // returns to this state.
    WindowSize GetSize() const;
    void SetSize(WindowSize size);
    // Limits the size of the picture in full screen, in pixels, to help weak graphics cards. The picture keeps the
    // screen's aspect and is scaled to the whole screen. {} stands for the screen's own resolution.
    void SetFullScreenSize(WindowSize most);
    std::vector<WindowSize> GetDisplaySizes() const;  // the resolutions of the window's display, without duplicates

    // Sets the picture of the mouse pointer; x, y is its hot spot in pixels from the upper left. Null restores the
    // system's arrow.
    void SetPointer(const Picture* picture, int x = 0, int y = 0);

    // Starts text input, which StopTyping ends. SetTypingPlace tells the system where the text cursor is, so that input
    // methods can open their windows beside it.
    void StartTyping();
    void StopTyping();
    bool ShowsKeyboard() const;  // true while an on-screen keyboard covers the lower part of the screen
    void SetTypingPlace(const Rect& pixels, const Screen& screen);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

// Shows a message box of the system and waits until the player closes it. For use when the game has no window.
void ShowSystemMessage(const std::string& title, const std::string& text);

}  // namespace Engine
