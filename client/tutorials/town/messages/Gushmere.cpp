#include "client/tutorials/town/TownMessages.hpp"

namespace Gushmere::Client {

static TownCondition FirstLandAhead(bool forExperts) {
    return All({Year(1), IsLandless, Not(IsFirstVisit), forExperts ? IsExpert : Not(IsExpert)});
}

// Returns whether the player hasn't won the town yet.
static bool IsRaceOpen(const TownState& town) { return !town.Player().HasMajority(); }

// Introduces a shopkeeper in the year in which the house opens.
static TownMessage NewHouse(BuildingType house, Sequel then = Sequel::None) {
    TownMessage message = Once(Introduction(house, Opens(house), then));
    message.AlwaysLast = true;
    return message;
}

static TownMessage IntroduceShares() {
    TownMessage message =
        Once({TownMoment::Street, BuildingType::TOWNHALL, "introduce_area2half_mayor_stocks", ExplainsStocks});
    message.RecordedAs = "mayor_stock_auction";
    return message;
}

static bool IsIslandDue(const TownState& town) { return town.IsBonusIslandDue(); }
static bool HasSeenIsland(const TownState& town) { return town.Data.BonusIslandPlayed; }

const std::vector<TownMessage>& GetGushmereMessages() {
    using enum TownMoment;
    using enum BuildingType;
    static const std::vector<TownMessage> messages{
        // --- The first year: from the guided land to the player's own, then to the bank for a loan
        {Street, TOWNHALL, "narrative_new_townhall", IsFirstVisit},
        {Street, TOWNHALL, "narrative_new_townhall_repeat", IsFirstVisit, Sequel::Reminder},
        {Street, TOWNHALL, "narrative_mayor_afterlevel1", FirstLandAhead(false), Sequel::LandAuction},
        {Street, TOWNHALL, "narrative_mayor_afterlevel1_expert", FirstLandAhead(true), Sequel::LandAuction},
        Introduction(BANK, All({Year(1), HasLand}), Sequel::Tenants),
        {TenantsKnown, BANK, "tut_bank_loand_report", Lends},  // the misspelling is required
        Once({TenantsKnown, TOWNHALL, "introduce_aim", Always}),

        // --- Upgrades that need an explanation
        {NewYear, FACTORY, "introduce_area3half_fred_supersilo", SellsInvention("supersilo")},
        {NewYear, WORKSHOP, "introduce_area2start_edward_diamond", SellsInvention("mole_diamond")},
        {NewYear, FACTORY, "introduce_area2start_fred_rock", SellsInvention("rig_rocks")},
        {NewYear, WORKSHOP, "introduce_area3start_edward_gas", SellsInvention("mole_gas")},
        {NewYear, FACTORY, "introduce_area3start_fred_gas", SellsInvention("elbow_right")},
        {NewYear, FACTORY, "introduce_area4start_fred_thermal", SellsInvention("elbow_thermal")},

        // --- New land
        ExplainRichRival(),
        {Street, TOWNHALL, "introduce_area2start_mayor_area2", All({AreaBegins(1), IsLandless, Not(SellsStocks)}),
         Sequel::LandAuction},
        {Street, TOWNHALL, "introduce_area2start_mayor_shares", All({AreaBegins(1), IsLandless, SellsStocks}),
         Sequel::LandAuction},
        {Street, TOWNHALL, "introduce_area3start_mayor_area3", All({AreaBegins(2), IsLandless}), Sequel::LandAuction},
        {Street, TOWNHALL, "introduce_area4start_mayor_area4", All({AreaBegins(3), IsLandless}), Sequel::LandAuction},

        // --- The mayor's offers
        Once({Street, TOWNHALL, "introduce_aim", MissesGoalExplanation}),
        {Street, TOWNHALL, "introduce_area1half_mayor_mayorstips", Year(6)},
        IntroduceShares(),
        Once({Street, TOWNHALL, "introduce_shares_price", ExplainsStocks}),
        AnnounceLandEndInAdvance(),
        AnnounceLandEnd(),
        AnnounceWholeYear(),
        {Street, TOWNHALL, "introduce_area4half_mayor_wincondition", All({AreaIsHalfway(3), IsRaceOpen})},
        {Street, TOWNHALL, "introduce_area3start_mayor_area3_gastut1", AreaBegins(2)},
        {Street, TOWNHALL, "introduce_area3start_mayor_area3_gastut2", AreaBegins(2)},
        {Street, TOWNHALL, "introduce_area3start_mayor_area3_gastut3", AreaBegins(2), Sequel::VisitFactory},

        // --- New buildings
        NewHouse(FACTORY, Sequel::ExplainFactory),
        NewHouse(WORKSHOP),
        NewHouse(STABLE),
        NewHouse(SALOON),

        // --- Farewells. The winner hears theirs only once.
        Once({Street, TOWNHALL, "introduce_endgame_mayor_expertunlock", All({HasSeenIsland, Not(IsExpert)})}),
        Once({Street, TOWNHALL, "introduce_endgame_mayor_expertwin", All({HasSeenIsland, IsExpert})}),
        Once({Street, STABLE, "narrative_welcome_stable_winner", HasSeenIsland}),
        Once({Street, WORKSHOP, "narrative_welcome_workshop_winner", HasSeenIsland}),
        Once({Street, SALOON, "narrative_welcome_saloon_winner", HasSeenIsland}),
        Once({Street, TOWNHALL, "narrative_welcome_townhall_winner", HasSeenIsland}),
        Once({Street, BANK, "narrative_welcome_bank_winner", HasSeenIsland}),
        Once({Street, FACTORY, "narrative_welcome_factory_winner", HasSeenIsland}),
        Once({Street, NONE, "narrative_welcome_playwagon_afterisland", HasSeenIsland}),
        Once({Street, BANK, "introduce_endgame_william_totalstats_normal", All({HasSeenIsland, Not(IsExpert)})}),
        Once({Street, BANK, "introduce_endgame_william_totalstats_expert", All({HasSeenIsland, IsExpert})}),

        {Won, TOWNHALL, "narrative_welcome_townhall_gift", IsIslandDue, Sequel::LandAuction},

        {Lost, STABLE, "narrative_welcome_stable_loser", Always},
        {Lost, WORKSHOP, "narrative_welcome_workshop_loser", Always},
        {Lost, SALOON, "narrative_welcome_saloon_loser", Always},
        {Lost, TOWNHALL, "narrative_welcome_townhall_loser", Always},
        {Lost, BANK, "narrative_welcome_bank_loser", Always},
        {Lost, FACTORY, "narrative_welcome_factory_loser", Always},
        {Lost, NONE, "narrative_welcome_playwagon_loser", Always},
    };
    return messages;
}

}  // namespace Gushmere::Client
