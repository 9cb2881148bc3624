#pragma once

namespace Gushmere::Client {

// Who leaves a game of the Drillfest finds the menu's front page with the fest's list open. Among the app's Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
