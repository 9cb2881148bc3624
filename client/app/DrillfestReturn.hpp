#pragma once

namespace Gushmere::Client {

// After a game of the Drillfest the menu opens with the fest's list. Lies among the app's Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
