#pragma once
#include "client/foundation/running/Singleton.hpp"
#include "engine/app/Window.hpp"

namespace Gushmere::Client {

// Restores the game's window with its last size and full-screen state. If the player has never changed them, `options`
// stays unchanged.
//
//   StoredWindow::Restore(options);
//   Engine::App app(options);
//   ...
//   StoredWindow::Instance()->Follow();
class StoredWindow : public Singleton<StoredWindow> {
public:
    static void Restore(Engine::AppOptions& options);
    void Follow();

private:
    struct Look {
        Engine::WindowSize Size;
        bool FillsScreen = false;
        bool operator==(const Look&) const = default;
    };
    static Look GetLook();
    void Watch(float seconds);
    void Keep();

    Look kept, seen;
    float settling = 0;  // seconds since the window's size last changed
    bool isFirstSize = true;
    Base::Subscription watching, leaving;
};

}  // namespace Gushmere::Client
