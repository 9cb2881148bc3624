/*
 * Generates lands, levels, deals and cards from many fixed seeds and measures how much they repeat
 * or reveal. There are two main measures: CountTwins compares lands by the places of their wells,
 * and Advantage tells how well the first value of a pair predicts the second. Observe and
 * NoteDeals collect such pairs under a name that says what might give away what, and the tests
 * compare the results with Luck. The last two tests also go through many seeds, but check the
 * value of the free land and the price of a deal.
 */
#include <algorithm>
#include <map>
#include <set>

#include "base/Files.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/DiceGame.hpp"
#include "core/campaign/EstateGenerator.hpp"
#include "core/campaign/HigherLower.hpp"
#include "core/campaign/LandAuction.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/MpCampaign.hpp"
#include "core/multiplayer/OnlineSeeds.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"
#include "tests/folders/Folders.hpp"

// Plays many campaigns to check that random events are unpredictable: nothing that a player knows may reveal later
// events.
using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

// Loads a definition from data/rules instead of the tests' own rules. Here the paths keep their
// beginning, unlike in the fixture's TestCampaign, which cuts it off.
CampaignPtr Released(const std::string& name) {
    const auto read = [](const std::string& path) {
        return Base::ReadText(SourceFolder + "/data/rules/" + path + ".json");
    };
    return std::make_shared<const Gushmere::Campaign::Campaign>(LoadCampaign(name, read));
}

// ---- Positions of wells

using Places = std::set<std::pair<int, int>>;

// Positions are rounded down to whole cells. The set drops duplicates and keeps the order that
// set_intersection requires in AreAlike.
Places WellsOf(const Level& level) {
    Places places;
    for (const Well& well : level.Data().Wells) {
        places.insert({Fix32::FloorToInt(well.Position.I), Fix32::FloorToInt(well.Position.J)});
    }
    return places;
}

Places WellsOf(const Gushmere::Campaign::Campaign& campaign, const LevelGenInput& land) {
    return WellsOf(*Level::Create(campaign.Config, campaign.GenConfig, land, std::nullopt, false, false, false,
                                  Level::LATEST_REPLAY_VERSION));
}

bool AreAlike(const Places& one, const Places& other) {
    std::vector<std::pair<int, int>> both;
    std::ranges::set_intersection(one, other, std::back_inserter(both));
    // One common place may be chance, so only two or more count. A land with fewer than two places
    // is therefore never alike.
    return both.size() >= 2;
}

int CountTwins(const std::vector<Places>& lands) {
    int twins = 0;
    // Each land is compared with those before it and counts at most once: three equal lands give 2
    // twins, not 3 pairs.
    for (size_t i = 0; i < lands.size(); ++i) {
        twins += std::any_of(lands.begin(), lands.begin() + static_cast<std::ptrdiff_t>(i),
                             [&](const Places& other) { return AreAlike(lands[i], other); });
    }
    return twins;
}

std::vector<Places> DigAll(const Gushmere::Campaign::Campaign& campaign, const std::vector<Estate>& estates) {
    std::vector<Places> lands;
    for (const Estate& estate : estates) lands.push_back(WellsOf(campaign, estate.ToLevelGenInput(campaign)));
    return lands;
}

// ---- Correlations between random events

using Pairs = std::vector<std::pair<int, int>>;

// Needs at least one entry. If several values are equally frequent, the smallest wins, because the
// map is sorted and max_element returns the first.
int MostFrequent(const std::map<int, int>& counts) {
    return std::ranges::max_element(counts, {}, [](const auto& one) { return one.second; })->first;
}

// Returns how much better somebody can predict the second value of a pair if they know the first value. The predictions
// are based on half of all pairs and tested with the others.
double Advantage(const Pairs& pairs) {
    std::map<int, std::map<int, int>> seen;
    std::map<int, int> all;
    // Even positions teach and odd ones test, so a link that exists by chance in one half seldom
    // helps in the other.
    for (size_t i = 0; i < pairs.size(); i += 2) {
        ++seen[pairs[i].first][pairs[i].second];
        ++all[pairs[i].second];
    }
    const int usual = MostFrequent(all);
    int gained = 0;
    for (size_t i = 1; i < pairs.size(); i += 2) {
        const auto known = seen.find(pairs[i].first);
        const int guess = known == seen.end() ? usual : MostFrequent(known->second);
        // Adds 1 if only the informed guess is right, subtracts 1 if only the usual value is, and
        // otherwise adds 0. A first value that was never seen falls back to the usual one and
        // changes nothing.
        gained += (pairs[i].second == guess) - (pairs[i].second == usual);
    }
    // Half of the pairs were tested, hence the factor 2: with 200 pairs, 8 more hits among the 100
    // tested ones give 0.08.
    return 2.0 * gained / static_cast<double>(pairs.size());
}

int IndexOf(const auto& list, const std::string& name) {
    return static_cast<int>(std::ranges::find(list, name, [](const auto& one) { return one.Name; }) - list.begin());
}

using Links = std::map<std::string, Pairs>;

// Records the first deals of two successive years, to test whether one depends on the other.
void NoteDeals(Links& links, const Gushmere::Campaign::Campaign& campaign, const std::vector<SaloonOffer>& before,
               const std::vector<SaloonOffer>& now) {
    if (before.empty() || now.empty()) return;
    const auto which = [&](const SaloonOffer& offer) { return IndexOf(campaign.SaloonOffers, offer.DefinitionName); };
    links["deals tell next year's"].emplace_back(which(before[0]), which(now[0]));
}

// Plays many campaigns and collects pairs of values that might be related.
Links Observe(const CampaignPtr& campaign) {
    constexpr uint64_t Campaigns = 120;
    Links links;
    for (uint64_t i = 0; i < Campaigns; ++i) {
        auto data = Testing::NewCampaign(*campaign, i * 1000003 + 17);
        const auto drawCard = [&data] { return HigherLowerLocal(5, data.HigherLowerSeed()).Cards()[0]; };
        links["dice tell the first card"].emplace_back(DiceGame(data.DiceSeed).DoPlayerTurn()[0], drawCard().Rank);
        // Takes every ninth estate, and none at all if the campaign has no artefacts. The estate
        // is assigned to the player because the level's input is made for the player's current
        // estate.
        for (size_t land = 0; !campaign->Artifacts.empty() && land < data.Estates.size(); land += 9) {
            data.ActivePlayer().CurrentEstateID = static_cast<int>(land);
            const LevelGenInput input = data.CreateLevelGenInput(data.ActivePlayer());
            const auto level = Level::Create(campaign->Config, campaign->GenConfig, input, std::nullopt, false, false,
                                             false, Level::LATEST_REPLAY_VERSION);
            if (level->Data().Wells.Count() == 0) continue;
            const Well& well = *level->Data().Wells.begin();
            // Bands of 40 cells make the values recur often enough to learn from: 40 to 79 all
            // give 1.
            links["a well tells the artefact"].emplace_back(Fix32::FloorToInt(well.Position.I) / 40,
                                                            IndexOf(campaign->Artifacts, input.Artifact));
        }
        data.ActivePlayer().CurrentEstateID = -1;
        std::vector<int> cards;
        while (data.Occasion < campaign->GetMaxOccasions()) {
            const PlayingCard card = drawCard();
            cards.push_back(card.Rank * 4 + static_cast<int>(card.Suit));
            if (const size_t year = cards.size(); year > 2) {  // predicts the next card from the last two
                // Assumes equal steps between the cards' numbers: after 10 and 15 it guesses 20,
                // which is rank 5. Adding 52 keeps the sum from going negative, as after 50 and 3,
                // which give 8.
                const int guess = (2 * cards[year - 2] - cards[year - 3] + 52) % 52;
                links["cards tell next year's"].emplace_back(guess / 4, card.Rank);
            }
            // This has to be a copy, because NextOccasion changes the campaign's offers.
            const std::vector<SaloonOffer> before = data.SaloonOffers;
            data.NextOccasion();
            NoteDeals(links, *campaign, before, data.SaloonOffers);
        }
    }
    return links;
}

// Returns the fraction of years in which the artefact market repeats an offer from three years earlier.
double CountReturns(const CampaignPtr& campaign) {
    int returns = 0, years = 0;
    for (uint64_t seed = 1; seed <= 60; ++seed) {
        auto data = Testing::NewCampaign(*campaign, seed * 7919);
        std::vector<std::set<std::string>> markets;
        while (data.Occasion < campaign->GetMaxOccasions()) {
            data.NextOccasion();
            auto& now = markets.emplace_back();
            for (const ArtifactMarketOffer& offer : data.ArtifactMarketOffers) now.insert(offer.ToString());
            if (markets.size() < 4) continue;
            const auto& before = markets[markets.size() - 4];
            returns += std::ranges::any_of(now, [&](const std::string& offer) { return before.contains(offer); });
            ++years;
        }
    }
    // Without any compared year this would be 0.0 / 0, which isn't a number, and the test's
    // comparison with Luck would fail.
    return static_cast<double>(returns) / years;
}

// Replaces the global source of online seeds with a counter while the object exists, so that each
// run plays the same games. The initializer of before stores the old source ahead of the
// constructor's body, and the destructor puts it back, even if an exception aborts the test.
struct SteadySeeds {
    explicit SteadySeeds(uint64_t next) {
        Multiplayer::OnlineSeeds() = [next]() mutable { return MixSeed(SeedPurpose::Land, next++); };
    }
    ~SteadySeeds() { Multiplayer::OnlineSeeds() = before; }
    Multiplayer::MpCampaign Begin(const CampaignPtr& campaign) const {
        return Multiplayer::MpCampaign::StartNewCampaign(campaign, 1, 1, users, seats, 2, {});
    }

private:
    SeedSource before = Multiplayer::OnlineSeeds();
    std::vector<int32_t> users{1, 2}, seats{1, 2, 3, 4};
};

constexpr double Luck = 0.08;  // how much better than chance a player's predictions may be

}  // namespace

TEST_CASE("no two lands have wells in the same places, not even deep ones") {
    const CampaignPtr campaign = Released("gushmere");
    int twins = 0;
    for (uint64_t seed = 1; seed <= 40; ++seed) {
        CAPTURE(seed);
        CHECK(CountTwins(DigAll(*campaign, Testing::NewCampaign(*campaign, seed).Estates)) == 0);
        if (seed <= 2) twins += CountTwins(DigAll(*campaign, campaign->GetEstateGenerator()->GenerateEstates(seed)));
    }
    // For comparison: the generator's own seeds are related, so many estates have wells in the same places.
    CHECK(twins > 50);

    const CampaignPtr underground = Released("underground");
    for (uint64_t seed = 1; seed <= 100; ++seed) {
        CAPTURE(seed);
        CampaignData data = Testing::NewCampaign(*underground, seed);
        std::vector<Places> depths;
        // The years must be in ascending order, since a campaign can only move forward. The levels
        // are compared within one campaign, not across seeds.
        for (const int year : underground->DeepmodeOccassions) {
            while (data.Occasion < year) data.NextOccasion();
            const auto level = data.CreateCampaignDeepModeLevel(data.ActivePlayer(), false, false);
            depths.push_back(WellsOf(*level));
        }
        CHECK(CountTwins(depths) == 0);
    }
}

TEST_CASE("future levels can't be predicted from past ones") {
    for (const char* name : {"gushmere", "vantrel"}) {
        const CampaignPtr campaign = Released(name);
        for (const auto& seen : Observe(campaign)) {
            CAPTURE(name);
            CAPTURE(seen.first);
            CHECK(Advantage(seen.second) < Luck);
        }
    }
    CHECK(CountReturns(Released("vantrel")) < Luck);
}

TEST_CASE("online, neither the last game nor the last year allows a prediction of the next one") {
    const SteadySeeds seeds(1);
    const CampaignPtr campaign = Released("gushmere_online");
    Links links;
    std::vector<Places> lands;
    for (int game = 0; game < 60; ++game) {
        const Multiplayer::MpCampaign begun = seeds.Begin(campaign);
        for (int year = 2; year <= campaign->GetMaxOccasions(); ++year) {
            NoteDeals(links, *campaign, begun.SaloonOffers.at(year - 1), begun.SaloonOffers.at(year));
        }
        // Only the first three games supply lands, which limits the work of CountTwins, as it
        // compares each land with all earlier ones. They share one list, so equal lands in
        // different games are found too.
        if (game >= 3) continue;
        for (Places& land : DigAll(*campaign, begun.Estates)) lands.push_back(std::move(land));
    }
    CHECK(CountTwins(lands) == 0);
    CHECK(Advantage(links.at("deals tell next year's")) < Luck);
}

TEST_CASE("the free first land has about the same value for everybody") {
    constexpr int Campaigns = 300;
    for (const char* name : {"gushmere", "vantrel", "underground"}) {
        CAPTURE(name);
        const CampaignPtr definition = Released(name);
        int unfair = 0;
        for (uint64_t seed = 1; seed <= Campaigns; ++seed) {
            CampaignData data = CampaignData::GenerateCampaignData(definition, seed * 7919, [](int) { return 0; });
            // The auction never starts; it only distributes the free estates. Every tenant must
            // get one, because the estates are read without a check below.
            LandAuctionLocal auction(definition->LandAuctionConfig, LandAuctionAIConfig::Classic(), data,
                                     data.ActivePlayer(), 1);
            auction.AssignFreeEstates(definition->FreeLandCentre());
            int64_t others = 0;
            for (const TenantData& tenant : data.Tenants) {
                if (&tenant != &data.ActivePlayer()) others += tenant.GetCurrentEstate(data)->OilSupply;
            }
            const int64_t rivals = std::ssize(data.Tenants) - 1;
            // Compares with half of the rivals' average without dividing. With three rivals who
            // have 300 together, 50 is still fair, since 2 * 3 * 50 isn't less than 300, but 49
            // isn't.
            unfair += 2 * rivals * data.ActivePlayer().GetCurrentEstate(data)->OilSupply < others;
        }
        MESSAGE(definition->Name << ": " << unfair << " of " << Campaigns
                                 << " get less than half of what the others do");
        CHECK(unfair <= 3);
    }
}

TEST_CASE("a deal that requires leaving early brings more than it costs, on every land") {
    const CampaignPtr definition = Released("gushmere");
    const double usual = definition->Config.EarlyWithdrawalBonus.Double();
    int offered = 0;
    for (uint64_t seed = 1; seed <= 500; ++seed) {
        for (int area = 0; area < definition->ProvinceAmount(); ++area) {
            for (const SaloonOffer& offer : definition->GenerateSaloonOffers(seed * 7919, area, 20)) {
                if (offer.DefinitionName != "offer_saloon_leave") continue;
                ++offered;
                const auto* deal = FindSaloonOfferDefinition(definition->SaloonOffers, offer.DefinitionName);
                // The deal multiplies the usual bonus, so only the part above 1 is a gain: a
                // factor of 1.5 on 1000 brings 500, which must be more than the price. This relies
                // on the factor being the first modifier.
                CHECK(usual * (offer.GetModifiers(*deal).front().Value.Double() - 1) > offer.Price);
            }
        }
    }
    // Without this, a deal that no longer appears or has another name would pass unnoticed.
    CHECK(offered > 100);
}
