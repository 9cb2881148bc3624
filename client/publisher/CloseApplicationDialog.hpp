#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

// Handles the back key, which quits the game. The publisher's SDK is asked first, since it may show its own dialog.
class CloseApplicationDialog {
public:
    static void Show();
    static void DisplayPopup();  // asks whether to quit the game, unless the question is already visible

private:
    inline static Engine::Handle<GlobalPopup> open;
};

}  // namespace Gushmere::Client
