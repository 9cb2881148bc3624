/*
 * Builds the final statistics that the end of an online campaign is shown with. The seats come
 * from the simulated campaign, while the numbers come from a fixed table that is scaled
 * differently for each rank. The results are therefore the same on every run.
 */
#pragma once
#include <array>
#include <string_view>

#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"
#include "tools/gallery/game/town/OnlineCampaign.hpp"

namespace Gallery {

// Creates the server's statistics for the end of the simulated campaign, with the seats in reverse order. AIs only have
// a few statistics.
inline Gushmere::Multiplayer::Models::EndGameStats MakeEndOfCampaign(OnlineCampaign& game, int players) {
    namespace Keys = Gushmere::Multiplayer::MpStatKeys;
    constexpr std::pair<const char*, double> Stats[]{
        {Keys::AVG_OIL_PRICE, 11.37},          {Keys::HIGHEST_STOCKS_PRE_ENDGAME, 19},
        {Keys::TOTAL_HORSES_BOUGHT, 64},       {Keys::TOTAL_LEVEL_LOANS, 8000},
        {Keys::TOTAL_MOLES_BOUGHT, 27},        {Keys::TOTAL_PIPE_LENGTH, 91240},
        {Keys::TOTAL_OIL_SOLD, 48210},         {Keys::TOTAL_SPILLAGE, 390},
        {Keys::TOTAL_LEVEL_SPENDINGS, 263400}, {Keys::TOTAL_LEVEL_PROFIT, 418250},
        {Keys::TOTAL_SALOON_SPENDINGS, 5100},  {Keys::TOTAL_STOCK_SPENDINGS, 187600},
        {Keys::TOTAL_TOWN_LOANS, 12000},       {Keys::TOTAL_UPGRADE_UNLOCK_SPENDINGS, 71500},
        {Keys::TOTAL_OIL_UNSOLD, 1830}};
    Gushmere::Multiplayer::Models::EndGameStats end;
    for (int rank = 1; rank <= players; ++rank) {
        // With four players, rank 1 goes to seat 3 and rank 4 to seat 0. The number of players
        // must not exceed the seats of the game.
        const auto& seat = game.Info(players - rank);
        auto& player = end.playerStats.emplace_back();
        player.UserID = seat.UserID;
        player.PlayerID = seat.PlayerID;
        player.Rank = rank;
        player.TenantName = seat.TenantName;
        for (size_t i = 0; i < std::size(Stats); ++i) {
            // AIs get the entries 1, 6 and 11: the highest stocks, the oil sold and the spending
            // on stocks. Reordering the table would change this choice.
            if (seat.IsBot && i % 5 != 1) continue;
            // The share is 1, 0.87, 0.74 or 0.61. For the oil sold, entry 6, rank 1 has 7 % 4 = 3
            // and gets 61 percent, while rank 2 has 8 % 4 = 0 and gets the full 48210. Among four
            // human players, each entry thus has a different leader or follower at every rank, and
            // no two values are equal.
            const double share = 1 - 0.13 * static_cast<double>((static_cast<size_t>(rank) + i) % 4);
            player.CampaignStats.push_back({Stats[i].first, Stats[i].second * share});
        }
    }
    return end;
}

}  // namespace Gallery
