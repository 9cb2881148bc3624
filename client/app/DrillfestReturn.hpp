#pragma once

namespace Gushmere::Client {

// Whether the menu opens with the list of Drillfest challenges, because one of them was played last. Stored among the
// app's Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
