#pragma once

namespace Gushmere::Client {

// Stores whether the menu opens with the list of Drillfest challenges, because one of them was played last. The object
// belongs to App::Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
