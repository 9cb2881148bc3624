/*
 * Checks what the town's buildings sell, say and recommend in a given state of the campaign. Most
 * cases write the state straight into the campaign data, such as the year, the money or the
 * shares, and then ask BuildingOffers again for tickets or sheet texts. TownState::Now() is mostly
 * called anew for a check, so that the check works on the state just written. One case instead
 * lets a scripted campaign play by itself and inspects a town between its steps. Labels and
 * sentences are compared literally, so rewording them requires a change here too.
 */
#include <algorithm>
#include <functional>
#include <nlohmann/json.hpp>

#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/offers/PlayWagon.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Finds out whether the town shows a way to go on: the wagon may start, or an open building that
// can lead the campaign on asks for attention. Only the town hall, the bank and the balloon count,
// so that a shop asking for attention can't hide a dead end.
bool OffersNextStep(const TownState& town) {
    if (AllowedStart(town).MayStart) return true;
    for (const auto& [type, name, kind, thanks] : Gushmere::Campaign::TownBuildings) {
        const bool leadsOn =
            type == BuildingType::TOWNHALL || type == BuildingType::BANK || type == BuildingType::BALLOON;
        if (leadsOn && town.GetStage(type) == BuildingStage::Open && BuildingOffers::Of(type).WantsAttention(town)) {
            return true;
        }
    }
    return false;
}

// Keeps the order of the tickets, because some checks compare the whole list. An empty result
// means that the building has no tickets.
std::vector<std::string> GetLabels(const TownState& town, BuildingType type) {
    std::vector<std::string> labels;
    for (const TicketInfo& ticket : BuildingOffers::Of(type).GetTickets(town)) labels.push_back(ticket.Label);
    return labels;
}

}  // namespace

TEST_CASE("An empty shop shows when the next inventions arrive") {
    TownGame game("gushmere_drillfest");
    game.Campaigns.CampaignSave->DrillfestChallenge = DrillfestCampaignValues{0, 1};
    int empty = 0;
    // The campaign's own year is the loop's counter. It is raised at the end of the body, which is
    // always reached, because the continue below only skips a building. The last year itself isn't
    // visited.
    for (game.Data().Occasion = 1; game.Data().Occasion < game.Data().Campaign->GetMaxOccasions();) {
        const auto town = TownState::Now();
        const std::string year = std::to_string(1900 + game.Data().Occasion);
        for (const BuildingType type : {BuildingType::WORKSHOP, BuildingType::STABLE, BuildingType::FACTORY}) {
            const std::string text = BuildingOffers::Of(type).GetSheetText(*town);
            const bool isEmpty = GetLabels(*town, type).empty();
            CAPTURE(year + ": " + text);
            const auto said = text.find("New things come in 19");
            // A shop with tickets must not have the announcement. The reverse isn't demanded: an
            // empty shop without it is just skipped by the next line.
            if (!isEmpty) CHECK(said == std::string::npos);
            if (said == std::string::npos) continue;
            ++empty;
            // The searched words are 21 characters long and end with the century, so the next two
            // characters are the year's number. For example, "1906" gives 6, which can be compared
            // with an upgrade's Occasion.
            const int next = std::stoi(text.substr(said + 21, 2));
            CHECK(std::ranges::any_of(game.Data().Campaign->Upgrades, [&](const Campaign::CampaignUpgrade& upgrade) {
                return upgrade.Occasion == next && upgrade.Building == NameOf(type);
            }));
        }
        ++game.Data().Occasion;
    }
    // Without this, the test would also pass if the sentence were reworded and never found again.
    CHECK(empty > 3);
}

TEST_CASE("In every campaign the people congratulate the winner, with or without an island") {
    for (const char* name : {"gushmere", "vantrel", "underground"}) {
        TownGame game(name);
        // The player owns all 100 shares, the last year is over and the bonus island has been
        // played, so that nothing is left to do in this campaign.
        game.Player().Stocks = 100;
        game.Data().Occasion = game.Data().Campaign->GetMaxOccasions() + 1;
        game.Data().BonusIslandPlayed = true;
        for (const auto& building : game.Data().Campaign->Buildings) {
            const BuildingType type = Campaign::FindTownBuilding(building.Name)->Type;
            CAPTURE(building.Name);
            CHECK(BuildingOffers::Of(type).GetSheetText(*TownState::Now()).find("MISSING") == std::string::npos);
        }
        const auto atMayors = GetLabels(*TownState::Now(), BuildingType::TOWNHALL);
        // The string_view makes this a comparison of characters, whereas two plain pointers would
        // be compared by address. Only "gushmere" has no such ticket; the other two have it
        // exactly once.
        CHECK(std::ranges::count(atMayors, "bank_totalexcerpt") == (name == std::string_view("gushmere") ? 0 : 1));
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("An arrow always points to a possible next step until the campaign has ended") {
    ClientGame game;
    const CampaignManager& campaigns = *CampaignManager::Instance();
    for (const char* name :
         {"gushmere", "gushmere_expert", "vantrel", "vantrel_expert", "underground", "underground_expert"}) {
        // Twelve seeds cover each combination of the remainders by 2 and by 3 twice. Seed 1, for
        // example, plays without bids and with profits of 9000 and -1500, seed 6 with bids and
        // with -4000 and 6000.
        for (int seed = 1; seed <= 12; ++seed) {
            CAPTURE(name);
            CAPTURE(seed);
            int steps = 0;
            Campaign::ScriptedCampaignOptions options;
            options.Seed = seed;
            options.Bids = seed % 2 == 0;
            // The results differ by seed, so that some players become rich and others go bankrupt.
            options.Profits = {seed % 3 == 0 ? -4000 : 9000, seed * 1500 - 3000};
            options.Depths = {3000};
            // Runs while PlayScripted is still busy, and builds a new town from the live data each
            // time.
            options.BetweenSteps = [&](Campaign::CampaignData& data) {
                CampaignSave save;
                const OwnTown town(data, save);
                // A lost or won campaign has no next step, so such states are neither checked nor
                // counted.
                if (data.GameOver() || data.PlayerWon()) return;
                ++steps;
                INFO("occasion " << data.Occasion << ", money " << data.ActivePlayer().Money() << ", stocks "
                                 << data.GetStocks());
                CHECK(OffersNextStep(town));
            };
            // The campaign is taken out of the temporary result and kept in a variable, because it
            // has to outlive the run that uses it.
            auto definition = CampaignManager::CreateCampaign(campaigns.FindCampaign(name), 1, "").Campaign;
            Campaign::PlayScripted(*definition, options);
            // A campaign that ended almost at once would otherwise pass with hardly a check.
            CHECK(steps > 2);
        }
    }
}

TEST_CASE("In the first year all shares are still to come, and in the last one only those that are for sale") {
    for (const char* name : {"gushmere", "vantrel", "underground"}) {
        CAPTURE(name);
        TownGame game(name);
        CHECK(TownState::Now()->CountSharesToCome() == 100);
        game.Data().Occasion = game.Data().Campaign->GetMaxOccasions();
        CHECK(TownState::Now()->CountSharesToCome() == game.Data().GetStocks());
    }
}

TEST_CASE("Buildings offer what the campaign's state allows") {
    TownGame game("gushmere");
    Campaign::CampaignData& data = game.Data();
    // Asks for the current town at each call. The checks below build on one another: each change
    // to the data stays in force until the end of the test, so their order matters.
    const auto offers = [&](BuildingType type) { return GetLabels(*TownState::Now(), type); };
    const auto has = [&](BuildingType type, const char* label) { return std::ranges::count(offers(type), label) == 1; };
    using enum BuildingType;

    CHECK(offers(BANK) == std::vector<std::string>{"bank_loan"});
    CHECK(offers(TOWNHALL) == std::vector<std::string>{"townhall_auction", "townhall_aim"});
    CHECK_FALSE(AllowedStart(*TownState::Now()).MayStart);

    // Estate 0 is a valid one, so the player has land from here on. The auction ticket goes away,
    // and the wagon may start.
    game.Player().CurrentEstateID = 0;
    CHECK(offers(TOWNHALL) == std::vector<std::string>{"townhall_aim"});
    CHECK(AllowedStart(*TownState::Now()).MayStart);
    // Tests the limit: exactly the starting money is enough, and one less is too little. Only in
    // the second case does the bank ask for attention, since a loan would then help.
    game.Player().SetMoney(data.ActivePlayerLevelStartingMoney());
    CHECK(AllowedStart(*TownState::Now()).MayStart);
    CHECK_FALSE(BuildingOffers::Of(BANK).WantsAttention(*TownState::Now()));
    game.Player().AddMoney(-1);
    CHECK(AllowedStart(*TownState::Now()).IsShortOfMoney);
    CHECK(BuildingOffers::Of(BANK).WantsAttention(*TownState::Now()));

    data.LevelStocks.assign(data.LevelStocks.size(), 3);
    data.Occasion = 5;
    CHECK(has(TOWNHALL, "townhall_stockexchange"));
    CHECK_FALSE(has(TOWNHALL, "townhall_mayorstips"));
    data.Occasion = 6;
    CHECK(has(TOWNHALL, "townhall_mayorstips"));
    // One diamond is enough for a ticket in both the bank and the saloon.
    game.Player().Diamonds = 1;
    CHECK(has(BANK, "bank_diamonds"));
    CHECK(has(SALOON, "saloon_prospect"));

    // Checks a building's stages from year to year: hidden, under construction, new, and open.
    const int opening = TownState::Now()->Find(STABLE)->Occasion;
    // If the stable opened in year 5, the loop would visit the years 3, 4, 5 and 6. The building
    // counts as new only in the opening year itself, where i is 2, although it stays open
    // afterwards.
    const BuildingStage stages[]{BuildingStage::Hidden, BuildingStage::UnderConstruction, BuildingStage::Open,
                                 BuildingStage::Open};
    for (int i = 0; i < 4; ++i) {
        data.Occasion = opening - 2 + i;
        CHECK(TownState::Now()->GetStage(STABLE) == stages[i]);
        CHECK(TownState::Now()->IsNew(STABLE) == (i == 2));
    }
}

TEST_CASE("Nothing is sold that has no use in the remaining years") {
    TownGame game("gushmere");
    Campaign::CampaignData& data = game.Data();
    // With a diamond and plenty of money, a missing ticket can't be due to the player's means,
    // only to the year.
    game.Player().Diamonds = 1;
    game.Player().SetMoney(1000000);
    const auto sells = [](BuildingType type, TicketAction what) {
        const auto tickets = BuildingOffers::Of(type).GetTickets(*TownState::Now());
        return std::ranges::count(tickets, what, &TicketInfo::Action) > 0;
    };
    const auto sellsAny = [&] { return sells(BuildingType::STABLE, TicketAction::BuyUpgrade); };
    const auto showsLand = [&] { return sells(BuildingType::SALOON, TicketAction::UseDiamond); };
    data.Occasion = data.Campaign->GetMaxOccasions();
    // The inner parentheses are needed, because the test macro can't take apart an expression with
    // && or ||.
    CHECK((sellsAny() && showsLand()));
    ++data.Occasion;
    CHECK_FALSE((sellsAny() || showsLand()));
    game.Player().Stocks = 51;  // as the majority owner, the player can still play the bonus island
    CHECK(sellsAny());
    // Land differs from upgrades here: the bonus island still gives an upgrade a use, but not a
    // diamond.
    CHECK_FALSE(showsLand());
    data.BonusIslandPlayed = true;
    CHECK_FALSE(sellsAny());
}

TEST_CASE("An empty shop shows when something new arrives") {
    TownGame game("gushmere");
    const auto says = [](const char* year) {
        return BuildingOffers::Of(BuildingType::FACTORY).GetSheetText(*TownState::Now()).find(year) !=
               std::string::npos;
    };
    game.Data().Occasion = 2;
    CHECK_FALSE(says("19"));
    // Owning this upgrade leaves the factory empty in year 2, and only then does its sheet name
    // the next year that brings something, 1906.
    game.Player().OwnedUpgrades.push_back("rig_speed_2");
    CHECK(says("1906"));
}

TEST_CASE("The saloon only announces deals that it has") {
    TownGame game("gushmere");
    Campaign::CampaignData& data = game.Data();
    const auto says = [&] { return BuildingOffers::Of(BuildingType::SALOON).GetSheetText(*TownState::Now()); };
    data.Occasion = 6;
    data.SaloonOffers.clear();
    // Stops the test if no cards are due in year 6, since the sheet could then lack the sentence
    // for another reason.
    REQUIRE(TownState::Now()->IsDue(Due::Cards));
    CHECK(says().find("No deals this year.") != std::string::npos);
    const auto& deal = data.Campaign->SaloonOffers.front();
    // The last value needs one number for each level modifier of the deal, which is why its length
    // is taken from the definition.
    data.SaloonOffers = {{1, deal, 0, 0, Fix32::Zero(), std::vector<Fix32>(deal.LevelModifiers.size())}};
    CHECK(says().find("No deals this year.") == std::string::npos);
}

TEST_CASE("A deal shows its price, the usual price and its year") {
    TownGame game("gushmere");
    Campaign::CampaignData& data = game.Data();
    data.Occasion = 7;
    const auto& deals = data.Campaign->SaloonOffers;
    // Makes the named deal the only one in the saloon and returns its text. The name must exist,
    // because the search result is used at once. All variations are zero, so that the prices are
    // the same in each run and can be compared literally.
    const auto tell = [&](const char* name) {
        const auto deal = std::ranges::find(deals, name, &Campaign::SaloonOfferDefinition::Name);
        const std::vector<Fix32> variations(deal->LevelModifiers.size(), Fix32::Zero());
        const Campaign::SaloonOffer offer(1, *deal, 0, 0, Fix32::Zero(), variations);
        data.SaloonOffers = {offer};
        game.Player().PurchasedSaloonOfferIDs = {1};  // buying a deal mustn't change its text
        return Saloon::SaloonOfferText(*TownState::Now(), offer);
    };
    const std::string pipes = tell("offer_saloon_pipes"), wagons = tell("offer_saloon_wagons");
    // Year 7 is 1907. Both deals stand at 35 percent of the usual price: 0.35 instead of 1.00, and
    // 28 instead of 80.
    for (const char* part : {"1907", "¥0.35", "¥1.00"}) CHECK(pipes.find(part) != std::string::npos);
    for (const char* part : {"1907", "¥28", "¥80"}) CHECK(wagons.find(part) != std::string::npos);
    CHECK(tell("offer_saloon_price").ends_with("Usually oil can sink to ¥0.30."));  // the same price at both buyers
    CHECK(game.GetLines() == "");
}
