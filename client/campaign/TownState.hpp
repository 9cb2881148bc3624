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

// Grows with the years: announced by its scaffolding, then open.
enum class BuildingStage { Hidden, UnderConstruction, Open };

// What each year has once for the player.
enum class Due { Land, Shares, Cards, Dice };

// What the player can do at somebody's door.
enum class TicketAction {
    None,  // only tells something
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

// Of one more game of dice; none where the saloon offers none.
std::optional<int> GetDiceStake(const Campaign::CampaignData& data);

// How a running campaign stands: who has won, what the year still owes the player, what the town shows. All of it
// follows from its save. Speeches, doors, arrows and screens ask here each time, so nobody has to remember what was
// done before, or before the game was closed.
//
//   if (TownState::Now()->IsDue(Due::Land)) ...
//
// Online the server decides, and the rules behind Data don't know it: the poorer of two hasn't lost there. So each kind
// of campaign has answers of its own.
class TownState {
public:
    static std::unique_ptr<const TownState> Now();  // of the current campaign; null without one
    virtual ~TownState() = default;
    TownState(const TownState&) = delete;
    TownState& operator=(const TownState&) = delete;

    Campaign::CampaignData& Data;
    CampaignSave& Save;
    bool IsInitialTutorial = false;  // the guided first land is still to come
    bool GiftedBonusIsland = false;  // given, and to be played next

    const Campaign::Campaign& Definition() const { return *Data.Campaign; }
    Campaign::TenantData& Player() const { return Data.ActivePlayer(); }
    const CampaignKind& Kind() const { return CampaignKind::Of(Definition()); }

    // --- Who has won, and what that means
    virtual const Campaign::TenantData* FindWinner() const = 0;  // null while nobody has
    virtual bool HasWon() const = 0;
    virtual bool HasLost() const = 0;
    virtual bool IsOver() const = 0;            // nobody has anything to offer any more, but reports
    virtual bool WithholdsTickets() const = 0;  // from a player who is out, or has won all there is
    virtual bool Allows(TicketAction) const { return true; }
    virtual bool AreDoorsShut() const { return false; }  // nobody can be visited any more
    virtual const char* GetScreen(Due what) const = 0;   // where that is done, by its layout

    // --- The way to his land
    virtual bool MayBeginAnew() const { return false; }  // the campaign is lost, or as good as lost
    virtual const char* GetObstacle() const = 0;         // why he has to wait, by a text's key; null if he needn't

    // --- What the year still owes the player
    virtual bool IsDue(Due what) const = 0;
    bool IsDue(const Campaign::SaloonOffer& deal) const;     // he hasn't taken it, and it brings him something
    virtual bool IsBonusIslandDue() const { return false; }  // won, and the mayor hasn't given it yet
    bool HasLandAhead() const;                               // on which what is bought can be used
    bool HasLandAuctionAhead() const;                        // this year or later
    bool WasLeft(Due what) const;                            // half done, and goes on as it was

    // --- Money
    virtual int GetCredit() const { return std::numeric_limits<int>::max(); }  // loans that the bank still gives
    bool HasLoans() const { return Data.HasLoans(); }
    bool IsBeyondLoans(int price) const;  // all credit wouldn't pay for it: so he needn't
    bool NeedsMoney() const;              // for the next step, and has too little
    bool IsStranded() const;              // without money for it, or anybody who lends it

    // Rivals' money is told with the years that all have finished: of an earlier one, if not of this.
    virtual std::optional<int> GetRivalMoneyYear() const { return std::nullopt; }
    virtual bool AreProfitsKnown() const { return Data.Occasion >= 2; }  // everybody's of last year
    virtual bool HasRecap() const { return false; }                      // of a year, for who wants to read it again

    // --- Who else is there. People play when they like, each from a seat that he may give up.
    virtual int GetUserOf(const Campaign::TenantData&) const { return -1; }         // -1: nobody but the game
    virtual bool TellsTasksOf(const Campaign::TenantData&) const { return false; }  // on his card: others wait for him
    virtual bool HasSeat() const { return false; }                                  // the player
    virtual bool LosesSeatOnLeaving() const { return false; }
    virtual bool IsWaitedFor() const { return false; }  // others can't go on without him

    // --- The town
    virtual std::string GetNameOf(const Campaign::TenantData& tenant) const;  // as on his card
    virtual int GetShownOccasion() const { return Data.Occasion; }
    virtual bool SellsSharesToTheEnd() const { return false; }  // not until a certain year
    virtual bool IsFirstLandAhead() const { return false; }     // of the whole campaign: the town opens bit by bit
    virtual bool ExplainsItself() const { return true; }        // its people say what it is about, and who they are
    virtual bool HasBonusWell(const Campaign::Estate&) const { return false; }  // beside what the map says of it
    bool WillPlayDeepModeNextOccasion() const;
    int GetFirstShareOccasion() const;  // in which a part of the town is sold, or won in the deep
    int CountUnsoldShares() const;      // per cent of the town
    const Campaign::CampaignBuilding* Find(BuildingType type) const;  // null where the campaign has none
    BuildingStage GetStage(BuildingType type) const;
    bool IsNew(BuildingType type) const;  // opened this year

protected:
    TownState(Campaign::CampaignData& data, CampaignSave& save) : Data(data), Save(save) {}
    virtual bool AreAuctionsOver() const { return Data.GetStocks() == 0; }  // so his land is next
    virtual bool IsIslandAhead() const { return false; }                    // past the last year
};

// A campaign of one's own: its rules know all.
class OwnTown : public TownState {
public:
    OwnTown(Campaign::CampaignData& data, CampaignSave& save) : TownState(data, save) {}
    const Campaign::TenantData* FindWinner() const override { return Data.DetermineWinner(); }
    bool HasWon() const override { return Data.PlayerWon(); }
    bool HasLost() const override { return Data.PlayerLost(); }
    bool IsOver() const override { return Data.IsEndGame() || Data.GameOver(); }
    bool WithholdsTickets() const override;
    using TownState::IsDue;
    bool IsDue(Due what) const override;
    bool IsBonusIslandDue() const override;
    const char* GetScreen(Due what) const override;
    bool MayBeginAnew() const override { return HasLost() || IsStranded(); }
    const char* GetObstacle() const override;
    bool IsFirstLandAhead() const override { return Data.Occasion == 1 && !Player().HasEstate(); }
    bool HasBonusWell(const Campaign::Estate& land) const override { return land.AreaIndex == 0 && land.ID >= 0; }

protected:
    bool IsIslandAhead() const override;
};

// An online one, as its server last described it.
class OnlineTown : public TownState {
public:
    OnlineTown(Campaign::CampaignData& data, CampaignSave& save, const MultiplayerCampaign& online)
        : TownState(data, save), Online(online) {}
    static std::unique_ptr<const OnlineTown> Now();  // null while none is open

    const MultiplayerCampaign& Online;  // what its server tells of seats and years

    const Campaign::TenantData* FindWinner() const override;
    bool HasWon() const override;
    bool HasLost() const override;
    bool IsOver() const override;
    bool WithholdsTickets() const override;
    bool Allows(TicketAction what) const override;
    bool AreDoorsShut() const override;
    const char* GetScreen(Due what) const override;
    const char* GetObstacle() const override;
    using TownState::IsDue;
    bool IsDue(Due what) const override;
    int GetCredit() const override;
    std::optional<int> GetRivalMoneyYear() const override;
    bool AreProfitsKnown() const override { return false; }  // until all have finished the year
    bool HasRecap() const override;
    int GetUserOf(const Campaign::TenantData& tenant) const override;
    bool TellsTasksOf(const Campaign::TenantData& tenant) const override { return &tenant != &Player(); }
    bool HasSeat() const override { return true; }
    bool LosesSeatOnLeaving() const override;
    bool IsWaitedFor() const override;
    std::string GetNameOf(const Campaign::TenantData& tenant) const override;
    int GetShownOccasion() const override;
    bool SellsSharesToTheEnd() const override { return true; }
    bool ExplainsItself() const override { return false; }

protected:
    bool AreAuctionsOver() const override;
};

}  // namespace Gushmere::Client
