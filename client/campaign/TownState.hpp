#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/campaign/CampaignKind.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/TownBuildings.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

class MultiplayerCampaign;

using Campaign::BuildingType;
std::string NameOf(BuildingType type);

// Grows with the years: announced by its scaffolding, then open.
enum class BuildingStage { Hidden, UnderConstruction, Open };

// All that the town's people know when they decide what to say and to offer. Plain data: tests make their own.
struct TownState {
    Campaign::CampaignData& Data;
    CampaignSave& Save;
    const MultiplayerCampaign* Online = nullptr;  // of an online campaign
    bool IsInitialTutorial = false;
    bool GiftedBonusIsland = false;  // given, and to be played next

    static std::optional<TownState> Now();  // of the current campaign; none without one

    const Campaign::Campaign& Definition() const { return *Data.Campaign; }
    Campaign::TenantData& Player() const { return Data.ActivePlayer(); }
    const CampaignKind& Kind() const { return CampaignKind::Of(Definition()); }

    bool IsFirstLandAhead() const;  // of the whole campaign: the town opens bit by bit
    // Who has won, and what that means. The rules behind Data know it only where nobody plays online: there the server
    // decides, and the poorer of two hasn't lost.
    const Campaign::TenantData* FindWinner() const;  // null while nobody has
    bool HasWon() const;
    bool HasLost() const;
    bool IsOver() const;            // nobody has anything to offer any more, but reports
    bool WithholdsTickets() const;  // from a player who is out, or has won all there is
    bool HasLoans() const;          // none in the first years of some of the Drillfest's campaigns
    bool IsStranded() const;        // without money for the next step, or anybody who lends it
    bool IsBonusIslandDue() const;  // won, and the mayor hasn't given it yet
    bool NeedsMoney() const;        // for the next step, and has too little
    int GetCredit() const;          // loans that the bank still gives: online there is a limit
    // Even they wouldn't pay for it: so he needn't, or he would stand in town for ever.
    bool IsBeyondLoans(int price) const;
    bool WillPlayDeepModeNextOccasion() const;
    bool ShowsLandAuction() const;      // open to the player
    bool ShowsStockAuction() const;     // the same
    int GetFirstShareOccasion() const;  // in which a part of the town is sold, or won in the deep
    int CountUnsoldShares() const;      // per cent of the town

    const Campaign::CampaignBuilding* Find(BuildingType type) const;  // null where the campaign has none
    BuildingStage GetStage(BuildingType type) const;
    bool IsNew(BuildingType type) const;  // opened this year
};

}  // namespace Gushmere::Client
