#pragma once

namespace Gushmere::Client {

// Makes the menu open with the Drillfest's list after one of its games. It is stored among the app's Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
