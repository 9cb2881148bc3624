#pragma once

namespace Gushmere::Client {

// Stores whether the player has just played a Drillfest challenge. The menu then opens with the list of challenges. The
// object belongs to App::Members.
struct DrillfestReturn {
    bool IsWanted = false;
};

}  // namespace Gushmere::Client
