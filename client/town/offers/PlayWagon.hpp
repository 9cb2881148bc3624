#pragma once
#include <string>

#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

// What who drives the wagon answers when the player wants to go to his land.
struct StartAnswer {
    std::string Text;
    bool MayStart = false;
    bool IsShortOfMoney = false;  // nothing else is missing: the bank helps
    bool MayBeginAnew = false;    // the campaign is lost, or as good as lost
    bool CanRepay = false;        // may start, and could pay back a part of his loan first
};
StartAnswer AllowedStart(const TownState& town);

}  // namespace Gushmere::Client
