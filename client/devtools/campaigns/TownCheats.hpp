#pragma once
#include <string>

namespace Gushmere::Client {

// Cheats for the open town, to reach later years quickly. They work in single-player campaigns and in online campaigns
// of the internal server, and do nothing elsewhere.
class TownCheats {
public:
    static constexpr int Gift = 25000, SkippedProfit = 2000;

    static bool IsInTown();
    static bool IsOnline();
    static std::string GetRefusal();  // the reason why cheats don't work here; empty if they do

    static void CheatMoney();  // for all tenants
    static void CheatPlayerMoney();
    static void CheatAIMoney();
    // Not available online, where these have no use.
    static void CheatDiamond();    // for all tenants
    static void CheatArtifacts();  // one of each for the player

    // Distributes the year's land and shares.
    static void DebugSkipAuctions();
    // Skips the player's level and thereby the year, even if its auctions are still due. In the underground campaign, a
    // deep level is skipped first.
    static void DebugSkipLevel();
};

}  // namespace Gushmere::Client
