#pragma once
#include <string>

namespace Gushmere::Client {

// Several recordings that play in a row. While the app's Members contain it, the level names the current player.
struct ReplayReel {
    std::string ReplayReelUserName;
};

}  // namespace Gushmere::Client
