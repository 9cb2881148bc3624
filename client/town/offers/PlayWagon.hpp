#pragma once
#include <string>

#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

// The wagon driver's answer when the player wants to leave for their land.
struct StartAnswer {
    std::string Text;
    bool MayStart = false;
    bool IsShortOfMoney = false;  // whether only money is missing, so that a loan would help
    bool CanRestart = false;      // true if restarting makes sense, because the campaign is nearly lost
    bool CanRepay = false;        // whether the player could repay a part of their loan before leaving
};
StartAnswer AllowedStart(const TownState& town);

}  // namespace Gushmere::Client
