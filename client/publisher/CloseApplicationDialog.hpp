#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

// The way out by the back key. The publisher is asked first; it may have a dialog of its own.
class CloseApplicationDialog {
public:
    static void Show();
    static void DisplayPopup();  // the game's own question; never twice

private:
    inline static Engine::Handle<GlobalPopup> open;
};

}  // namespace Gushmere::Client
