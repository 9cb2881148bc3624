/*
 * Plays one campaign definition many times with different seeds and condenses the results into
 * tables. Seasons first obtains the worth of upgrades and deals, by measuring or from a file,
 * because the scripted play needs it. Worker threads then fill one Story per seed, and once all
 * are finished the print functions only read them. Within a story, seat 0 is the player and the
 * later seats are rivals. Most figures are percentiles over the stories, which At computes, or
 * whole percentages, where integer division drops the fraction.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <nlohmann/json.hpp>

#include "core/campaign/CampaignDefinition.hpp"
#include "tools/campaign-player/CampaignPlayer.hpp"
#include "tools/campaign-player/Workers.hpp"
#include "tools/gushmere-tools/Tool.hpp"

// Prints tables about the balance of a campaign.
namespace Gushmere::Tools {
namespace {

using namespace Gushmere::Campaign;
using Stories = std::vector<Story>;

// Returns a percentile of the values that `read` finds in the stories, leaving out stories for
// which it returns nothing. The result is an actual value and not interpolated: for 10, 20, 30 and
// 40 at 50 percent, the index is 3 * 50 / 100 = 1, which gives 20. Without any values it returns
// 0, so a 0 in a table can also mean that there was no data. Percent must lie between 0 and 100.
template <class Read>
int At(const Stories& stories, int percent, Read read) {
    std::vector<int> values;
    for (const Story& story : stories) {
        if (const std::optional<int> value = read(story)) values.push_back(*value);
    }
    if (values.empty()) return 0;
    std::ranges::sort(values);
    return values[(values.size() - 1) * static_cast<size_t>(percent) / 100];
}

void PrintMoney(const Gushmere::Campaign::Campaign& campaign, const Stories& stories) {
    std::cout
        << "\noccasion    money 10%    50%    90%   rivals'  profit 10%    50%  rivals'     land   stocks  bought\n";
    const int last = campaign.GetMaxOccasions();
    for (int occasion = 1; occasion <= last; ++occasion) {
        const auto index = static_cast<size_t>(occasion) - 1;
        // Takes a percentile of one field of Story::Year for this occasion. Stories with fewer
        // years are left out, so late rows describe only the campaigns that got that far.
        const auto median = [&](int Story::Year::*field, int percent) {
            return At(stories, percent, [&](const Story& story) -> std::optional<int> {
                if (index >= story.Years.size()) return {};
                return story.Years[index].*field;
            });
        };
        // Unlike the percentiles, this share counts all stories, including those without this
        // year. If 40 of 100 stories have the year and 10 of them bought stocks, it prints 10%,
        // not 25%.
        int bought = 0;
        for (const Story& story : stories) bought += index < story.Years.size() && story.Years[index].BoughtStocks;
        std::cout << std::setw(8) << occasion << std::setw(13) << median(&Story::Year::Money, 10) << std::setw(7)
                  << median(&Story::Year::Money, 50) << std::setw(7) << median(&Story::Year::Money, 90) << std::setw(10)
                  << median(&Story::Year::RivalMoney, 50) << std::setw(12) << median(&Story::Year::Profit, 10)
                  << std::setw(7) << median(&Story::Year::Profit, 50) << std::setw(9)
                  << median(&Story::Year::RivalProfit, 50) << std::setw(9) << median(&Story::Year::LandPrice, 50)
                  << std::setw(9) << median(&Story::Year::StockPrice, 50) << std::setw(7)
                  << bought * 100 / static_cast<int>(stories.size()) << "%\n";
    }
}

// Prints how often there is competition for land, and how often the player is outbid.
void PrintLandAuctions(const Gushmere::Campaign::Campaign& campaign, const Stories& stories) {
    std::cout << "\nland auctions   contested  player outbid   dearest land 50%    90%    99%\n";
    // Prints one row for a range of years, which are counted from 1 and include both ends: first =
    // 2 and last = 2 reads only index 1. The upper limit also stops at the end of each story,
    // since stories can have different lengths.
    const auto print = [&](const std::string& years, size_t first, size_t last) {
        int auctions = 0;
        int contested = 0;
        int outbid = 0;
        std::vector<int> dearest;
        for (const Story& story : stories) {
            for (size_t i = first - 1; i < std::min(last, story.Years.size()); ++i) {
                const Story::Year& year = story.Years[i];
                if (!year.Auctioned) continue;
                ++auctions;
                contested += year.Overbids > 0;
                outbid += year.PlayerOverbids > 0;
                dearest.push_back(year.DearestLand);
            }
        }
        // Leaves out the row if nothing was auctioned in these years. This also prevents a
        // division by zero and guarantees that `dearest` has an element, because it grows with
        // each counted auction.
        if (auctions == 0) return;
        std::ranges::sort(dearest);
        std::cout << std::left << std::setw(16) << years << std::right << std::setw(8) << contested * 100 / auctions
                  << '%' << std::setw(14) << outbid * 100 / auctions << '%' << std::setw(19)
                  << dearest[(dearest.size() - 1) / 2] << std::setw(7) << dearest[(dearest.size() - 1) * 9 / 10]
                  << std::setw(7) << dearest[(dearest.size() - 1) * 99 / 100] << '\n';
    };
    const auto end = static_cast<size_t>(campaign.GetMaxOccasions());
    for (size_t year = 2; year <= std::min<size_t>(10, end); ++year) print("year " + std::to_string(year), year, year);
    print("first ten", 1, std::min<size_t>(10, end));
    size_t first = 1;
    // Converts each area's number of estates into years, with as many estates used up per year as
    // there are players. For 12 estates and 4 players an area lasts 3 years: the first area covers
    // years 1 to 3 and the next one starts in year 4. This relies on the areas being listed in the
    // order of play.
    for (const CampaignArea& area : campaign.Areas) {
        const size_t years = area.EstatePositions.size() / static_cast<size_t>(std::max(1, campaign.NumPlayers));
        print(area.Province, first, first + years - 1);
        print("  its first", first, first);
        first += years;
    }
    print("all", 1, end);
}

void PrintDepths(const Gushmere::Campaign::Campaign& campaign, const Stories& stories) {
    if (campaign.DeepModeTargets.empty()) return;
    std::cout << "\ndeep level   depth 10%    50%    90%   targets and how many players reach them\n";
    for (size_t i = 0; i < campaign.DeepModeTargets.size(); ++i) {
        // Returns nothing for a story that has no result for this deep level, so that At skips it.
        const auto depth = [&](const Story& story) {
            return i < story.Depths.size() ? std::optional(story.Depths[i]) : std::nullopt;
        };
        std::cout << std::setw(10) << campaign.DeepmodeOccassions[i] << std::setw(12) << At(stories, 10, depth)
                  << std::setw(7) << At(stories, 50, depth) << std::setw(7) << At(stories, 90, depth) << "  ";
        for (const auto target :
             {campaign.DeepModeTargets[i].PrimaryDepthTarget, campaign.DeepModeTargets[i].SecondaryDepthTarget}) {
            const auto metres = static_cast<int>(target);
            // Here a missing result counts as depth 0 and stays in the total, so a player who
            // never got to this deep level counts as one who missed a positive target. The depth
            // percentiles before it leave such stories out.
            const auto reached =
                std::ranges::count_if(stories, [&](const Story& s) { return depth(s).value_or(0) >= metres; });
            std::cout << std::setw(6) << metres << " (" << reached * 100 / std::ssize(stories) << "%)";
        }
        std::cout << '\n';
    }
}

void PrintInventions(const Gushmere::Campaign::Campaign& campaign, const Worth& worth, const Stories& stories) {
    std::cout << "\ninvention              price   from  a level's gain   players  rivals who own it at the end\n";
    for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
        int players = 0;
        int rivals = 0;
        for (const Story& story : stories) {
            for (size_t seat = 0; seat < story.Seats.size(); ++seat) {
                const auto& owned = story.Seats[seat].Upgrades;
                // Each story adds at most 1 to `players` but up to one per rival seat to `rivals`,
                // which is why the two are scaled differently below.
                if (std::ranges::find(owned, upgrade.Name) != owned.end()) ++(seat == 0 ? players : rivals);
            }
        }
        // At least 1, because this table is also printed without any stories. The rivals' total is
        // divided by 3 as well, for three rival seats: 75 owners in 50 stories give 75 * 100 / 50
        // / 3 = 50%.
        const int count = std::max(1, static_cast<int>(stories.size()));
        std::cout << std::left << std::setw(22) << upgrade.Name << std::right << std::setw(6) << upgrade.Price
                  << std::setw(7) << upgrade.Occasion << std::setw(17) << static_cast<int>(worth.at(upgrade.Name))
                  << std::setw(9) << players * 100 / count << '%' << std::setw(7) << rivals * 100 / count / 3 << "%\n";
    }
}

void PrintDeals(const Gushmere::Campaign::Campaign& campaign, const Worth& worth, const Stories& stories) {
    std::cout << "\nsaloon deal                 offered  taken   price (gain)\n";
    for (const SaloonOfferDefinition& deal : campaign.SaloonOffers) {
        int offered = 0;
        int taken = 0;
        for (const Story& story : stories) {
            // A deal that never came up in a story has no entry in the map and counts as 0.
            const auto count = [&](const auto& map) { return map.contains(deal.Name) ? map.at(deal.Name) : 0; };
            offered += count(story.DealsOffered);
            taken += count(story.DealsTaken);
        }
        // The first number is the average count of offers per story, rounded down; the second is
        // the share of offers that were taken. With 250 offers in 100 stories, 50 of them taken,
        // the row shows 2 and 20%.
        std::cout << std::left << std::setw(28) << deal.Name << std::right << std::setw(7)
                  << offered / std::max(1, static_cast<int>(stories.size())) << std::setw(6)
                  << taken * 100 / std::max(1, offered) << '%';
        // A deal has a price range for each group, and its worth is stored under the deal's name,
        // a slash and the group's index, such as "NAME/0". FindWorth checks files for the same
        // keys, so both places must change together.
        for (size_t group = 0; group < deal.MinPrices.size(); ++group) {
            std::cout << "   " << static_cast<int>(deal.MinPrices[group]) << " to "
                      << static_cast<int>(deal.MaxPrices[group]) << " ("
                      << static_cast<int>(worth.at(deal.Name + "/" + std::to_string(group))) << ')';
        }
        std::cout << '\n';
    }
}

// Holds sums over all rivals of one temper; PrintRivals divides them by Count only when it prints.
struct Fate {
    int Count = 0;
    int Wins = 0;
    int64_t Earned = 0;
    int64_t Stocks = 0;
    double Deepest = 0;
};

void PrintRivals(const Gushmere::Campaign::Campaign& campaign, const Stories& stories) {
    std::map<std::string, Fate> fates;
    for (const Story& story : stories) {
        for (size_t seat = 1; seat < story.Seats.size(); ++seat) {
            const Story::Seat& rival = story.Seats[seat];
            // A rival's own profile takes precedence. Otherwise the campaign's list of preferences
            // applies, which has no entry for the player: seat 1 uses index 0. Seats beyond the
            // end of that list are grouped as "none".
            const std::string temper =
                rival.Profile >= 0 ? campaign.AIUpgradeProfiles[static_cast<size_t>(rival.Profile)].Name
                : seat <= campaign.AIUpgradePreferences.size() ? campaign.AIUpgradePreferences[seat - 1]
                                                               : "none";
            // The first access creates a zeroed entry and the next line counts the rival, so no
            // Count is 0 when the averages are calculated.
            Fate& fate = fates[temper];
            ++fate.Count;
            fate.Wins += story.Winner == rival.Name;
            fate.Earned += rival.Earned;
            fate.Stocks += rival.Stocks;
            fate.Deepest += static_cast<double>(rival.Deepest);
        }
    }
    std::cout << "\nrivals by temper     wins    earned  stocks  deepest\n";
    for (const auto& [temper, fate] : fates) {
        std::cout << std::left << std::setw(18) << temper << std::right << std::setw(6) << fate.Wins * 100 / fate.Count
                  << '%' << std::setw(10) << fate.Earned / fate.Count << std::setw(8) << fate.Stocks / fate.Count
                  << std::setw(9) << static_cast<int>(fate.Deepest / fate.Count) << '\n';
    }
}

// Measures the value of upgrades, or reads the values from `file` if it exists. Measuring takes longer than playing, so
// a file speeds up experiments with prices.
Worth FindWorth(const Gushmere::Campaign::Campaign& campaign, int levels, int threads,
                const std::optional<std::string>& file) {
    // If the file doesn't exist yet, the measured values are saved there for the next run. If it
    // exists, nothing is measured, and `levels` and `threads` have no effect. Values from a file
    // are checked for missing names but not for their age, so delete the file after a change that
    // affects gains.
    if (!file || !std::filesystem::exists(*file)) {
        Worth worth = MeasureWorth(campaign, levels, threads);
        if (file) std::ofstream(*file) << nlohmann::json(worth).dump(1);
        return worth;
    }
    const Worth worth = nlohmann::json::parse(ReadFile(*file)).get<Worth>();
    const auto require = [&](const std::string& name) {
        if (!worth.contains(name)) throw std::runtime_error(*file + " has no value for " + name + ". Measure it anew.");
    };
    // Checks all names that the tables look up with at(), so that an unsuitable file fails here
    // with a helpful message and not after all campaigns have been played.
    for (const CampaignUpgrade& upgrade : campaign.Upgrades) require(upgrade.Name);
    for (const SaloonOfferDefinition& deal : campaign.SaloonOffers) {
        for (size_t group = 0; group < deal.MinPrices.size(); ++group) require(deal.Name + "/" + std::to_string(group));
    }
    return worth;
}

}  // namespace

int Seasons(Words words) {
    const Arguments arguments(words, {"--seeds", "--threads", "--skill", "--worth", "--gains", "--no-loans",
                                      "--sale-years", "--character", "--friends", "--on-credit"});
    if (arguments.Count() != 1) throw UsageError("Which campaign?");
    const int seeds = arguments.Number("--seeds").value_or(100);
    const int threads = std::max(1, arguments.Number("--threads").value_or(4));
    // The option is a percentage: 80 becomes 0.8.
    const double skill = arguments.Number("--skill").value_or(100) / 100.0;
    const Limits limits{arguments.Number("--no-loans").value_or(0), arguments.Number("--sale-years").value_or(0),
                        arguments.Text("--character").value_or(""),
                        static_cast<size_t>(std::clamp(arguments.Number("--friends").value_or(0), 0, 3)),
                        arguments.Number("--on-credit").value_or(0)};
    const auto campaign = std::make_shared<const Gushmere::Campaign::Campaign>(ReadDefinition(arguments[0]));
    const Worth worth =
        FindWorth(*campaign, arguments.Number("--worth").value_or(150), threads, arguments.Text("--gains"));

    // The list gets its full size before the threads start. Each call writes only the element of
    // its own seed, so the threads need no lock and the order of the stories doesn't depend on
    // which finishes first.
    Stories stories(static_cast<size_t>(seeds));
    RunInParallel(stories.size(), static_cast<unsigned>(threads), [&](size_t seed) {
        // Counting starts at 1 because SpreadSeed(0) would be 0.
        stories[seed] = PlayCampaign(campaign, worth, SpreadSeed(seed + 1), skill, limits);
    });

    // With --seeds 0 only the prices and gains are of interest. These two tables cope with an
    // empty list, whereas PrintMoney and PrintDepths divide by the number of stories.
    if (stories.empty()) {
        PrintInventions(*campaign, worth, stories);
        PrintDeals(*campaign, worth, stories);
        return 0;
    }
    const auto won = std::ranges::count_if(stories, &Story::Won);
    const auto bankrupt = std::ranges::count_if(stories, &Story::Bankrupt);
    std::cout << campaign->Name << ": the player wins " << won << " of " << seeds << ", " << bankrupt
              << " go bankrupt; "
              << At(stories, 50, [](const Story& story) { return std::optional(story.Seats[0].Stocks); })
              << " stocks at the end";
    if (!campaign->Artifacts.empty()) {
        std::cout << ", " << At(stories, 50, [](const Story& story) { return std::optional(story.Artifacts); })
                  << " of " << campaign->Artifacts.size() << " artefacts";
    }
    std::cout << '\n';
    // Returns nothing for stories that were lost, so the percentiles cover winners only and are 0
    // if nobody won.
    const auto left = [](const Story& story) { return story.Won ? std::optional(story.Money) : std::nullopt; };
    std::cout << "Winners keep " << At(stories, 10, left) << " (10%), " << At(stories, 50, left) << " (50%), "
              << At(stories, 90, left) << " (90%)\n";
    PrintMoney(*campaign, stories);
    PrintLandAuctions(*campaign, stories);
    PrintDepths(*campaign, stories);
    PrintInventions(*campaign, worth, stories);
    PrintDeals(*campaign, worth, stories);
    PrintRivals(*campaign, stories);
    return 0;
}

}  // namespace Gushmere::Tools
