/*
 * Replays recorded seeds through the random generator and the games, deals and auctions, and
 * compares the results with those in vectors.json. Each test case gets its vectors from Vectors,
 * sets up the object with the recorded inputs and compares the results as JSON or field by field.
 * Fixed-point numbers are mostly compared by their raw integers, so that a difference in the last
 * bit counts. Where several draws share one generator, their number and order matter as much as
 * their values.
 */
#include "core/campaign/ArtifactMarket.hpp"
#include "core/campaign/DiceGame.hpp"
#include "core/campaign/HigherLower.hpp"
#include "core/campaign/LandAuction.hpp"
#include "core/campaign/LandAuctionServer.hpp"
#include "core/campaign/StockGenerator.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;
using nlohmann::json;

namespace {

// Returns seeds with their expected results. These must never change, because begun campaigns only store the seeds.
const json& Vectors(const char* kind) {
    // The file is read once, at the first call. The static object keeps the returned references
    // valid for all test cases.
    static const json vectors = Testing::ReadCampaignData("vectors.json");
    return vectors.at(kind);
}

std::vector<int64_t> RawValues(const auto& values) {
    // Widening to 64 bits lets one function serve Fix32 and Fix64.
    std::vector<int64_t> raw;
    for (const auto value : values) raw.push_back(value.m_rawValue);
    return raw;
}

template <class Draw>
json Repeat(size_t times, Draw draw) {
    // Calls draw once for each place and keeps the results in the order of the calls.
    json drawn = json::array();
    for (size_t i = 0; i < times; ++i) drawn.push_back(draw());
    return drawn;
}

}  // namespace

TEST_CASE("the generator's random numbers") {
    for (const json& vector : Vectors("prng")) {
        // One generator serves all the checks of this vector. Each check goes on where the
        // previous one stopped, so their order is part of the recording.
        LCPrng random = LCPrng::GushmereClassic(vector["seed"].get<uint64_t>());
        CAPTURE(vector["seed"]);
        const auto check = [&vector](const char* key, const auto& draw) {
            CAPTURE(key);
            // The length of the recorded list decides how often to draw.
            CHECK(Repeat(vector[key].size(), draw) == vector[key]);
        };
        // Each value equals its index, so a drawn value also tells which place was chosen.
        const std::vector<int> seven{0, 1, 2, 3, 4, 5, 6};
        check("ulong", [&] { return random.NextULong(); });
        check("range32_-3_7", [&] { return random.Range(Fix32(-3), Fix32(7)).m_rawValue; });
        check("range64_0_1000", [&] { return random.Range(Fix64(0), Fix64(1000)).m_rawValue; });
        check("rangeFloat_-1000_1000", [&] { return random.Range(-1000.0f, 1000.0f); });
        check("intRangeFloat_1_6", [&] { return random.IntRange(1.0f, 6.0f); });
        check("chooseListOf7", [&] { return random.ChooseFromList(seven); });
        check("chooseArrayOf7", [&] { return random.ChooseFromArray(seven); });
        CHECK(json(RawValues(random.DistributedArray(Fix32(2), Fix32(5), 4))) == vector["distributed32_2_5_4"]);
        CHECK(json(RawValues(random.DistributedArray(Fix64(500), Fix64(900), 5))) == vector["distributed64_500_900_5"]);
        // The final seed also reveals a surplus draw that leaves the values above unchanged.
        CHECK(random.Seed == vector["seedAfter"]);
    }
}

TEST_CASE("dice: two are locked after the first throw, one after the second") {
    for (const json& vector : Vectors("dice")) {
        DiceGame game(vector["seed"].get<int>());
        CAPTURE(vector.dump());
        CHECK(json(game.DoPlayerTurn()) == vector["throws"][0]);
        const json& kept = vector["kept"];
        // Locks a die that shows the nth kept number. Skipping locked dice matters when a number
        // is kept twice: for 5 and 5, the second call must find the other five.
        const auto lock = [&](size_t nth) {
            for (int i = 0; i < static_cast<int>(game.ThrownDice.size()); ++i) {
                if (game.ThrownDice[static_cast<size_t>(i)] == kept[nth] && !game.IsDiceLocked(i))
                    return game.LockDice(i);
            }
            FAIL("no such die");
        };
        lock(0);
        lock(1);
        CHECK(json(game.DoPlayerTurn()) == vector["throws"][1]);
        lock(2);
        CHECK(json(game.DoPlayerTurn()) == vector["throws"][2]);
        // A fourth turn must return the third throw unchanged.
        CHECK(json(game.DoPlayerTurn()) == vector["throws"][2]);
        CHECK(json(game.LockedInDice) == kept);
        // The result adds the kept dice to those of the last throw.
        int total = 0;
        for (const int die : game.LockedInDice) total += die;
        for (const int die : game.ThrownDice) total += die;
        CHECK(total == vector["total"]);
    }
}

TEST_CASE("cards are shuffled by their seed") {
    for (const json& vector : Vectors("higherLower")) {
        const HigherLowerLocal game(static_cast<int>(vector["cards"].size()), vector["seed"].get<int>());
        json names = json::array();
        for (const PlayingCard& card : game.Cards()) names.push_back(card.ToString());
        CHECK(names == vector["cards"]);
    }
}

TEST_CASE("the town's deals") {
    const Gushmere::Campaign::Campaign classic = Testing::TestCampaign("classic");
    // Differs from the classic campaign only in the flag set below. The saloon vectors named
    // underground use it.
    Gushmere::Campaign::Campaign exclusive = classic;
    exclusive.HasExclusiveOffers = true;

    for (const json& vector : Vectors("market")) {
        CAPTURE(vector["seed"]);
        const auto offers = ArtifactMarketOffer::GenerateMarketClassic(
            static_cast<int>(vector["offers"].size()), classic.Artifacts, vector["owned"].get<OwnedArtifacts>(),
            classic.ArtifactSellerNames, classic.UndergroundBadOfferResetChance, vector["seed"].get<uint64_t>());
        // Stops here if the numbers differ, because the loop uses the same index for both lists.
        REQUIRE(offers.size() == vector["offers"].size());
        for (size_t i = 0; i < offers.size(); ++i) {
            const json& expected = vector["offers"][i];
            // Builds the expected text in the form of ToString: type, artefact, price after a
            // dollar sign, seller.
            CHECK(offers[i].ToString() ==
                  expected["Type"].get<std::string>() + " " + expected["ArtifactName"].get<std::string>() + " $" +
                      expected["Price"].dump() + " " + expected["SellerName"].get<std::string>());
        }
    }
    for (const json& vector : Vectors("saloon")) {
        CAPTURE(vector["seed"]);
        const auto& campaign = vector["campaign"] == "underground" ? exclusive : classic;
        const auto offers = campaign.GenerateSaloonOffers(vector["seed"], vector["area"], vector["occasion"]);
        REQUIRE(offers.size() == vector["offers"].size());
        for (size_t i = 0; i < offers.size(); ++i) {
            const json& expected = vector["offers"][i];
            CHECK(offers[i].ID == expected["ID"]);
            CHECK(offers[i].Price == expected["Price"]);
            CHECK(json(offers[i].DefinitionName) == expected["DefinitionName"]);
            CHECK(offers[i].PriceVariation.m_rawValue == expected["PriceVariation"]);
            CHECK(json(RawValues(offers[i].ModifierVariations)) == expected["ModifierVariations"]);
            CHECK(offers[i].Group == expected["Group"]);
        }
    }
    for (const json& vector : Vectors("dynamite")) {
        LCPrng random = LCPrng::GushmereClassic(vector["seed"].get<uint64_t>());
        int bought = 0;
        for (const json& expected : vector["offers"]) {
            // The offers share one generator, and the count of earlier purchases rises with each:
            // 0 for the first offer, 1 for the second.
            const DynamiteOffer offer = classic.GenerateDynamiteOffer(random, bought++);
            CHECK(offer.Amount == expected["Amount"]);
            CHECK(offer.Price == expected["Price"]);
        }
    }
    for (const json& vector : Vectors("diamond"))
        CHECK(classic.GenerateDiamondPrice(vector["seed"]) == vector["price"]);
}

TEST_CASE("shares, minimum bids and sealed offers") {
    for (const json& vector : Vectors("randomStocks")) {
        const auto generator = StockGeneratorBuilder::CreateRandom(vector["levels"], vector["first"]);
        CHECK(json(generator->GenerateLevelStocks(vector["seed"])) == vector["stocks"]);
    }
    for (const json& vector : Vectors("landLadder")) {
        CHECK(LandAuctionHelper::NextBidPrice(LandAuctionConfig::Classic(), vector["current"]) == vector["next"]);
    }
    for (const json& vector : Vectors("sealedLandAuction")) {
        std::vector<std::vector<DesiredBid>> bids;
        for (const json& player : vector["bids"]) {
            // A player without bids still gets an empty list, so that the later players keep their
            // places.
            bids.emplace_back();
            for (const json& bid : player) bids.back().push_back({bid[0], bid[1], bid[2]});
        }
        LandAuctionServer auction(LandAuctionConfig::Classic(), vector["balances"], bids);
        json result = json::array();
        // JSON arrays are compared in order, so the sequence of the results counts too.
        for (const auto& bid : auction.RunAuction()) result.push_back({bid->EstateID, bid->CurrentBid});
        CHECK(result == vector["result"]);
    }
}
