#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

// A recorded campaign, named after its definition, share auction, policy and seed: "rich_classic-vantrel-bid-7".
struct Recording {
    explicit Recording(const std::string& name) {
        const size_t first = name.find('-');
        const size_t second = name.find('-', first + 1);
        const size_t third = name.find('-', second + 1);
        Definition = name.substr(0, first);
        const std::string auction = name.substr(first + 1, second - first - 1);
        Options.StockAuction = auction == "clock"    ? StockAuctionKind::Clock
                               : auction == "sealed" ? StockAuctionKind::Sealed
                                                     : StockAuctionKind::Vantrel;
        Options.Bids = name.substr(second + 1, third - second - 1) == "bid";
        Options.Seed = std::stoi(name.substr(third + 1));
        Options.Profits = {8000, 12000, 15000};
    }
    std::string Definition;
    ScriptedCampaignOptions Options;
};

nlohmann::json Play(const Recording& recording) {
    const FailedEditLog log;
    nlohmann::json played = PlayScripted(Testing::TestCampaign(recording.Definition), recording.Options);
    played["log"] = log.Lines;
    return played;
}

// Returns the first difference of two documents, which is easier to read than the whole documents.
std::string FirstDifference(const nlohmann::json& expected, const nlohmann::json& actual) {
    const nlohmann::json patch = nlohmann::json::diff(expected, actual);
    return patch.empty() ? "" : patch.front().dump();
}

}  // namespace

TEST_CASE("complete campaigns match their recordings") {
    const nlohmann::json recorded = Testing::ReadCampaignData("recorded.json.gz");
    REQUIRE(recorded.size() == 19);
    for (const auto& campaign : recorded.items()) {
        CAPTURE(campaign.key());
        CHECK(FirstDifference(campaign.value(), Play(Recording(campaign.key()))) == "");
    }
}

TEST_CASE("saving and loading at every step doesn't change a campaign") {
    for (const char* name : {"classic-clock-bid-21", "underground-sealed-bid-22", "rich_underground-vantrel-bid-23",
                             "multiplayer-clock-pass-24"}) {
        CAPTURE(name);
        Recording recording(name);
        recording.Options.FindsTreasures = true;
        recording.Options.Depths = {900, 200};
        const nlohmann::json expected = Play(recording);
        int saves = 0;
        recording.Options.BetweenSteps = [&saves](CampaignData& data) {
            CampaignData loaded = Testing::SaveAndLoad(data);
            // Saves don't contain these events, so the test copies them.
            loaded.EndGameEvents = std::move(data.EndGameEvents);
            loaded.RivalBoughtUpgrades = std::move(data.RivalBoughtUpgrades);
            data = std::move(loaded);
            ++saves;
        };
        CHECK(FirstDifference(expected, Play(recording)) == "");
        CHECK(saves > 20);
    }
}

TEST_CASE("one definition can be used by several campaigns") {
    const auto definition = std::make_shared<const Gushmere::Campaign::Campaign>(Testing::TestCampaign("classic"));
    const auto diamonds = [&] {
        const CampaignData data = CampaignData::GenerateCampaignData(definition, 5);
        return std::ranges::count_if(data.Estates, &Estate::HasDiamond);
    };
    const auto first = diamonds();
    CHECK(first > 0);
    CHECK(diamonds() == first);
}
