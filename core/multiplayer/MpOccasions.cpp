#include <algorithm>
#include <tuple>

#include "base/Log.hpp"
#include "core/campaign/TenantData.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Multiplayer {
void MpCampaign::NextOccasion() {
    Base::Log("MpCampaign")
        .Trace("[MpCampaign {}] NextOccasion() {} -> {}", CampaignGameID, CampaignOccasion, CampaignOccasion + 1);
    ++CampaignOccasion;
    SetupEndgame();
    DoAiStuff();
}

MpPlayer* MpCampaign::GetWinner() {
    if (NumPlayersInGame() == 1) return &*std::ranges::find_if(CampaignPlayers, &MpPlayer::InGame);
    const auto majority = std::ranges::find_if(
        CampaignPlayers, [](const MpPlayer& player) { return Campaign::HasMajority(player.Stocks); });
    return majority == CampaignPlayers.end() ? nullptr : &*majority;
}

const MpPlayer* MpCampaign::GetWinner() const { return const_cast<MpCampaign*>(this)->GetWinner(); }

// Prepares the next round of the end game. Each round sells the shares of the weakest player, until one player is left
// or holds the majority.
void MpCampaign::SetupEndgame() {
    const int next = CampaignOccasion + 1;
    const auto trace = [&](const std::string& what) {
        Base::Log("MpCampaign").Trace("[MpCampaign {}] SetupEndgame() {} - {}", CampaignGameID, next, what);
    };
    if (!IsEndgame(next)) return trace("Not in endgame");
    if (EndIfDecided(next)) return;

    std::vector<MpPlayer*> left;
    for (MpPlayer& player : CampaignPlayers) {
        if (player.InGame()) left.push_back(&player);
    }
    if (left.empty()) return;
    // Somebody has to win: if nobody holds shares, the richest player stays.
    const bool hasNoShareholders =
        std::ranges::all_of(left, [](const MpPlayer* player) { return player->Stocks == 0; });
    const MpPlayer* richest = *std::ranges::max_element(left, {}, &MpPlayer::Money);
    for (MpPlayer* player : left) {
        if (player->Stocks != 0 || (hasNoShareholders && player == richest)) continue;
        player->KnockoutOccasion = next;
        trace(fmt::format("PlayerID {} knocked out because they have no stocks", player->PlayerID));
    }
    if (EndIfDecided(next)) return;

    if (GetStocks(next) >= 1) return trace("Endgame stocks for occasion already set");
    std::erase_if(left, [](const MpPlayer* player) { return !player->InGame(); });
    MpPlayer& weakest = **std::ranges::min_element(
        left, {}, [](const MpPlayer* player) { return std::tuple(player->Stocks, player->Money); });
    EndgameStocks[next] += weakest.Stocks;
    weakest.KnockoutOccasion = next;
    trace(fmt::format("Knocked out player {} and added {} to the pool", weakest.PlayerID, weakest.Stocks));
    EndIfDecided(next);
}

void MpCampaign::EndGame() {
    if (!IsOver()) EndDate = DateTime::Now();
}

bool MpCampaign::EndIfDecided(int occasion) {
    const MpPlayer* winner = GetWinner();
    if (!winner) return false;
    Base::Log("MpCampaign")
        .Trace("[MpCampaign {}] SetupEndgame() {} - Winner already set to PlayerID {}", CampaignGameID, occasion,
               winner->PlayerID);
    EndGame();
    for (MpPlayer& player : CampaignPlayers) {
        if (&player != winner && player.InGame()) player.KnockoutOccasion = occasion;
    }
    return true;
}

void MpCampaign::ResolveEndgameAuction() {
    const int next = CampaignOccasion + 1;
    if (!IsEndgame(next) || GetWinner()) return;
    MpPlayer* best = GetBestStockAuctionBid(next);
    if (!best) return;

    best->Stocks += GetStocks(next);
    StockAuctionWinners[next] = best->PlayerID;
    for (MpPlayer& player : CampaignPlayers) {
        if (&player != best && player.InGame()) player.AddMoney(player.StockAuctionBids.at(next));
    }
    ++CampaignOccasion;
    for (MpPlayer& player : CampaignPlayers) {
        if (!player.InGame()) continue;
        player.Occasion = CampaignOccasion + 1;
        player.StartOfOccasionMoney[player.Occasion] = player.Money;
    }
    SetupEndgame();
    DoAiStuff();
}

// Knocks out a bankrupt player. If all remaining players are bankrupt, the player with the smallest debt wins. If debts
// are equal, the player with the most shares wins.
bool MpCampaign::ResolveBankruptcy(MpPlayer& player) {
    const int most = Campaign->MaxBankruptOccasions;
    const auto isBankrupt = [most](const MpPlayer& one) { return most >= 1 && one.BankruptOccasions >= most; };
    if (!player.InGame() || !isBankrupt(player)) return false;
    const auto outlasts = [&](const MpPlayer& one) {
        if (!one.InGame() || &one == &player) return false;
        // Compares players by their money at the start of the year, and then by their shares.
        const auto worth = [](const MpPlayer& who) {
            return std::tuple(who.GetLatestStartOfOccasionMoney(who.Occasion), who.Stocks);
        };
        return !isBankrupt(one) || worth(one) > worth(player) || (worth(one) == worth(player) && &one > &player);
    };
    if (std::ranges::none_of(CampaignPlayers, outlasts)) return false;
    player.KnockoutOccasion = CampaignOccasion;
    EndgameStocks[Campaign->GetMaxOccasions() + 1] += player.Stocks;
    if (NumPlayersInGame() == 1) EndGame();
    return true;
}

}  // namespace Gushmere::Multiplayer
