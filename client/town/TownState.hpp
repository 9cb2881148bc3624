#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/saves/SaveRecords.hpp"
#include "core/campaign/CampaignData.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

class MultiplayerCampaign;

// The buildings of all towns; their names in lower case are those of the campaigns' rules.
enum class BuildingType {
    NONE = 0,
    STABLE = 1,
    WORKSHOP = 2,
    SALOON = 3,
    TOWNHALL = 4,
    FACTORY = 5,
    BANK = 6,
    SHED = 7,
    UNDERGROUND = 8,
    SALOON2 = 9,
    BALLOON = 10,
    WATER = 11,
    SALOON3 = 12
};
Engine::EnumNames NamesOf(BuildingType);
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
    bool HasLastReport = false;      // of the level before

    static std::optional<TownState> Now();  // of the current campaign; none without one

    const Campaign::Campaign& Definition() const { return *Data.Campaign; }
    Campaign::TenantData& Player() const { return Data.ActivePlayer(); }
    bool IsCampaign(std::string_view part) const { return Definition().Name.find(part) != std::string::npos; }
    bool IsClassic() const { return IsCampaign("gushmere"); }
    bool IsVantrel() const { return IsCampaign("vantrel"); }
    bool IsUnderground() const { return IsCampaign("underground"); }

    bool IsFirstLandAhead() const;  // of the whole campaign: the town opens bit by bit
    bool IsOver() const;            // nobody has anything to offer any more, but reports
    bool WithholdsTickets() const;  // from a player who is out, or has won all there is
    bool IsBonusIslandDue() const;  // won, and the mayor hasn't given it yet
    bool NeedsMoney() const;        // for the next step, and has too little
    bool WillPlayDeepModeNextOccassion() const;
    bool ShowsLandAuction() const;   // open to the player
    bool ShowsStockAuction() const;  // the same

    const Campaign::CampaignBuilding* Find(BuildingType type) const;  // null where the campaign has none
    BuildingStage GetStage(BuildingType type) const;
    bool IsNew(BuildingType type) const;  // opened this year
};

}  // namespace Gushmere::Client
