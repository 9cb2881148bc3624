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

// An event of the end game that the town has yet to announce.
struct EndGameEvent {
    GUSHMERE_MEMBERS((int32_t, Tenant),                                     // index in CampaignData::Tenants
                     (EndGameEventType, Type), (int32_t, RoundNumber, -1))  // -1 outside the end game
};

struct TenantUpgradesEventArgs {
    TenantData& Tenant;
    std::vector<const CampaignUpgrade*> BoughtUpgrades;
    int Occasion;
};

// The parts of a finished level's result that the campaign needs.
struct LevelResult {
    int Profit = 0;
    int OwnedDiamonds = 0;
    int RemainingDynamite = 0;
    std::string FoundArtifact;
    const LevelStats* Stats = nullptr;            // the level's statistics, added to the campaign's total
    const LevelConfig* DeepModeConfig = nullptr;  // null except for deep levels
    Fix32 DepthReached;                           // in level units; only for deep levels
};

// The state of one campaign and its rules. Tenant 0 is the human player. FinishLevel applies the result of a level and,
// after an ordinary level, starts the next year. Everything follows from the definition, the seed and the player's
// decisions.
class CampaignData {
public:
    struct TenantWonDepthStocks {
        GUSHMERE_MEMBERS((int32_t, Tenant),  // index in Tenants
                         (DeepModeStockCheckpoint, Checkpoint))
    };

    // --- Stored members
    GUSHMERE_MEMBERS((std::string, ID), (std::vector<TenantData>, Tenants), (std::vector<Estate>, Estates),
                     (std::vector<int32_t>, LevelStocks),  // the shares for sale in each year; 0 once they are sold
                     (std::vector<SaloonOffer>, SaloonOffers), (std::vector<ArtifactMarketOffer>, ArtifactMarketOffers),
                     (int32_t, DiamondOffer),
                     (uint64_t, CurrentSeed),  // seed for the campaign's next draw; changes with each draw
                     (uint64_t, Seed),         // the campaign's initial seed; never changes
                     (uint64_t, DiceSeed),     // seed for the next dice game; changes with each game
                     (int32_t, Occasion), (bool, BonusIslandPlayed), (bool, HigherLowerPlayed),
                     (int32_t, DiceGamesPlayed), (int32_t, LastDeepModeOccasion, -2), (bool, ArtifactCollectionBonus),
                     (int32_t, BankruptOccasions),    // consecutive years in debt
                     (int32_t, BestEstateIndex, -1),  // -1 if not computed yet
                     (std::optional<LevelStats>, TotalCampaignStats),
                     (std::optional<Gushmere::Campaign::DynamiteOffer>, DynamiteOffer), (int32_t, TimesBoughtDynamite),
                     (std::vector<int32_t>, EstatesDrilledForWater), (int32_t, TimesDrilledForWaterThisOccasion),
                     (int32_t, EndgameStocks, -1),  // the shares of a tenant who was knocked out, until they are sold
                     // The screens that show these events empty the lists.
                     (std::vector<TenantWonDepthStocks>, TenantWonDepthStocksEvents),
                     (std::deque<EndGameEvent>, EndGameEvents))

    CampaignPtr Campaign;
    bool IsPlayingBonusIsland = false;
    Base::Event<CampaignData, TenantUpgradesEventArgs> RivalBoughtUpgrades;

    CampaignData() = default;
    explicit CampaignData(CampaignPtr campaign) : Campaign(std::move(campaign)) {}

    // --- Creation (CampaignCreation.cpp)
    // Chooses one of `count` surplus characters to leave out. The default choice is random and, unlike all other draws
    // of a campaign, doesn't depend on the seed.
    using PickSurplus = std::function<int(int count)>;
    static CampaignData GenerateCampaignData(CampaignPtr campaign, uint64_t seed, const PickSurplus& pick = {});
    // Gives the player the character with this name. A rival who had that character gets the player's former one.
    void ChooseCharacter(const std::string& name);

    // --- Queries (CampaignData.cpp)
    TenantData& ActivePlayer() { return Tenants.front(); }
    const TenantData& ActivePlayer() const { return Tenants.front(); }
    int IndexOf(const TenantData& tenant) const { return static_cast<int>(&tenant - Tenants.data()); }
    // For other editions.
    [[nodiscard]] Base::Subscription AddActivePlayerMoneyChangedListener(std::function<void()> action);
    const CampaignTenant* GetActiveCampaignTenant() const;  // null if the definition doesn't know the name
    int ActivePlayerLevelStartingMoney() const;
    int GetCurrentAreaIndex() const { return Campaign->GetAreaIndex(Occasion); }
    std::string CurrentProvince() const { return Campaign->ProvinceOrdered(GetCurrentAreaIndex()); }
    int GetStocks() const;
    int GetOccasionsForArea(int index) const;
    int GetStartingOccasionForArea(int index) const;  // the year in which the area's land is sold for the first time
    uint64_t SeedFor(SeedPurpose purpose) const;      // returns a seed that changes whenever the campaign advances
    int HigherLowerSeed() const;                      // constant for a year, so that an interrupted card game can go on
    float GetHigherLowerCost() const;
    float GetHigherLowerPrize() const;
    int GetBestEstateIndex();
    bool LandAuctionFinished() const;
    bool ReadyToPlayDeepMode() const;
    const DeepModeTarget& GetCurrentDeepModeTarget(int occasion) const;
    bool HasPrimaryDeepModeTargetBeenReached(int occasion) const;
    // Returns the tenant's upgrades in the order of purchase. Upgrades that are missing from the campaign's definition
    // are skipped.
    std::vector<const CampaignUpgrade*> GetOwnedUpgrades(const TenantData& tenant) const;
    bool UpgradeAvailable(const CampaignUpgrade& upgrade, const TenantData& tenant) const;
    std::vector<const CampaignUpgrade*> GetAvailableUpgrades(const TenantData& tenant) const;
    std::vector<SaloonOffer> GetPurchasedSaloonOffers(const TenantData& tenant) const;
    std::vector<SerializableModifier> GetActiveSaloonConfigModifiers(const TenantData& tenant) const;
    // Returns whether the offer is better than what the tenant already has.
    bool IsUseful(const SaloonOffer& offer, const TenantData& tenant) const;
    // Returns how much the player may spend in town. If loans aren't available, the money needed for the player's land
    // is excluded.
    int ActivePlayerSpendableMoney() const;
    // Returns whether the player can borrow money this year, in town or on the land.
    bool HasLoans() const { return Occasion > Campaign->YearsWithoutLoans; }
    float GetTenantInterest(const TenantData& tenant, int additionalLoans) const;
    int GetTenantDebt(const TenantData& tenant) const;
    void UpdateTotalCampaignStats(const LevelStats* stats);

    // --- Purchases in the town (CampaignPurchases.cpp)
    // A purchase that the tenant can't afford changes nothing.
    bool TenantBuyUpgrade(TenantData& tenant, const CampaignUpgrade& upgrade);
    void BuySaloonOffer(TenantData& tenant, const SaloonOffer& offer);
    void UseDiamond(TenantData& tenant);
    void BuyDynamite(TenantData& tenant);
    void DrillForWater(std::span<const int32_t> estateIDs);
    void DrillForWater(int32_t estateID) { DrillForWater(std::span(&estateID, 1)); }

    // --- The player's levels (CampaignLevels.cpp)
    LevelConfig CreateLevelConfig(const TenantData& tenant) const;
    LevelConfig CreateDeepModeLevelConfig(const TenantData& tenant) const;
    LevelGenInput CreateLevelGenInput(const TenantData& tenant);
    DeepModeLevelGenInput CreateDeepModeLevelGenInput();  // advances CurrentSeed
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

    // --- Victory, defeat and the end game (CampaignEndGame.cpp)
    bool IsEndGame() const { return Occasion >= Campaign->GetMaxOccasions() + 1; }
    const TenantData* DetermineWinner() const;  // null if nobody has won yet
    const TenantData* GetEndGameLoser() const;
    bool Bankrupt() const;
    bool PlayerLost() const;
    bool PlayerWon() const;
    void CheckAndFixGlitchedBonusIsland();  // repairs saves in which all land was used up too early
    bool GameOver() const { return PlayerLost() || (PlayerWon() && BonusIslandPlayed); }

    // --- Rivals (RivalAI.cpp)
    // Estimates the profit of a rival's level without simulating it. For a deep level, also sets reachedDepth and the
    // rival's record; for any other, uses up the rival's saloon deals.
    int EstimateAIProfit(TenantData& tenant, bool isDeepMode, std::optional<Fix32>& reachedDepth,
                         const DeepModeTarget* deepModeTarget, int tenantIndex, const LevelConfig* levelConfigOverride);
    void RivalAIBuyUpgrades();

private:
    void ApplyTenantEdits(LevelConfig& config, const TenantData& tenant) const;
    void FinishDeepLevel(const LevelResult& result);
    void AddRivalProfits();
    void RenewTownOffers();
    void RenewMarket();
    void PlayEndGameRound();
    void Enqueue(const TenantData& tenant, EndGameEventType type, int round);
};

}  // namespace Gushmere::Campaign
