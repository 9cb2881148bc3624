#include <algorithm>

#include "base/Log.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

const TenantData* CampaignData::DetermineWinner() const {
    const auto owner = std::ranges::find_if(Tenants, [](const auto& tenant) { return tenant.HasMajority(); });
    if (owner != Tenants.end()) return &*owner;
    std::vector<const TenantData*> left;
    for (const TenantData& tenant : Tenants) {
        if (!tenant.Away) left.push_back(&tenant);
    }
    if (left.size() == 1) return left[0];
    // If only two tenants remain and all shares are sold, the richer one wins, whatever the year.
    if (left.size() == 2 && GetStocks() < 1) return left[1]->Money() > left[0]->Money() ? left[1] : left[0];
    return nullptr;
}

const TenantData* CampaignData::GetEndGameLoser() const {
    if (!IsEndGame()) {
        constexpr Base::Log log("CampaignData");
        log.Warn("EndGame has not started yet.");
        return nullptr;
    }
    const TenantData* loser = nullptr;
    for (const TenantData& tenant : Tenants) {
        if (tenant.Away) continue;
        const auto weaker = [&] {
            return tenant.Stocks != loser->Stocks ? tenant.Stocks < loser->Stocks : tenant.Money() < loser->Money();
        };
        if (!loser || weaker()) loser = &tenant;
    }
    return loser;
}

bool CampaignData::Bankrupt() const {
    // With a limit of -1 or 0, nobody can go bankrupt; 0 is the default of definitions without this field. In the end
    // game a player with a majority has won, and can't be bankrupt as well.
    return Campaign->MaxBankruptOccasions > 0 && BankruptOccasions >= Campaign->MaxBankruptOccasions &&
           !(IsEndGame() && ActivePlayer().HasMajority());
}

bool CampaignData::PlayerLost() const {
    if (Bankrupt() || ActivePlayer().Away) return true;
    const TenantData* winner = DetermineWinner();
    return winner && winner != &ActivePlayer();
}

bool CampaignData::PlayerWon() const { return IsEndGame() && DetermineWinner() == &ActivePlayer(); }

// Plays a round of the end game: unless somebody has won, knocks out the weakest tenant and puts their shares up for
// auction.
void CampaignData::PlayEndGameRound() {
    const bool poolPending = EndgameStocks != -1;
    const int round = Occasion - Campaign->GetMaxOccasions();
    TenantData& player = ActivePlayer();
    const bool isPlaying = !player.Away;
    if (!poolPending) {
        for (TenantData& tenant : Tenants) tenant.Away = tenant.Away || tenant.Stocks < 1;
        if (isPlaying && Bankrupt()) {  // a bankrupt player leaves the game, and the rivals can buy the shares
            player.Away = true;
            if (player.Stocks > 0) EndgameStocks = player.Stocks;
        }
    }
    if (const TenantData* winner = DetermineWinner()) {
        for (TenantData& tenant : Tenants) tenant.Away = tenant.Away || &tenant != winner;
        const bool human = winner == &ActivePlayer();
        Enqueue(*winner, human ? EndGameEventType::PlayerWon : EndGameEventType::RivalWon, round);
        return;
    }
    const TenantData* loser = EndgameStocks != -1 ? nullptr : GetEndGameLoser();
    if (!loser) return;
    EndgameStocks = loser->Stocks;
    Tenants[static_cast<size_t>(IndexOf(*loser))].Away = true;
    const bool human = loser == &ActivePlayer();
    Enqueue(*loser, human ? EndGameEventType::PlayerLost : EndGameEventType::RivalLost, round);
}

// Repairs campaigns that expect another level although all land is used up. Distributes the unsold shares, leaves no
// rival with a majority, and begins the end game.
void CampaignData::CheckAndFixGlitchedBonusIsland() {
    constexpr int MostStocks = 49;  // the most shares that a rival may keep, so that none has a majority
    const int last = Campaign->GetMaxOccasions();
    if (Occasion > last || !std::ranges::all_of(Estates, &Estate::Played)) return;
    Occasion = last;
    int pool = 0;
    for (size_t i = 0; i + 1 < static_cast<size_t>(last) && i < LevelStocks.size(); ++i) {
        pool += LevelStocks[i];
    }
    for (TenantData& rival : std::span(Tenants).subspan(1)) {
        pool += std::max(0, rival.Stocks - MostStocks);
        rival.Stocks = std::min(rival.Stocks, MostStocks);
    }
    const int count = static_cast<int>(Tenants.size());
    for (bool hasGiven = true; hasGiven && pool >= count;) {
        hasGiven = false;
        const int share = pool / count;
        for (TenantData& tenant : Tenants) {
            const int given = std::clamp(MostStocks - tenant.Stocks, 0, share);
            tenant.Stocks += given;
            pool -= given;
            hasGiven = hasGiven || given > 0;
        }
    }
    for (int i = 0; i < pool % count; ++i) ++Tenants[static_cast<size_t>(i)].Stocks;
    NextOccasion();
}

void CampaignData::Enqueue(const TenantData& tenant, EndGameEventType type, int round) {
    constexpr Base::Log log("CampaignData");
    log.Info("Enqueuing endgame event: type '{}', tenant '{}', round {}", EndGameEventTypeName(type), tenant.Name,
             round);
    EndGameEvents.push_back({IndexOf(tenant), type, round});
}

}  // namespace Gushmere::Campaign
