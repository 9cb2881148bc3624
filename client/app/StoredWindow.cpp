#include "client/app/StoredWindow.hpp"

#include "client/foundation/running/Settings.hpp"

namespace Gushmere::Client {

void StoredWindow::Restore(Engine::AppOptions& options) {
    const Engine::Preferences kept(options.UserFolder / "preferences.json");
    options.FullScreen = kept.GetInt(Settings::FullScreen.Key, options.FullScreen ? 1 : 0) == 1;
    const Engine::WindowSize size{kept.GetInt(Settings::ResolutionWidth.Key),
                                  kept.GetInt(Settings::ResolutionHeight.Key)};
    if (size.Width <= 0 || size.Height <= 0) return;
    options.Width = size.Width;
    options.Height = size.Height;
    options.FitsDisplay = true;  // limits the window's stored size to the display, which may have changed
}

void StoredWindow::Follow() {
    Engine::App& app = GetRunningApp();
    if (!app.Window) return;
    app.Window->SetFullScreenSize({Settings::FullScreenWidth.Get(), Settings::FullScreenHeight.Get()});
    kept = seen = GetLook();
    watching = app.FrameBegan.Subscribe([this](auto&, float seconds) { Watch(seconds); });
    leaving = app.FocusLost.Subscribe([this](auto&, auto&) { Keep(); });
}

StoredWindow::Look StoredWindow::GetLook() {
    const Engine::Window& window = *GetRunningApp().Window;
    return {window.GetSize(), window.IsFullScreen()};
}

// Saves the window's size half a second after the last change, because dragging the border passes through many sizes.
void StoredWindow::Watch(float seconds) {
    constexpr float SettledAfter = 0.5f;
    const Look now = GetLook();
    settling = now == seen ? settling + seconds : 0;
    seen = now;
    if (settling < SettledAfter) return;
    if (isFirstSize) kept.Size = seen.Size;
    isFirstSize = false;
    Keep();
}

void StoredWindow::Keep() {
    if (seen.FillsScreen != kept.FillsScreen) Settings::FullScreen.Set(seen.FillsScreen);
    if (seen.Size != kept.Size && !isFirstSize) {
        Settings::ResolutionWidth.Set(seen.Size.Width);
        Settings::ResolutionHeight.Set(seen.Size.Height);
    }
    kept = seen;
}

}  // namespace Gushmere::Client
