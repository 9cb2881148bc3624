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
    std::optional<LevelStats> Stats;  // of the level as the server played it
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

// For the server's own use: an offer with its occasion, and the badges that it awards.
struct MpSaloonOffer {
    GUSHMERE_MEMBERS((int32_t, Occasion), (SaloonOffer, Offer))
};
struct MpLevelBadge {
    GUSHMERE_MEMBERS((std::string, ID), (int32_t, PlayerID), (Fix64, Value), (int32_t, Occasion))
};

using OffersByOccasion = std::map<int32_t, std::vector<SaloonOffer>>;

// The server's record of one online campaign, and its rules. Several people play it, each in his own time: level, bids
// for the next occasion's land and stocks, and when all have done so, the next occasion.
//
// Requests are answered, never thrown at: a bad one changes nothing. Who asks is the server's business: take playerID
// from the session, never from the message. Operations on one campaign run one at a time; different campaigns may
// share threads and definitions freely.
struct MpCampaign {
    static constexpr int STARTING_OCCASION = 1;
    static constexpr int LOANUNITS_MAX = 20;  // an occasion

    struct MpCampaignSettings {
        GUSHMERE_MEMBERS((std::optional<int32_t>, TenantStartingMoney))
    };

    CampaignPtr Campaign;  // with its level rules and rivals' model
    GUSHMERE_MEMBERS((int32_t, CampaignDefinitionID), (int32_t, CampaignGameID), (std::string, CampaignName),
                     (int32_t, CampaignOccasion, STARTING_OCCASION), (OccasionValues, EndgameStocks),
                     (OffersByOccasion, SaloonOffers), (std::vector<int32_t>, LevelStocks),
                     (std::vector<Estate>, Estates), (std::vector<int32_t>, DiamondPrices),
                     (std::vector<MpPlayer>, CampaignPlayers), (std::vector<MpLevelBadge>, LevelBadges),
                     (std::vector<MpEstateBid>, EstateBids), (std::vector<MpEstateBid>, WinningEstateBids),
                     (OccasionValues, StockAuctionWinners), (std::vector<int32_t>, KnockedOutPlayers),
                     (DateTime, CreationDate), (DateTime, EndDate), (DateTime, FillDate),
                     (MpCampaignSettings, GameSettings),
                     (int32_t, ReplayVersion, static_cast<int32_t>(RuleChange::Latest)))  // of all its years' rules

    // --- Creation and storage (MpCampaign.cpp, MpCampaignJson.cpp)
    // One seat a player ID. The first ones go to the users, the last ones to bots; others wait for more users. The
    // definition needs as many characters as there are seats.
    static MpCampaign StartNewCampaign(CampaignPtr campaign, int campaignDefinitionID, int gameID,
                                       std::span<const int32_t> userIDs, std::span<const int32_t> playerIDs,
                                       int numBots, std::optional<int32_t> startingMoney);
    std::string ToStoredText() const;
    // The definition comes from its ID. Throws JsonError or std::invalid_argument on a text that isn't such a record.
    using DefinitionSource = std::function<CampaignPtr(int campaignDefinitionID)>;
    static MpCampaign FromStoredText(std::string_view text, const DefinitionSource& definitions);
    void FixCompatibilityErrors();  // of records that older servers stored

    // --- Questions (MpCampaign.cpp). What isn't there is null, none, 0 or empty.
    MpPlayer* FindPlayer(int playerID);
    const MpPlayer* FindPlayer(int playerID) const;
    int NumPlayersInGame() const;
    int GetStocks(int occasion) const;
    bool IsEndgame(int occasion) const { return occasion > Campaign->GetMaxOccasions(); }
    Estate* GetPlayerOwnedEstate(int playerID, int occasion);
    const Estate* GetPlayerOwnedEstate(int playerID, int occasion) const;
    std::vector<SaloonOffer> GetPlayerSaloonOffers(int playerID, int occasion) const;
    std::vector<const CampaignUpgrade*> GetPlayerOwnedUpgrades(int playerID, int occasion) const;
    std::optional<int32_t> GetPlayerOccasionMoney(int playerID, int occasion) const;
    std::optional<int32_t> GetPlayerStockAuctionBid(int playerID, int occasion) const;
    LevelConfig GetLevelConfig(int playerID, int occasion) const;
    // An accepted level, to be watched or checked again. Null where nobody played it.
    std::unique_ptr<Replay> GetReplay(int playerID, int occasion) const;
    const Estate* GetBestFreeEstate(int areaIndex) const;

    // --- Levels (MpLevels.cpp)
    // Plays the submitted commands and books the result: the server's, whatever profit the client names.
    SubmitLevelResult SubmitLevel(int playerID, const Models::SubmitGameModel& replayData,
                                  const std::string& onErrorSavePath);
    // The same in steps, so that a server can check many levels at once: only Run costs time, and it touches no
    // campaign. Who buys or leaves in the meantime has to submit anew.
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

    // --- Sealed auctions for the next occasion (MpAuctions.cpp). What a player bids is held back from his money.
    bool MakeLandAuctionOffer(int playerID, std::span<const MpEstateBid> bids);
    bool CanResolveLandAuction() const;
    void ResolveLandAuction();
    // How the lists of a resolved auction met: each bid as it was made, with its price.
    std::vector<MpEstateBid> GetLandAuctionCourse(int occasion) const;
    bool MakeStockAuctionOffer(int playerID, int offer);
    bool CanResolveStockAuction() const;
    void ResolveStockAuction();
    MpPlayer* GetBestStockAuctionBid(int occasion);  // null until all have bid

    // --- Seats of the AI (MpAI.cpp)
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

    // --- Who leaves or doesn't come (MpAbsence.cpp)
    bool KickPlayer(int playerID, bool resetIfStartingOccasion, LeaveReason reason);
    bool ResolveAfkPlayer(int playerID, int maxAfkOccasions);
    // Plays everybody's missing turns. Returns who has missed too many in a row and was replaced by the AI. Levels that
    // nobody touches have been played before, or are now.
    std::vector<MpPlayer*> SkipTurn(int maxAfkOccasions, const std::string& onErrorSavePath,
                                    std::span<const LevelCheck> untouched = {});
    std::vector<LevelCheck> PlayUntouchedLevels(const std::string& onErrorSavePath) const;
    bool AutoResolveSubmitLevel(const MpPlayer& player, const std::string& onErrorSavePath,
                                std::span<const LevelCheck> untouched = {});
    bool AutoResolveLandAuctionOffer(const MpPlayer& player);
    bool AutoResolveStockAuctionOffer(const MpPlayer& player);

private:
    void BookLevel(MpPlayer& player, int profit, std::span<const SaloonOffer> takenOffers);
    struct LandAuction;
    LandAuction HoldLandAuction(int occasion) const;
    bool HasBidForLand(const MpPlayer& player, int occasion) const;
    void NoteTurn(MpPlayer& player) const;  // after each thing that he does
    void EndGame();
    bool EndIfWon(int occasion);
    void ResetSeat(MpPlayer& player);
};

}  // namespace Gushmere::Multiplayer
