#pragma once
#include <string>

namespace Gushmere::Client {

// What a developer gives to those who live in the town that is open, and what he leaves out to see later years: in his
// own campaigns, and in online ones of the server inside his game. Where it can't be, nothing happens.
class TownCheats {
public:
    static constexpr int Gift = 25000, SkippedProfit = 2000;

    static bool IsInTown();
    static bool IsOnline();
    static std::string GetRefusal();  // why nothing works here; empty where it does

    static void CheatMoney();  // to everybody
    static void CheatPlayerMoney();
    static void CheatAIMoney();
    // Not online, where they mean nothing.
    static void CheatDiamond();    // to everybody
    static void CheatArtifacts();  // one of each to the player

    // The year's land and shares are dealt out.
    static void DebugSkipAuctions();
    // The player's level is over, unplayed, and with it the year, also if it has yet to be auctioned. Underground, a
    // deep level comes first.
    static void DebugSkipLevel();
};

}  // namespace Gushmere::Client
