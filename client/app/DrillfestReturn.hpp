#pragma once

namespace Gushmere::Client {

// Stores whether the menu opens with the list of Drillfest challenges, because one of them was played last. Belongs to
// the app's Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
