#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/campaign/Estate.hpp"
#include "core/level/DateTime.hpp"
#include "core/level/LevelStats.hpp"
#include "core/level/RuleVersions.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "core/multiplayer/MpPlayer.hpp"

namespace Gushmere {
class Replay;
}

namespace Gushmere::Multiplayer {

using Gushmere::Campaign::CampaignPtr;
using Gushmere::Campaign::CampaignUpgrade;
using Gushmere::Campaign::Estate;
using Gushmere::Campaign::SaloonOffer;

struct SubmitLevelResult {
    bool Succeeded = false;
    std::optional<LevelStats> Stats;  // the statistics of the server's own replay
};

enum class BuyUpgradeResult : uint8_t {
    Success = 1,
    BadUpgradeName = 2,
    InsufficientFunds = 3,
    PrerequisitesFailed = 4,
    BadPlayerID = 5
};
enum class TakeLoanResult : uint8_t { Success = 1, InvalidLoanUnitAmount = 2, LoanLimitReached = 3, BadPlayerID = 5 };
enum class RepayLoanResult : uint8_t {
    Success = 1,
    InvalidLoanUnitAmount = 2,
    AllLoansRepaid = 3,
    CannotAfford = 4,
    BadPlayerID = 5
};

// An offer of the saloon, and the year in which it is made. Other servers use this type.
struct MpSaloonOffer {
    GUSHMERE_MEMBERS((int32_t, Occasion), (SaloonOffer, Offer))
};
struct MpLevelBadge {
    GUSHMERE_MEMBERS((std::string, ID), (int32_t, PlayerID), (Fix64, Value), (int32_t, Occasion))
};

using OffersByOccasion = std::map<int32_t, std::vector<SaloonOffer>>;

// The server's record of an online campaign, with its rules. Each player moves at their own pace: they play their
// level, then bid for the next year's land and shares. When all players have bid, the next year begins.
//
// An invalid request changes nothing and never throws. The caller must take playerID from the session, never from the
// message. Operations on one campaign must not run at the same time; different campaigns may use several threads and
// share definitions.
struct MpCampaign {
    static constexpr int STARTING_OCCASION = 1;
    static constexpr int LOANUNITS_MAX = 20;  // the maximum number of loans per year

    struct MpCampaignSettings {
        GUSHMERE_MEMBERS((std::optional<int32_t>, TenantStartingMoney))
    };

    CampaignPtr Campaign;  // the definition, including its level rules and rivals' model
    GUSHMERE_MEMBERS((int32_t, CampaignDefinitionID), (int32_t, CampaignGameID), (std::string, CampaignName),
                     (int32_t, CampaignOccasion, STARTING_OCCASION), (OccasionValues, EndgameStocks),
                     (OffersByOccasion, SaloonOffers), (std::vector<int32_t>, LevelStocks),
                     (std::vector<Estate>, Estates), (std::vector<int32_t>, DiamondPrices),
                     (std::vector<MpPlayer>, CampaignPlayers), (std::vector<MpLevelBadge>, LevelBadges),
                     (std::vector<MpEstateBid>, EstateBids), (std::vector<MpEstateBid>, WinningEstateBids),
                     (OccasionValues, StockAuctionWinners), (std::vector<int32_t>, KnockedOutPlayers),
                     (DateTime, CreationDate), (DateTime, EndDate), (DateTime, FillDate),
                     (MpCampaignSettings, GameSettings),
                     // The version of the rules, which stays the same for the whole campaign.
                     (int32_t, ReplayVersion, static_cast<int32_t>(RuleChange::Latest)))

    // --- Creation and storage (MpCampaign.cpp, MpCampaignJson.cpp)
    // Creates one seat for each player ID. Users get the first seats, AIs the last ones, and the remaining seats wait
    // for more users. The definition must have as many characters as there are seats.
    static MpCampaign StartNewCampaign(CampaignPtr campaign, int campaignDefinitionID, int gameID,
                                       std::span<const int32_t> userIDs, std::span<const int32_t> playerIDs,
                                       int numBots, std::optional<int32_t> startingMoney);
    std::string ToStoredText() const;
    // Returns a campaign's definition by its ID.
    using DefinitionSource = std::function<CampaignPtr(int campaignDefinitionID)>;
    static MpCampaign FromStoredText(std::string_view text, const DefinitionSource& definitions);
    void FixCompatibilityErrors();  // for other servers: repairs records that they stored in earlier versions

    // --- Queries (MpCampaign.cpp). If something doesn't exist, they return null, nothing, 0 or an empty list.
    MpPlayer* FindPlayer(int playerID);
    const MpPlayer* FindPlayer(int playerID) const;
    int NumPlayersInGame() const;
    int GetStocks(int occasion) const;
    bool IsEndgame(int occasion) const { return occasion > Campaign->GetMaxOccasions(); }
    Estate* GetPlayerOwnedEstate(int playerID, int occasion);
    const Estate* GetPlayerOwnedEstate(int playerID, int occasion) const;
    std::vector<SaloonOffer> GetPlayerSaloonOffers(int playerID, int occasion) const;
    std::vector<const CampaignUpgrade*> GetPlayerOwnedUpgrades(int playerID, int occasion) const;
    std::optional<int32_t> GetPlayerOccasionMoney(int playerID, int occasion) const;  // for other servers
    std::optional<int32_t> GetPlayerStockAuctionBid(int playerID, int occasion) const;
    LevelConfig GetLevelConfig(int playerID, int occasion) const;
    // Returns the recording of an accepted level, to watch it or check it again. Null if nobody played the level.
    std::unique_ptr<Replay> GetReplay(int playerID, int occasion) const;
    const Estate* GetBestFreeEstate(int areaIndex) const;  // for other servers
    bool IsOver() const { return EndDate != DateTime(); }

    // --- Levels (MpLevels.cpp)
    // Replays the submitted commands and records the server's own result; the profit that the client names is ignored.
    SubmitLevelResult SubmitLevel(int playerID, const Models::SubmitGameModel& replayData,
                                  const std::string& onErrorSavePath);
    // Does the same as SubmitLevel in steps, so that a server can check several levels at once: call BeginSubmission,
    // LevelCheck::Run and EndSubmission. Only Run takes long, and it doesn't access the campaign. If the player buys
    // something or leaves in the meantime, the level must be submitted again.
    std::optional<LevelCheck> BeginSubmission(int playerID, const Models::SubmitGameModel& replayData) const;
    SubmitLevelResult EndSubmission(LevelCheck check);
    bool MaySubmitLevel(const MpPlayer& player) const;
    void SubmitLevelAI(MpPlayer& player);
    int EstimateAIProfit(const MpPlayer& player) const;

    // --- The town (MpTown.cpp)
    BuyUpgradeResult BuyUpgrade(int playerID, const std::string& upgradeName);
    bool BuySaloonOffer(int playerID, int saloonOfferID);
    bool BuySaloonOffer(MpPlayer& player, int saloonOfferID);
    TakeLoanResult TakeLoan(int playerID, int units);
    RepayLoanResult RepayLoan(int playerID, int units);

    // --- Sealed auctions for the next occasion (MpAuctions.cpp)
    // The amount of a player's bid is reserved from their money.
    bool MakeLandAuctionOffer(int playerID, std::span<const MpEstateBid> bids);
    bool CanResolveLandAuction() const;
    void ResolveLandAuction();
    std::vector<MpEstateBid> GetLandBids(const MpPlayer& player, int occasion) const;  // returns the player's own list
    // Returns all bids of a finished land auction in their order, with their prices.
    std::vector<MpEstateBid> GetLandAuctionHistory(int occasion) const;
    bool MakeStockAuctionOffer(int playerID, int offer);
    bool CanResolveStockAuction() const;
    void ResolveStockAuction();
    MpPlayer* GetBestStockAuctionBid(int occasion);  // returns the highest bidder; null until all players have bid

    // --- AI seats (MpAI.cpp)
    void DoAiStuff();
    void DoAiTurn(MpPlayer& player);
    void AIBuyUpgrades(const MpPlayer& player);
    void AISubmitLandAuctionOffer(MpPlayer& player);

    // --- Occasions and the end game (MpOccasions.cpp)
    void NextOccasion();
    void SetupEndgame();
    void ResolveEndgameAuction();
    MpPlayer* GetWinner();
    const MpPlayer* GetWinner() const;
    bool ResolveBankruptcy(MpPlayer& player);

    // --- Players who leave or are absent (MpAbsence.cpp)
    bool KickPlayer(int playerID, bool resetIfStartingOccasion, LeaveReason reason);
    bool ResolveAfkPlayer(int playerID, int maxAfkOccasions);
    // Plays the missing turns of all players. Returns the players who missed too many turns in a row and were replaced
    // by an AI. Results of levels without any commands are taken from `untouched`, or computed if they are missing
    // there.
    std::vector<MpPlayer*> SkipTurn(int maxAfkOccasions, const std::string& onErrorSavePath,
                                    std::span<const LevelCheck> untouched = {});
    std::vector<LevelCheck> PlayUntouchedLevels(const std::string& onErrorSavePath) const;
    bool AutoResolveSubmitLevel(const MpPlayer& player, const std::string& onErrorSavePath,
                                std::span<const LevelCheck> untouched = {});
    bool AutoResolveLandAuctionOffer(const MpPlayer& player);
    bool AutoResolveStockAuctionOffer(const MpPlayer& player);

private:
    void RecordLevel(MpPlayer& player, int profit, std::span<const SaloonOffer> takenOffers);
    struct LandAuction;
    LandAuction CreateLandAuction(int occasion) const;
    bool HasBidForLand(const MpPlayer& player, int occasion) const { return !GetLandBids(player, occasion).empty(); }
    void ClearMissedTurns(MpPlayer& player) const;
    void EndGame();
    bool EndIfDecided(int occasion);
    void ResetSeat(MpPlayer& player);
};

}  // namespace Gushmere::Multiplayer
