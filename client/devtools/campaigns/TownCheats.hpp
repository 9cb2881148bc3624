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
    static std::string GetRefusal();  // returns why cheats don't work here; empty if they do

    static void CheatMoney();  // gives money to all tenants
    static void CheatPlayerMoney();
    static void CheatAIMoney();
    // These functions do nothing online, where diamonds and artefacts have no use.
    static void CheatDiamond();    // gives a diamond to every tenant
    static void CheatArtifacts();  // gives the player one artefact of each kind

    // Skips this year's auctions by distributing the land and the shares.
    static void DebugSkipAuctions();
    // Ends the year without playing its level. If the auctions are still due, skips them as well. If a deep level is
    // due, only skips that one.
    static void DebugSkipLevel();
};

}  // namespace Gushmere::Client
