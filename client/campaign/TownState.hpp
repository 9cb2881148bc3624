#pragma once
#include <limits>
#include <memory>
#include <optional>
#include <string>

#include "client/campaign/CampaignKind.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/TownBuildings.hpp"

namespace Gushmere::Client {

class MultiplayerCampaign;

using Campaign::BuildingType;
std::string NameOf(BuildingType type);

// The stages of a building: not visible, scaffolding that announces it, and open.
enum class BuildingStage { Hidden, UnderConstruction, Open };

// Activities that are available once a year.
enum class Due { Land, Shares, Cards, Dice };

// What a person in town can offer to the player.
enum class TicketAction {
    None,  // the ticket only shows a message
    OpenLoan,
    SellDiamond,
    ShowLastReport,
    ShowTotalReport,
    MayorsTips,
    LandAuction,
    StockAuction,
    BuyUpgrade,
    PlayHigherLower,
    PlayDice,
    UseDiamond,
    BuyDynamite,
    TakeOffer,
    OpenWaterMap,
    OpenLevelRecap,
    OpenOverview,
    StartDeepLevel
};

// Returns the stake for another dice game, or nothing if the saloon doesn't offer any.
std::optional<int> GetDiceStake(const Campaign::CampaignData& data);

// Returns the text key of the reason why the player can't pay this price, or null if they can.
const char* GetPriceRefusal(const Campaign::CampaignData& data, int price);

// Answers questions about the state of the current campaign: who has won, which activities remain this year, what the
// town shows. All answers are derived from the save, so that speeches, doors, arrows and screens don't need to remember
// anything, even after a restart.
//
//   if (TownState::Now()->IsDue(Due::Land)) ...
//
// Single-player and online campaigns give different answers. Online the server decides, and some local rules don't
// apply; for example, the poorer of two players hasn't lost.
class TownState {
public:
    static std::unique_ptr<const TownState> Now();  // returns the current campaign's state; null if there is none
    virtual ~TownState() = default;
    TownState(const TownState&) = delete;
    TownState& operator=(const TownState&) = delete;

    Campaign::CampaignData& Data;
    CampaignSave& Save;
    bool IsInitialTutorial = false;  // whether the player hasn't completed the tutorial's first level yet
    bool GiftedBonusIsland = false;  // whether the next level is the bonus island

    const Campaign::Campaign& Definition() const { return *Data.Campaign; }
    Campaign::TenantData& Player() const { return Data.ActivePlayer(); }
    const CampaignKind& Kind() const { return CampaignKind::Of(Definition()); }

    // --- Victory and its consequences
    virtual const Campaign::TenantData* FindWinner() const = 0;  // null if nobody has won yet
    virtual bool HasWon() const = 0;
    virtual bool HasLost() const = 0;
    virtual bool IsOver() const = 0;  // whether the campaign is over, so that the town offers only reports
    // Returns whether nothing is offered to the player, because they were knocked out or have won everything.
    virtual bool HasNoOffers() const = 0;
    virtual bool Allows(TicketAction) const { return true; }
    virtual bool AreBuildingsClosed() const { return false; }
    virtual const char* GetScreen(Due what) const = 0;  // the layout of the screen for this activity

    // --- The way to the next land
    // Whether to offer a restart: the campaign is lost, or almost certainly.
    virtual bool CanRestart() const { return false; }
    // Returns the text that explains why the player can't leave for the next land yet; empty if they can.
    virtual std::string GetObstacle() const = 0;

    // --- What is still due this year
    virtual bool IsDue(Due what) const = 0;
    // Returns whether the saloon's deal would be useful and the player hasn't accepted it yet.
    bool IsDue(const Campaign::SaloonOffer& deal) const;
    // Returns whether the mayor still has to announce that the player has won the bonus island.
    virtual bool IsBonusIslandDue() const { return false; }
    // Returns whether the player has another level ahead, so that purchases are still useful.
    bool HasLandAhead() const { return !IsOver() || IsIslandAhead(); }
    bool HasLandAuctionAhead() const;     // whether there is another land auction, this year or later
    bool WasInterrupted(Due what) const;  // whether this activity was interrupted and can be continued

    // --- Money
    // Returns the number of loans that are still available.
    virtual int GetCredit() const { return std::numeric_limits<int>::max(); }
    bool HasLoans() const { return Data.HasLoans(); }
    bool IsBeyondLoans(int price) const;  // whether the price exceeds the player's money and all remaining credit
    bool NeedsMoney() const;              // whether the player has too little money for the next step
    bool IsOutOfMoney() const;            // whether the player has neither money for the next land nor credit

    // Returns the year at whose beginning the rivals had the displayed money, or nothing if the amounts are current.
    // Online, purchases only become known when all players have finished the year.
    virtual std::optional<int> GetRivalMoneyOccasion() const { return std::nullopt; }
    // Returns whether last year's profits of all tenants are known.
    virtual bool AreProfitsKnown() const { return Data.Occasion >= 2; }
    virtual bool HasRecap() const { return false; }  // whether the report about an earlier year can be opened again

    // --- Other players. In online campaigns, people play at different times and can give up their seats.
    // Returns the tenant's user id, or -1 if the tenant isn't a user.
    virtual int GetUserOf(const Campaign::TenantData&) const { return -1; }
    // Returns whether the tenant's card lists the tenant's pending actions. Only the cards of other players in online
    // campaigns do.
    virtual bool ShowsPendingActions(const Campaign::TenantData&) const { return false; }
    virtual bool HasSeat() const { return false; }  // whether the player still has a seat in the online game
    virtual bool IsSeatLostOnLeaving() const { return false; }
    virtual bool BlocksOthers() const { return false; }  // whether the other players have to wait for this player

    // --- The town
    virtual std::string GetNameOf(const Campaign::TenantData& tenant) const;  // returns the name on the tenant's card
    virtual int GetShownOccasion() const { return Data.Occasion; }
    // Returns whether the player hasn't played the campaign's first land yet. In this case, the town opens step by
    // step.
    virtual bool IsFirstLandAhead() const { return false; }
    // Returns whether the shopkeepers haven't arrived yet. They come by train when the player has the first land.
    bool AwaitsTrain() const { return IsFirstLandAhead() && !Kind().TeachesBeginners; }
    // Whether the people in town introduce themselves and explain the game.
    virtual bool HasIntroductions() const { return true; }
    // Whether the land has a bonus well, which its OilSupply doesn't include.
    virtual bool HasBonusWell(const Campaign::Estate&) const { return false; }
    bool WillPlayDeepModeNextOccasion() const;
    // Returns the first year in which shares of the town are sold or can be won in deep levels.
    int GetFirstShareOccasion() const;
    int GetFirstSaleOccasion() const;  // the first year in which the mayor sells shares
    // Returns the percentage of the town that is still sold, or given as a reward in deep levels, from now on.
    int CountSharesToCome() const;
    const Campaign::CampaignBuilding* Find(BuildingType type) const;  // null if the campaign doesn't have this building
    BuildingStage GetStage(BuildingType type) const;
    bool IsNew(BuildingType type) const;  // whether the building opened this year

protected:
    TownState(Campaign::CampaignData& data, CampaignSave& save) : Data(data), Save(save) {}
    // Returns whether the share auctions are over, so that the land auction is next.
    virtual bool AreAuctionsOver() const { return Data.GetStocks() == 0; }
    // Returns whether the player can play the bonus island after the last year.
    virtual bool IsIslandAhead() const { return false; }
};

// The state of the town in a single-player campaign.
class OwnTown : public TownState {
public:
    OwnTown(Campaign::CampaignData& data, CampaignSave& save) : TownState(data, save) {}
    const Campaign::TenantData* FindWinner() const override { return Data.DetermineWinner(); }
    bool HasWon() const override { return Data.PlayerWon(); }
    bool HasLost() const override { return Data.PlayerLost(); }
    bool IsOver() const override { return Data.IsEndGame() || Data.GameOver(); }
    bool HasNoOffers() const override;
    using TownState::IsDue;
    bool IsDue(Due what) const override;
    bool IsBonusIslandDue() const override;
    const char* GetScreen(Due what) const override;
    bool CanRestart() const override { return HasLost() || IsOutOfMoney(); }
    std::string GetObstacle() const override;
    bool IsFirstLandAhead() const override { return Data.Occasion == 1 && !Player().HasEstate(); }
    bool HasBonusWell(const Campaign::Estate& land) const override { return land.AreaIndex == 0 && land.ID >= 0; }

protected:
    bool IsIslandAhead() const override;
};

// The town of an online campaign, with the data that the server sent last.
class OnlineTown : public TownState {
public:
    OnlineTown(Campaign::CampaignData& data, CampaignSave& save, const MultiplayerCampaign& online)
        : TownState(data, save), Online(online) {}
    static std::unique_ptr<const OnlineTown> Now();  // null if no online campaign is open

    const MultiplayerCampaign& Online;  // the server's data about seats and years

    const Campaign::TenantData* FindWinner() const override;
    bool HasWon() const override;
    bool HasLost() const override;
    bool IsOver() const override;
    bool HasNoOffers() const override;
    bool Allows(TicketAction what) const override;
    bool AreBuildingsClosed() const override;
    const char* GetScreen(Due what) const override;
    std::string GetObstacle() const override;
    using TownState::IsDue;
    bool IsDue(Due what) const override;
    int GetCredit() const override;
    std::optional<int> GetRivalMoneyOccasion() const override;
    // False, because other players may still be playing the year.
    bool AreProfitsKnown() const override { return false; }
    bool HasRecap() const override;
    int GetUserOf(const Campaign::TenantData& tenant) const override;
    bool ShowsPendingActions(const Campaign::TenantData& tenant) const override { return &tenant != &Player(); }
    bool HasSeat() const override { return true; }
    bool IsSeatLostOnLeaving() const override;
    bool BlocksOthers() const override;
    std::string GetNameOf(const Campaign::TenantData& tenant) const override;
    int GetShownOccasion() const override;
    bool HasIntroductions() const override { return false; }

protected:
    bool AreAuctionsOver() const override;
};

}  // namespace Gushmere::Client
