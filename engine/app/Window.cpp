#include "engine/app/Window.hpp"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/render/Picture.hpp"

namespace Engine {

constexpr int LeastWidth = 480, LeastHeight = 270;  // texts are illegible in smaller windows

struct Window::Parts {
    SDL_Window* Shown = nullptr;
    SDL_GLContext Context = nullptr;
    SDL_Rect Typing{};
    int Width = 0, Height = 0;  // size while the window is neither full screen nor maximized
    bool WasMaximized = false;  // whether the window was maximised before it became full screen
    WindowSize FullScreenSize;  // limits the size of the picture in full screen
    bool WasCovered = false;
    SDL_Cursor* Pointer = nullptr;

    // Returns the size of the picture that the game draws, in pixels. It always has the window's aspect.
    WindowSize GetPictureSize() const {
        WindowSize size{1, 1};
        SDL_GL_GetDrawableSize(Shown, &size.Width, &size.Height);
        if (FullScreenSize.Width <= 0 || !(SDL_GetWindowFlags(Shown) & SDL_WINDOW_FULLSCREEN)) return size;
        const auto width = static_cast<float>(size.Width), height = static_cast<float>(size.Height);
        const float wanted = std::min(static_cast<float>(FullScreenSize.Width) / width,
                                      static_cast<float>(FullScreenSize.Height) / height);
        const float scale = std::min(1.f, std::max({wanted, LeastWidth / width, LeastHeight / height}));
        return {static_cast<int>(std::lround(width * scale)), static_cast<int>(std::lround(height * scale))};
    }

    // Converts SDL's desktop points, whose y axis points down, to pixels.
    PixelPoint ToPixels(float x, float y) const {
        int width = 1, height = 1;
        SDL_GetWindowSize(Shown, &width, &height);
        const WindowSize picture = GetPictureSize();
        return {x * static_cast<float>(picture.Width) / static_cast<float>(width),
                static_cast<float>(picture.Height) * (1 - y / static_cast<float>(height))};
    }
};

namespace {

constexpr Uint32 WindowFlags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;

struct ContextKind {
    bool IsEs, ReportsLoss;  // IsEs: OpenGL ES; ReportsLoss: the driver can report a lost context
};
constexpr ContextKind ContextKinds[] = {{true, true}, {true, false}, {false, true}, {false, false}};

struct Place {
    int Width, Height;
    Uint32 Flags;
};

// Returns size and flags for the new window. If the window doesn't fit into the free part of the display, it is
// maximized. FrameRoom is the estimated height of the window's title bar, which only the system knows.
Place FindPlace(const AppOptions& options) {
    constexpr int FrameRoom = 40;
    const Uint32 flags = options.FullScreen ? Uint32{SDL_WINDOW_FULLSCREEN_DESKTOP} : 0;
    const Place wanted{options.Width, options.Height, flags};
    SDL_Rect free;
    if (!options.FitsDisplay || SDL_GetDisplayUsableBounds(0, &free) != 0) return wanted;
    if (wanted.Width <= free.w && wanted.Height + FrameRoom <= free.h) return wanted;
    const Uint32 maximized = flags | SDL_WINDOW_MAXIMIZED;
    // Keeps a size that fills the display exactly, because the settings offer it.
    if (wanted.Width <= free.w && wanted.Height <= free.h) return {wanted.Width, wanted.Height, maximized};
    return {std::min(wanted.Width, free.w * 9 / 10), std::min(wanted.Height, free.h * 9 / 10), maximized};
}

constexpr std::string_view NoDisplay =
    "There is no display to show the game on, as over ssh or in a console. Start it on a desktop.";

// Throws if there is no display. Some versions of SDL then choose a driver that draws invisibly, which is only right if
// the user has asked for it.
void RequireDisplay() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    const bool isUnseen = driver == "offscreen" || driver == "dummy" || driver == "evdev";
    if (!isUnseen || SDL_GetHint(SDL_HINT_VIDEODRIVER)) return;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error(std::string(NoDisplay));
}

bool SwitchesFullScreen(const SDL_Keysym& key) {
    return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT);
}

SDL_Window* Open(const std::string& title, const Place& place, ContextKind kind) {
    const bool es = kind.IsEs;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION,
                        kind.ReportsLoss ? SDL_GL_CONTEXT_RESET_LOSE_CONTEXT : SDL_GL_CONTEXT_RESET_NO_NOTIFICATION);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, es ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, es ? 0 : 3);
    return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, place.Width, place.Height,
                            WindowFlags | place.Flags);
}

}  // namespace

Window::Window(const AppOptions& options) : parts(std::make_unique<Parts>()) {
    // Disables SDL's own conversion between mouse events and touches. Poll already converts them, so each one would
    // otherwise be reported twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Without this hint, SDL drops a click that arrives together with the window's focus, as happens after a slow
    // frame.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw std::runtime_error(std::string(NoDisplay) + " (" + SDL_GetError() + ")");
    }
    RequireDisplay();
    const Place place = FindPlace(options);
    parts->Width = place.Width;
    parts->Height = place.Height;
    for (const ContextKind kind : ContextKinds) {
        parts->Shown = Open(options.Title, place, kind);
        parts->Context = parts->Shown ? SDL_GL_CreateContext(parts->Shown) : nullptr;
        if (parts->Context) break;
        if (parts->Shown) SDL_DestroyWindow(parts->Shown);
        parts->Shown = nullptr;
    }
    if (!parts->Context) {
        const std::string reason = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error(
            "The game needs OpenGL 3.3 or OpenGL ES 3.0, which this display doesn't offer. A newer graphics driver may "
            "help. (" +
            reason + ")");
    }
    SDL_SetWindowMinimumSize(parts->Shown, LeastWidth, LeastHeight);
    // Keeps SDL's OpenGL driver loaded: the next window opens faster, and some drivers crash when they are unloaded.
    [[maybe_unused]] static const int kept = SDL_GL_LoadLibrary(nullptr);
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();  // SDL starts with text input enabled
}

Window::~Window() {
    SDL_FreeCursor(parts->Pointer);
    SDL_GL_DeleteContext(parts->Context);
    SDL_DestroyWindow(parts->Shown);
}

void Window::RenewContext() {
    SDL_GL_DeleteContext(parts->Context);
    parts->Context = SDL_GL_CreateContext(parts->Shown);  // uses the attributes set when the window was opened
    if (!parts->Context) throw std::runtime_error(std::string("the graphics context is gone: ") + SDL_GetError());
    SDL_GL_SetSwapInterval(1);
}

void Window::Present() { SDL_GL_SwapWindow(parts->Shown); }

void Window::SetTitle(const std::string& title) { SDL_SetWindowTitle(parts->Shown, title.c_str()); }

void Window::Raise() {
    if (SDL_GetWindowFlags(parts->Shown) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(parts->Shown);
    SDL_RaiseWindow(parts->Shown);
}

bool Window::IsSeen() const { return !(SDL_GetWindowFlags(parts->Shown) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)); }

bool Window::HasLostPicture() { return std::exchange(parts->WasCovered, false); }

void Window::SetFullScreen(bool fullScreen) {
    if (fullScreen == IsFullScreen()) return;
    if (fullScreen) parts->WasMaximized = SDL_GetWindowFlags(parts->Shown) & SDL_WINDOW_MAXIMIZED;
    SDL_SetWindowFullscreen(parts->Shown, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (fullScreen) return;
    // Restores the window's size, because some desktops don't. SDL would otherwise keep a drawing area of the size of
    // the screen.
    SDL_SetWindowSize(parts->Shown, parts->Width, parts->Height);
    if (parts->WasMaximized) SDL_MaximizeWindow(parts->Shown);
}

bool Window::IsFullScreen() const { return SDL_GetWindowFlags(parts->Shown) & SDL_WINDOW_FULLSCREEN; }

WindowSize Window::GetSize() const { return {parts->Width, parts->Height}; }

void Window::SetSize(WindowSize size) {
    parts->Width = std::max(size.Width, LeastWidth);
    parts->Height = std::max(size.Height, LeastHeight);
    parts->WasMaximized = false;
    if (IsFullScreen()) return;
    if (SDL_GetWindowFlags(parts->Shown) & SDL_WINDOW_MAXIMIZED) SDL_RestoreWindow(parts->Shown);
    SDL_SetWindowSize(parts->Shown, parts->Width, parts->Height);
}

void Window::SetFullScreenSize(WindowSize most) { parts->FullScreenSize = most; }

std::vector<WindowSize> Window::GetDisplaySizes() const {
    const int display = std::max(0, SDL_GetWindowDisplayIndex(parts->Shown));
    std::vector<WindowSize> sizes;
    const auto add = [&](const SDL_DisplayMode& mode) {
        const WindowSize size{mode.w, mode.h};
        if (std::find(sizes.begin(), sizes.end(), size) == sizes.end()) sizes.push_back(size);
    };
    SDL_DisplayMode mode;
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
        if (SDL_GetDisplayMode(display, i, &mode) == 0) add(mode);
    }
    if (SDL_GetDesktopDisplayMode(display, &mode) == 0) add(mode);
    return sizes;
}

void Window::SetPointer(const Picture* picture, int x, int y) {
    SDL_Cursor* pointer = nullptr;
    if (picture) {
        Picture pixels = *picture;  // a copy, since SDL requires writable pixels
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.Pixels.data(), pixels.Width, pixels.Height, 32,
                                                                  pixels.Width * 4, SDL_PIXELFORMAT_RGBA32);
        pointer = SDL_CreateColorCursor(surface, x, y);
        SDL_FreeSurface(surface);
    }
    SDL_SetCursor(pointer ? pointer : SDL_GetDefaultCursor());
    SDL_FreeCursor(std::exchange(parts->Pointer, pointer));
}

void Window::StartTyping() { SDL_StartTextInput(); }

void Window::StopTyping() { SDL_StopTextInput(); }

bool Window::ShowsKeyboard() const { return SDL_IsScreenKeyboardShown(parts->Shown) == SDL_TRUE; }

void Window::SetTypingPlace(const Rect& pixels, const Screen& screen) {
    int width = 0, height = 0;  // the window's size in desktop points, the unit that SDL expects
    SDL_GetWindowSize(parts->Shown, &width, &height);
    const float x = static_cast<float>(width) / static_cast<float>(std::max(1, screen.Width));
    const float y = static_cast<float>(height) / static_cast<float>(std::max(1, screen.Height));
    const SDL_Rect area{static_cast<int>(pixels.Min.X * x),
                        static_cast<int>((static_cast<float>(screen.Height) - pixels.Max.Y) * y),
                        static_cast<int>(pixels.Width() * x) + 1, static_cast<int>(pixels.Height() * y) + 1};
    if (SDL_RectEquals(&area, &parts->Typing)) return;
    parts->Typing = area;
    SDL_SetTextInputRect(&area);
}

void Window::Wait(float seconds) { SDL_WaitEventTimeout(nullptr, std::max(0, static_cast<int>(seconds * 1000))); }

bool Window::Poll(Input& input, Screen& screen) {
    using Kind = InputEvent::Kind;
    bool open = true;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT:
                open = false;
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) screen.HasFocus = false;
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) screen.HasFocus = true;
                if (event.window.event == SDL_WINDOWEVENT_EXPOSED) parts->WasCovered = true;
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                screen.HasFocus = false;
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                screen.HasFocus = true;
                break;
            case SDL_MOUSEMOTION:
                input.Push({.What = Kind::Move,
                            .Touch = MouseTouch,
                            .Position = parts->ToPixels(static_cast<float>(event.motion.x),
                                                        static_cast<float>(event.motion.y))});
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_RIGHT) {
                    input.Push({.What = event.type == SDL_MOUSEBUTTONDOWN ? Kind::KeyDown : Kind::KeyUp,
                                .Pressed = Key::MouseRight});
                }
                if (event.button.button != SDL_BUTTON_LEFT) break;
                input.Push({.What = event.type == SDL_MOUSEBUTTONDOWN ? Kind::Press : Kind::Release,
                            .Touch = MouseTouch,
                            .Position =
                                parts->ToPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y)),
                            .Time = event.button.timestamp / 1000.0});
                break;
            case SDL_MOUSEWHEEL:
                input.Push({.What = Kind::Wheel, .Wheel = {event.wheel.preciseX, event.wheel.preciseY}});
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERUP:
            case SDL_FINGERMOTION:
                input.Push({.What = event.type == SDL_FINGERDOWN ? Kind::Press
                                    : event.type == SDL_FINGERUP ? Kind::Release
                                                                 : Kind::Move,
                            .Touch = static_cast<int>(event.tfinger.fingerId & 0xffff) + 1,
                            .Position = {event.tfinger.x * static_cast<float>(screen.Width),
                                         (1 - event.tfinger.y) * static_cast<float>(screen.Height)},
                            .Time = event.tfinger.timestamp / 1000.0});
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                if (event.type == SDL_KEYDOWN && SwitchesFullScreen(event.key.keysym)) {
                    if (!event.key.repeat) SetFullScreen(!IsFullScreen());
                    break;
                }
                if (event.key.repeat && event.type == SDL_KEYDOWN) {
                    input.Push({.What = Kind::KeyRepeat, .Pressed = static_cast<Key>(event.key.keysym.scancode)});
                    break;
                }
                input.Push({.What = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                            .Pressed = static_cast<Key>(event.key.keysym.scancode)});
                break;
            case SDL_TEXTINPUT:
                input.Push({.What = Kind::Text, .Typed = event.text.text});
                break;
            case SDL_TEXTEDITING:
                input.Push({.What = Kind::Composing, .Typed = event.edit.text});
                break;
            default:
                break;
        }
    }
    if (!(SDL_GetWindowFlags(parts->Shown) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN))) {
        SDL_GetWindowSize(parts->Shown, &parts->Width, &parts->Height);
    }
    SDL_GL_GetDrawableSize(parts->Shown, &screen.WindowWidth, &screen.WindowHeight);
    const auto [width, height] = parts->GetPictureSize();
    if (width > 0 && height > 0 && (width != screen.Width || height != screen.Height)) {
        screen.Width = width;
        screen.Height = height;
        screen.SafeArea = {{0, 0}, {static_cast<float>(width), static_cast<float>(height)}};
    }
    float dpi = 0;
    if (SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(parts->Shown)), &dpi, nullptr, nullptr) == 0 &&
        dpi > 0) {
        screen.Dpi = dpi * static_cast<float>(screen.Width) / static_cast<float>(std::max(1, screen.WindowWidth));
    }
    return open || (MayClose && !MayClose());
}

void ShowSystemMessage(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

}  // namespace Engine
