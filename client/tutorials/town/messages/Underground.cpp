#include <algorithm>

#include "client/tutorials/town/TownMessages.hpp"

namespace Gushmere::Client {

static bool IsDeepYear(const TownState& town) { return town.Data.ReadyToPlayDeepMode(); }

static bool IsFirstDeepYear(const TownState& town) {
    const auto& years = town.Definition().DeepmodeOccassions;
    return IsDeepYear(town) && !years.empty() && years.front() == town.Data.Occasion;
}

static bool IsFirstYearOfStocks(const TownState& town) {
    const auto& stocks = town.Data.LevelStocks;
    const auto first = std::ranges::find_if(stocks, [](int amount) { return amount > 0; });
    return first != stocks.end() && first - stocks.begin() + 1 == town.Data.Occasion;
}

static bool ShowsWaterMap(const TownState& town) {
    return town.Data.Occasion == town.Definition().FirstWaterMapOccasion;
}

// Returns whether the player can get dynamite. They get it from Dale, who must have arrived in town.
static bool MayHaveDynamite(const TownState& town) {
    const Campaign::CampaignBuilding* saloon = town.Find(BuildingType::SALOON3);
    const int first = std::max(town.Definition().StartingDynamiteOfferOccasion, saloon ? saloon->Occasion : 0);
    return saloon && town.Data.Occasion == first && town.Player().Dynamites == 0 &&
           town.Data.LastDeepModeOccasion != town.Data.Occasion;
}

const std::vector<TownMessage>& GetUndergroundMessages() {
    using enum TownMoment;
    using enum BuildingType;
    static const std::vector<TownMessage> messages{
        // --- The first year: a mayor arrives by car, sells land and leaves before the other one comes by train
        Visitor("mayorcar", CarArrived, "narrative_mayor_underground_intro_car", Always),
        Visitor("mayorcar", CarArrived, "narrative_mayor_underground_intro_land", Always, Sequel::LandAuction),
        Visitor("mayortrain", TrainArrived, "narrative_new_train_underground", Always),
        IntroduceBankWithoutLoans(),

        // --- Upgrades that need an explanation, after their sellers have arrived
        {Street, FACTORY, "introduce_refinery_upgrade_1", All({SellsInvention("refinery"), Not(Year(1))})},
        {TrainArrived, FACTORY, "introduce_refinery_upgrade_1", SellsInvention("refinery")},
        Visitor("tilda", NewYear, "introduce_company_switch_car", SellsInvention("refinery")),
        Visitor("tilda", TrainArrived, "introduce_company_switch_car", SellsInvention("refinery")),
        Once({Street, WORKSHOP, "introduce_edward_water_mole", SellsInvention("mole_water")}),
        Once({Street, FACTORY, "introduce_fred_refinery_booster",
              All({SellsInvention("refinery_booster"), Not(IsDeepYear)})}),
        Once({Street, FACTORY, "introduce_fred_pipe_reveal_range",
              All({SellsInvention("pipe_reveal_range_1"), IsDeepYear})}),

        // --- Land, shares and depths
        ExplainRichRival(),
        {Street, TOWNHALL, "introduce_mayor_undergroundarea2", All({AreaBegins(1), IsLandless}), Sequel::LandAuction},
        Once({Street, TOWNHALL, "narrative_mayor_underground_intro_stockauction",
              All({IsFirstYearOfStocks, Not(IsDeepYear)})}),
        Once({Street, TOWNHALL, "narrative_mayor_underground_intro_balloon", All({Opens(BALLOON), Not(IsDeepYear)})}),
        Once({Street, TOWNHALL, "introduce_shares_price", ExplainsStocks}),
        AnnounceLoans(),
        AnnounceLandEndInAdvance(),
        AnnounceLandEnd(),
        AnnounceWholeYear(),

        // --- New people and buildings
        IntroduceShopkeeper(STABLE, "narrative_new_train_underground_stable"),
        Once(Introduction(WATER, Opens(WATER))),
        {Street, WATER, "introduce_water_map", ShowsWaterMap},
        Once(Introduction(BALLOON, All({Opens(BALLOON), IsDeepYear}))),
        {Street, BALLOON, "introduce_deep_mode", IsFirstDeepYear},
        Once(Introduction(SALOON3, Opens(SALOON3))),
        Once({Street, SALOON3, "introduce_dynamite", All({MayHaveDynamite, HasLand}), Sequel::Dynamite}),

        // --- Farewells
        {Won, TOWNHALL, "narrative_welcome_townhall_goodbye_underground", Always},
        Visitor("mayortrain", Won, "narrative_welcome_train_winner_underground", Always),
        {Won, STABLE, "narrative_welcome_stable_winner_underground", Always},
        {Won, WORKSHOP, "narrative_welcome_workshop_winner_underground", Always},
        {Won, FACTORY, "narrative_welcome_factory_winner_underground", Always},
        {Won, BANK, "narrative_welcome_bank_winner_underground", Always},
        {Won, TOWNHALL, "narrative_welcome_townhall_winner_underground", Always},
        {Won, BALLOON, "narrative_welcome_balloon_winner", Always},
        {Won, SALOON3, "narrative_welcome_saloon3_winner", Always},
        {Won, WATER, "narrative_welcome_water_winner", Always},
        {Won, NONE, "narrative_welcome_playwagon_winner_underground", Always, Sequel::LastFlight},

        {Lost, TOWNHALL, "narrative_welcome_townhall_goodbye_underground", Always},
        Visitor("mayortrain", Lost, "narrative_welcome_train_loser_underground", Always),
        {Lost, STABLE, "narrative_welcome_stable_loser_underground", Always},
        {Lost, WORKSHOP, "narrative_welcome_workshop_loser_underground", Always},
        {Lost, FACTORY, "narrative_welcome_factory_loser_underground", Always},
        {Lost, BANK, "narrative_welcome_bank_loser_underground", Always},
        {Lost, TOWNHALL, "narrative_welcome_townhall_loser_underground", Always},
        {Lost, BALLOON, "narrative_welcome_balloon_loser", Always},
        {Lost, SALOON3, "narrative_welcome_saloon3_loser", Always},
        {Lost, WATER, "narrative_welcome_water_loser", Always},
        {Lost, NONE, "narrative_welcome_playwagon_loser_underground", Always},
    };
    return messages;
}

}  // namespace Gushmere::Client
