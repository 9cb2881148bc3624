#pragma once
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/campaign/Estate.hpp"
#include "core/campaign/TenantData.hpp"
#include "core/level/LevelStats.hpp"
#include "core/maths/Seeds.hpp"

namespace Gushmere {
class Level;
}

namespace Gushmere::Campaign {

enum class EndGameEventType {
    PlayerLost = 0,
    PlayerWon = 1,
    RivalLost = 2,
    RivalWon = 3,
    PreEndgameWin = 4,
    Bankrupt = 5
};
const char* EndGameEventTypeName(EndGameEventType type);

// A notice for the town to show.
struct EndGameEvent {
    int Tenant = 0;  // index in CampaignData::Tenants
    EndGameEventType Type{};
    int RoundNumber = -1;  // -1 outside the end game
};

struct TenantUpgradesEventArgs {
    TenantData& Tenant;
    std::vector<const CampaignUpgrade*> BoughtUpgrades;
    int Occasion;
};

// What a finished level means to the campaign.
struct LevelResult {
    int Profit = 0;
    int OwnedDiamonds = 0;
    int RemainingDynamite = 0;
    std::string FoundArtifact;
    const LevelStats* Stats = nullptr;            // added to the campaign's total
    const LevelConfig* DeepModeConfig = nullptr;  // of a deep level
    Fix32 DepthReached;                           // of a deep level, in level units
};

// The whole state of one campaign, and its rules. Tenant 0 is the human. Levels, auctions and town deals change it;
// FinishLevel moves it on. Everything follows from the definition, the seed and what the human does.
class CampaignData {
public:
    struct TenantWonDepthStocks {
        int Tenant = 0;  // index in Tenants
        DeepModeStockCheckpoint Checkpoint;
    };

    std::string ID;
    std::vector<TenantData> Tenants;
    std::vector<Estate> Estates;
    std::vector<int32_t> LevelStocks;  // one an occasion; 0 once sold
    std::vector<SaloonOffer> SaloonOffers;
    std::vector<ArtifactMarketOffer> ArtifactMarketOffers;
    int32_t DiamondOffer = 0;
    uint64_t CurrentSeed = 0;  // moves on with the campaign's draws
    uint64_t Seed = 0;         // never changes
    uint64_t DiceSeed = 0;     // moves on with the dice games
    int32_t Occasion = 0;
    bool BonusIslandPlayed = false;
    bool HigherLowerPlayed = false;
    int32_t DiceGamesPlayed = 0;
    int32_t LastDeepModeOccasion = -2;
    bool ArtifactCollectionBonus = false;
    int32_t BankruptOccasions = 0;  // in a row
    int32_t BestEstateIndex = -1;   // -1: not looked for yet
    std::optional<LevelStats> TotalCampaignStats;
    std::optional<Gushmere::Campaign::DynamiteOffer> DynamiteOffer;
    int32_t TimesBoughtDynamite = 0;
    std::vector<int32_t> EstatesDrilledForWater;
    int32_t TimesDrilledForWaterThisOccasion = 0;
    std::vector<TenantWonDepthStocks> TenantWonDepthStocksEvents;  // taken by who shows them
    CampaignPtr Campaign;
    bool IsPlayingBonusIsland = false;
    int32_t EndgameStocks = -1;              // of who was knocked out, until they are sold
    std::deque<EndGameEvent> EndGameEvents;  // taken by who shows them

    Base::Event<CampaignData, TenantUpgradesEventArgs> RivalBoughtUpgrades;

    CampaignData() = default;
    explicit CampaignData(CampaignPtr campaign) : Campaign(std::move(campaign)) {}

    // --- Creation (CampaignCreation.cpp)
    // Picks one of `count` surplus characters to leave out. The default draws at random: nothing else in a campaign
    // does.
    using PickSurplus = std::function<int(int count)>;
    static CampaignData GenerateCampaignData(CampaignPtr campaign, uint64_t seed, const PickSurplus& pick = {});
    // Seats the human's character: a rival of that name changes places with him.
    void ChooseCharacter(const std::string& name);

    // --- Questions (CampaignData.cpp)
    TenantData& ActivePlayer() { return Tenants.front(); }
    const TenantData& ActivePlayer() const { return Tenants.front(); }
    int IndexOf(const TenantData& tenant) const { return static_cast<int>(&tenant - Tenants.data()); }
    [[nodiscard]] Base::Subscription AddActivePlayerMoneyChangedListener(std::function<void()> action);
    const CampaignTenant* GetActiveCampaignTenant() const;  // null for a name the definition doesn't know
    int ActivePlayerLevelStartingMoney() const;
    int GetCurrentAreaIndex() const { return Campaign->GetAreaIndex(Occasion); }
    std::string CurrentProvince() const { return Campaign->ProvinceOrdered(GetCurrentAreaIndex()); }
    int GetStocks() const;
    int GetOccasionsForArea(int index) const;
    int GetStartingOccasionForArea(int index) const;
    uint64_t SeedFor(SeedPurpose purpose) const;  // at this moment
    int HigherLowerSeed() const;                  // the same for the whole year: a game that was left goes on
    float GetHigherLowerCost() const;
    float GetHigherLowerPrize() const;
    int GetBestEstateIndex();
    bool LandAuctionFinished() const;
    bool ReadyToPlayDeepMode() const;
    const DeepModeTarget& GetCurrentDeepModeTarget(int occasion) const;
    bool HasPrimaryDeepModeTargetBeenReached(int occasion) const;
    std::vector<const CampaignUpgrade*> GetOwnedUpgrades(const TenantData& tenant) const;  // known ones, as bought
    bool UpgradeAvailable(const CampaignUpgrade& upgrade, const TenantData& tenant) const;
    std::vector<const CampaignUpgrade*> GetAvailableUpgrades(const TenantData& tenant) const;
    std::vector<SaloonOffer> GetPurchasedSaloonOffers(const TenantData& tenant) const;
    std::vector<SerializableModifier> GetActiveSaloonConfigModifiers(const TenantData& tenant) const;
    bool IsOfUse(const SaloonOffer& offer, const TenantData& tenant) const;  // with what he owns
    // What the player may spend in town. Where nobody lends, the money that his land takes is left to him.
    int ActivePlayerPurse() const;
    bool HasLoans() const { return Occasion > Campaign->YearsWithoutLoans; }  // in town and on land
    float GetTenantInterest(const TenantData& tenant, int additionalLoans) const;
    int GetTenantDebt(const TenantData& tenant) const;
    void UpdateTotalCampaignStats(const LevelStats* stats);

    // --- Purchases in the town (CampaignPurchases.cpp). What can't be paid changes nothing.
    bool TenantBuyUpgrade(TenantData& tenant, const CampaignUpgrade& upgrade);
    void BuySaloonOffer(TenantData& tenant, const SaloonOffer& offer);
    void UseDiamond(TenantData& tenant);
    void BuyDynamite(TenantData& tenant);
    void DrillForWater(std::span<const int32_t> estateIDs);
    void DrillForWater(int32_t estateID) { DrillForWater(std::span(&estateID, 1)); }

    // --- The human's levels (CampaignLevels.cpp)
    LevelConfig CreateLevelConfig(const TenantData& tenant) const;
    LevelConfig CreateDeepModeLevelConfig(const TenantData& tenant) const;
    LevelGenInput CreateLevelGenInput(const TenantData& tenant);
    DeepModeLevelGenInput CreateDeepModeLevelGenInput();  // moves CurrentSeed on
    std::unique_ptr<Level> CreateCampaignLevel(const TenantData& tenant, bool recordReplay, bool recordStats);
    std::unique_ptr<Level> CreateCampaignDeepModeLevel(const TenantData& tenant, bool recordReplay, bool recordStats);
    std::unique_ptr<Level> CreateBonusIslandLevel(const TenantData& tenant, bool recordReplay, bool recordStats);
    std::unique_ptr<Level> CreateMultiplayerCampaignLevel(const LevelGenInput& levelGenInput, int landPrice,
                                                          std::span<const std::string> ownedUpgrades,
                                                          std::span<const SaloonOffer> saloonOffers, bool recordReplay,
                                                          bool recordStats, const TenantData& tenantData) const;

    // --- Results and the next occasion (CampaignAdvance.cpp)
    void FinishLevel(Level& level);
    void FinishLevel(const LevelResult& result);
    void HandleStockAuctionWinner(TenantData& winner, int price);
    void NextOccasion();
    void DebugNextOccasion() { NextOccasion(); }
    bool CollectedArtifactsBeforeAreaIndex(int areaIndex) const;

    // --- Winning, losing, the end game (CampaignEndGame.cpp)
    bool IsEndGame() const { return Occasion >= Campaign->GetMaxOccasions() + 1; }
    const TenantData* DetermineWinner() const;  // null while nobody has won
    const TenantData* GetEndGameLoser() const;
    bool Bankrupt() const;
    bool PlayerLost() const;
    bool PlayerWon() const;
    void CheckAndFixGlitchedBonusIsland();  // of saves whose land was used up too early
    bool GameOver() const { return PlayerLost() || (PlayerWon() && BonusIslandPlayed); }

    // --- Rivals (RivalAI.cpp). The profit of a level that nobody plays; reachedDepth is set for deep levels only.
    int EstimateAIProfit(TenantData& tenant, bool isDeepMode, std::optional<Fix32>& reachedDepth,
                         const DeepModeTarget* deepModeTarget, int tenantIndex, const LevelConfig* levelConfigOverride);
    void RivalAIBuyUpgrades();

private:
    void ApplyTenantEdits(LevelConfig& config, const TenantData& tenant) const;
    void FinishDeepLevel(const LevelResult& result);
    void SellMissingShares();
    void BookRivals();
    void RenewTownOffers();
    void RenewMarket();
    void PlayEndGameRound();
    void Enqueue(const TenantData& tenant, EndGameEventType type, int round);
};

}  // namespace Gushmere::Campaign
