/*
 * Applies the result of a level to the campaign and moves the campaign on to the next year. Both
 * FinishLevel overloads end in the one that takes a LevelResult: a deep level is settled within
 * the current year, whereas an ordinary one goes on to NextOccasion. There the rivals earn their
 * money, the calendar advances, the player's debt is paid and the town's offers are drawn anew.
 * These steps share Occasion, CurrentSeed and the tenants' records, so their order matters.
 */
#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/Rounding.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Campaign {
void CampaignData::HandleStockAuctionWinner(TenantData& winner, int price) {
    // Read before the shares are added, so that the event below is queued only if this purchase
    // brings the majority.
    const bool hadMajority = winner.HasMajority();
    winner.Stocks += std::max(0, GetStocks());  // GetStocks is -1 if the end game has no shares for sale
    // In the end game, GetStocks returns EndgameStocks, so this reset must come after the shares
    // are handed out.
    EndgameStocks = -1;
    winner.AddMoney(-int64_t{price});
    if (IsEndGame()) {
        NextOccasion();
        return;
    }
    if (!hadMajority && winner.HasMajority()) {
        EndGameEvents.push_back({IndexOf(winner), EndGameEventType::PreEndgameWin, -1});
    }
    // Occasion counts from 1, so year 3 uses LevelStocks[2]. The 0 stored there makes GetStocks
    // report nothing for sale for the rest of the year.
    const auto index = static_cast<size_t>(Occasion) - 1;
    if (index < LevelStocks.size()) LevelStocks[index] = 0;
}

// ---- The human's level

void CampaignData::FinishLevel(Level& level) {
    LevelResult result;
    result.OwnedDiamonds = level.Data().OwnedDiamonds;
    result.RemainingDynamite = level.Data().RemainingDynamite;
    result.DepthReached = level.Data().DepthReached;
    result.Stats = level.Stats.get();
    if (result.Stats) result.FoundArtifact = result.Stats->FoundArtifact;
    if (level.IsDeepMode()) {
        if (!level.DeepModeStats) throw std::invalid_argument("The level has no statistics.");
        // Uses the player's old depth record, which FinishDeepLevel raises only later.
        result.Profit = level.DeepModeStats->CalcDeepModeReward(ActivePlayer().MaxDepthReached, level);
        // Points into the level, which must outlive the call below. A non-null pointer also marks
        // the result as that of a deep level.
        result.DeepModeConfig = &level.Config();
    } else {
        if (!level.Stats) throw std::invalid_argument("The level has no statistics.");
        result.Profit = level.Stats->CalcMoneyEarned();
    }
    FinishLevel(result);
}

void CampaignData::FinishLevel(const LevelResult& result) {
    TenantData& human = ActivePlayer();
    const bool deep = result.DeepModeConfig != nullptr;
    human.AddMoney(result.Profit);
    // FinishDeepLevel may take this profit back and pay out a share of it, so both the money and
    // LastProfit have to be set before it runs.
    human.LastProfit = static_cast<float>(result.Profit);
    if (deep) FinishDeepLevel(result);
    human.Diamonds = result.OwnedDiamonds;
    // Only a deep level clears the saloon deals here. After an ordinary level, NextOccasion still needs them to settle
    // the loans.
    if (deep) human.PurchasedSaloonOfferIDs.clear();
    // Ten level units make one unit of the stored depth, so 250 becomes 25. An ordinary level
    // stores -1.
    human.LastDepthReached = deep ? result.DepthReached.Float() / 10.0f : -1.0f;
    // Has to precede NextOccasion, because RenewMarket may set the bonus for the new year.
    ArtifactCollectionBonus = false;
    human.Dynamites = result.RemainingDynamite;
    if (!result.FoundArtifact.empty()) ++human.Artifacts[result.FoundArtifact];
    UpdateTotalCampaignStats(result.Stats);
    if (!deep) NextOccasion();
    Base::Log("CampaignData").Info("Current occasion is {}", Occasion);
}

// Lets the rivals drill as well, and shares a deep level's rewards among the tenants who passed its target.
void CampaignData::FinishDeepLevel(const LevelResult& result) {
    const LevelConfig& config = *result.DeepModeConfig;
    TenantData& human = ActivePlayer();
    const Fix32 depth = result.DepthReached / Fix32(10);
    human.LastMaxDepthReached = human.MaxDepthReached;
    human.MaxDepthReached = Fix32::Max(human.MaxDepthReached, depth);
    // ReadyToPlayDeepMode compares this with Occasion, so no second deep level is offered in the
    // same year.
    LastDeepModeOccasion = Occasion;

    std::vector<TenantData*> sharers;
    // A depth equal to the target isn't enough.
    if (config.DepthTarget < depth) sharers.push_back(&human);
    if (!GameOver()) {
        const DeepModeTarget& target = GetCurrentDeepModeTarget(Occasion);
        int rivals = 0;
        for (TenantData& tenant : Tenants) {
            if (&tenant == &human || tenant.Away) continue;
            std::optional<Fix32> reached;
            // The index passed here counts the rivals who have reached a depth so far. It isn't
            // their position in Tenants.
            const int profit = EstimateAIProfit(tenant, true, reached, &target, rivals, &config);
            if (!reached) continue;
            tenant.AddMoney(profit);
            tenant.LastProfit = static_cast<float>(profit);
            tenant.LastDepthReached = reached->Float();
            ++rivals;
            if (profit > 0) sharers.push_back(&tenant);
        }
    }
    // Each sharer pays back the profit and gets it again divided by the number of sharers. Two
    // sharers with 900 and 600 end up with 450 and 300, and nobody gets the rest.
    for (TenantData* sharer : sharers) {
        sharer->AddMoney(-int64_t{TruncateToInt(static_cast<double>(sharer->LastProfit))});
        sharer->LastProfit /= static_cast<float>(sharers.size());
        sharer->AddMoney(TruncateToInt(static_cast<double>(sharer->LastProfit)));
    }

    const auto& stocks = Campaign->StockGeneratorConfig;
    if (!stocks || stocks->Type != "DeepMode" || config.DepthTargetStockReward == 0) return;
    // Everybody who is the deepest so far in the list shares, even if a later one goes deeper: the rules require it.
    std::vector<TenantData*> rewarded;
    Fix32 deepest(config.DepthTarget);
    // The bar rises along the list. With a target of 100 and records of 120, 110 and 150, the
    // first and third tenants are rewarded, since 110 doesn't beat 120.
    for (TenantData& tenant : Tenants) {
        if (tenant.MaxDepthReached <= deepest) continue;
        rewarded.push_back(&tenant);
        deepest = tenant.MaxDepthReached;
    }
    // The remainder is dropped: a reward of 5 gives two tenants 2 shares each.
    const int share = rewarded.empty() ? 0 : config.DepthTargetStockReward / static_cast<int>(rewarded.size());
    for (TenantData* tenant : rewarded) {
        tenant->Stocks += share;
        TenantWonDepthStocksEvents.push_back(
            {IndexOf(*tenant), {static_cast<int>(config.DepthTarget), config.DepthTargetStockReward}});
    }
    const TenantData* winner = DetermineWinner();
    if (winner && !IsEndGame()) EndGameEvents.push_back({IndexOf(*winner), EndGameEventType::PreEndgameWin, -1});
}

// ---- The next occasion

void CampaignData::NextOccasion() {
    // A bonus island takes up no year, so finishing it leaves the calendar, the debts and the
    // offers alone.
    if (IsPlayingBonusIsland) {
        IsPlayingBonusIsland = false;
        return;
    }
    // Must run while the rivals still hold this year's estates, which the loop below takes away.
    AddRivalProfits();
    ++Occasion;

    TenantData& human = ActivePlayer();
    // The debt depends on this year's saloon deals, so it is settled before RenewTownOffers
    // replaces the offers and clears the purchases.
    human.AddMoney(-int64_t{GetTenantDebt(human)});
    human.LoanUnits = 0;
    RenewTownOffers();
    HigherLowerPlayed = false;
    DiceGamesPlayed = 0;
    for (TenantData& tenant : Tenants) {
        if (!tenant.HasEstate()) continue;
        tenant.GetCurrentEstate(*this)->Occasion = Occasion;
        // GetLastEstate can still find the estate afterwards, while LandAuctionFinished returns
        // false until land is sold again.
        tenant.LastEstateID = std::exchange(tenant.CurrentEstateID, -1);
    }
    // Counts only after the debt is paid. Balances of -50, -10 and 0 in successive years give 1, 2
    // and 0.
    BankruptOccasions = human.Money() < 0 ? BankruptOccasions + 1 : 0;
    if (Bankrupt() && !human.Away) Enqueue(human, EndGameEventType::Bankrupt, -1);
    human.Dynamites += static_cast<int>(Campaign->FreeDynamitePerLevel);
    TimesDrilledForWaterThisOccasion = 0;
    // Tests the new Occasion: with a maximum of 20, the first end game round is played on reaching
    // 21.
    if (IsEndGame()) {
        PlayEndGameRound();
    } else {
        RenewMarket();
    }
    Base::Log("CampaignData").Info("Occasion is {}/{}", Occasion, Campaign->GetMaxOccasions());
    Base::Log("CampaignData").Info("Current occasion stocks: {}", GetStocks());
}

void CampaignData::AddRivalProfits() {
    // Starts at 1 because tenant 0 is the human, whose profit FinishLevel has already added.
    for (size_t i = 1; i < Tenants.size(); ++i) {
        TenantData& tenant = Tenants[i];
        if (tenant.Away || !tenant.HasEstate() || GameOver()) continue;
        std::optional<Fix32> depth;
        const int profit = EstimateAIProfit(tenant, false, depth, nullptr, 0, nullptr);
        tenant.AddMoney(profit);
        tenant.LastProfit = static_cast<float>(profit);
        tenant.LastDepthReached = depth ? depth->Float() : -1.0f;
    }
}

void CampaignData::RenewTownOffers() {
    const int area = GetCurrentAreaIndex();
    // With a negative area index the old offers stay, but the purchases are cleared all the same.
    if (area >= 0) SaloonOffers = Campaign->GenerateSaloonOffers(SeedFor(SeedPurpose::SaloonDeals), area, Occasion);
    ActivePlayer().PurchasedSaloonOfferIDs.clear();
    TimesBoughtDynamite = 0;
    const int first = Campaign->StartingDynamiteOfferOccasion;
    // A first year of -1 turns the offer off. Returning here leaves DynamiteOffer and CurrentSeed
    // as they were.
    if (first == -1 || Occasion < first) return;
    LCPrng random = LCPrng::GushmereClassic(SeedFor(SeedPurpose::Dynamite));
    DynamiteOffer = Campaign->GenerateDynamiteOffer(random, 0);
    CurrentSeed = random.Seed;
}

void CampaignData::RenewMarket() {
    // Moves CurrentSeed on by one draw, so that later calls of SeedFor don't start from the same
    // state again.
    const auto step = [this] {
        LCPrng random = LCPrng::GushmereClassic(CurrentSeed);
        random.Next();
        CurrentSeed = random.Seed;
    };
    const int area = GetCurrentAreaIndex();
    DiamondOffer = Campaign->GenerateDiamondPrice(SeedFor(SeedPurpose::DiamondPrice));
    step();
    std::vector<Artifact> available;
    for (const Artifact& artifact : Campaign->Artifacts) {
        // In area 1, artifacts of provinces 0 and 1 are on the market, but not those of province
        // 2.
        if (Campaign->ProvinceOrder(artifact.Province) <= area) available.push_back(artifact);
    }
    ArtifactMarketOffers.clear();
    if (!available.empty()) {
        ArtifactMarketOffers = ArtifactMarketOffer::GenerateMarketClassic(
            Campaign->UndergroundMarketSize, available, ActivePlayer().Artifacts, Campaign->ArtifactSellerNames,
            Campaign->UndergroundBadOfferResetChance, SeedFor(SeedPurpose::ArtifactMarket));
    }
    step();
    // Discards the cached result, so that GetBestEstateIndex searches again in the new year.
    BestEstateIndex = -1;
    ArtifactCollectionBonus = CollectedArtifactsBeforeAreaIndex(area);
    if (ArtifactCollectionBonus) Base::Log("CampaignData").Info("ArtifactCollectionBonus enabled.");
}

bool CampaignData::CollectedArtifactsBeforeAreaIndex(int areaIndex) const {
    if (Campaign->Artifacts.empty()) return false;
    Base::Log("CampaignData").Info("Campaign has artifacts: check collection bonus");
    // The bonus is possible only in the first year of an area that has another before it.
    if (areaIndex <= 0 || Campaign->GetFirstOccasionForProvince(areaIndex) != Occasion) return false;
    Base::Log("CampaignData").Info("Occasion {} is first for area index {}.", Occasion, areaIndex);
    const auto& artifacts = ActivePlayer().Artifacts;
    return std::ranges::all_of(Campaign->Artifacts, [&](const Artifact& artifact) {
        const int province = Campaign->ProvinceOrder(artifact.Province);
        // Artifacts of this area, of later ones and of provinces without an order aren't required.
        // If none is required, the result is true.
        if (province < 0 || province >= areaIndex) return true;
        const auto owned = artifacts.find(artifact.Name);
        return owned != artifacts.end() && owned->second > 0;
    });
}

}  // namespace Gushmere::Campaign
