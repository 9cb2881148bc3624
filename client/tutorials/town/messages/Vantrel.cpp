#include <algorithm>

#include "client/tutorials/town/TownMessages.hpp"

namespace Gushmere::Client {

static TownCondition YearOfArea(int area, int year) {
    return [area, year](const TownState& town) {
        return town.Data.Occasion == town.Data.GetStartingOccasionForArea(area) + year;
    };
}

// Returns whether Old Pete gives a hint about the first shelf of artefacts this year. He does so in the fifth year, or
// in the last year before the next land opens if that is earlier.
static bool IsFirstShelfOpen(const TownState& town) {
    constexpr int Usual = 5;
    return town.Data.Occasion == std::min(Usual, town.Data.GetStartingOccasionForArea(1) - 1);
}

static bool IsIslandUnseen(const TownState& town) { return !town.Data.BonusIslandPlayed; }

const std::vector<TownMessage>& GetVantrelMessages() {
    using enum TownMoment;
    using enum BuildingType;
    static const std::vector<TownMessage> messages{
        // --- The first year: land, then a train with another mayor and all other people, who introduce themselves
        // when the player visits them.
        {Street, TOWNHALL, "narrative_mayor_afterlevel1_dlc", All({Year(1), IsLandless, Not(IsExpert)}),
         Sequel::LandAuction},
        {Street, TOWNHALL, "narrative_mayor_afterlevel1_expert", All({Year(1), IsLandless, IsExpert}),
         Sequel::LandAuction},
        Visitor("mayortrain", TrainArrived, "narrative_new_train", Always),
        IntroduceBankWithoutLoans(),

        // --- New land
        ExplainRichRival(),
        {Street, TOWNHALL, "introduce_mayor_dlcarea2", All({AreaBegins(1), IsLandless}), Sequel::LandAuction},
        {Street, TOWNHALL, "introduce_mayor_dlcarea3", All({AreaBegins(2), IsLandless}), Sequel::LandAuction},

        // --- Hints by Old Pete
        {Street, UNDERGROUND, "introduce_anthony_area1bonus", IsFirstShelfOpen},
        {Street, UNDERGROUND, "introduce_anthony_area2bonus", YearOfArea(1, 1)},
        {Street, UNDERGROUND, "introduce_anthony_islandbonus", All({YearOfArea(2, 2), IsIslandUnseen})},

        // --- The mayor's offers
        Once({Street, TOWNHALL, "introduce_area2half_mayor_stocks", ExplainsStocks}),
        Once({Street, TOWNHALL, "introduce_shares_price_vantrel", ExplainsStocks}),
        AnnounceLoans(),
        AnnounceLandEndInAdvance(),
        AnnounceLandEnd(),
        AnnounceWholeYear(),
        {Street, TOWNHALL, "introduce_mayorstips_dlc", All({Year(6), HasLand})},

        // --- Upgrades that need an explanation, when there is land for them
        {Street, WORKSHOP, "introduce_edward_mole_lava", All({SellsInvention("mole_lava"), HasLand})},
        {Street, WORKSHOP, "introduce_edward_mole_artefact", All({SellsInvention("mole_artefact"), HasLand})},
        {Street, SHED, "introduce_jack_heatgrowth", All({SellsInvention("heat_growth_1"), HasLand})},
        {Street, SHED, "introduce_jack_convert", All({SellsInvention("heat_conversion_1"), HasLand})},

        // --- New people and buildings
        IntroduceShopkeeper(FACTORY, "narrative_new_train_factory"),
        IntroduceShopkeeper(STABLE, "narrative_new_train_stable"),
        Once(Introduction(UNDERGROUND, Opens(UNDERGROUND))),
        Once(Introduction(SALOON2, Opens(SALOON2))),

        // --- Farewells. Half of the people leave with the train.
        {Won, STABLE, "dlc_goodbye_zirozi_win", Always},
        {Won, WORKSHOP, "dlc_goodbye_edward_win", Always},
        {Won, FACTORY, "dlc_goodbye_fred_win", Always},
        {Won, BANK, "dlc_goodbye_william_win", Always, Sequel::TrainLeaves},
        {Won, TOWNHALL, "narrative_welcome_townhall_winner", Always},
        {Won, SHED, "narrative_welcome_shed_winner", Always},
        {Won, SALOON2, "narrative_welcome_saloon2_winner", Always},
        {Won, UNDERGROUND, "collection_speech_intro_winner", Always},
        {Won, NONE, "narrative_welcome_playwagon_afterisland", Always},

        {Lost, STABLE, "narrative_welcome_stable_loser", Always},
        {Lost, WORKSHOP, "narrative_welcome_workshop_loser", Always},
        {Lost, FACTORY, "narrative_welcome_factory_loser", Always},
        {Lost, BANK, "narrative_welcome_bank_loser", Always},
        {Lost, TOWNHALL, "narrative_welcome_townhall_loser", Always},
        {Lost, SHED, "narrative_welcome_shed_loser", Always},
        {Lost, SALOON2, "narrative_welcome_saloon2_loser", Always},
        {Lost, UNDERGROUND, "collection_speech_intro_loser", Always},
        {Lost, NONE, "narrative_welcome_playwagon_loser", Always},
    };
    return messages;
}

}  // namespace Gushmere::Client
