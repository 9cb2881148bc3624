/*
 * Plays whole campaigns from their names and compares the results as JSON documents. One test
 * compares them with recorded.json.gz, one compares a plain run with a run that saves and loads
 * between the steps, and one generates two campaigns from a shared definition. LoadRecorded gives
 * each recording a way to read its rule texts, and FirstDifference returns an empty string when
 * two documents are equal.
 */
#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

RecordedCampaign LoadRecorded(const std::string& name) {
    return {name, [](const std::string& path) {
                // Cuts off the first 8 characters: Configs/a.json becomes a.json. A path shorter
                // than that makes substr throw.
                return Testing::ReadRuleText(path.substr(std::string_view("Configs/").size()));
            }};
}

// Returns the first difference of two documents, which is easier to read than the whole documents.
std::string FirstDifference(const nlohmann::json& expected, const nlohmann::json& actual) {
    const nlohmann::json patch = nlohmann::json::diff(expected, actual);
    return patch.empty() ? "" : patch.front().dump();
}

}  // namespace

TEST_CASE("complete campaigns match their recordings") {
    const nlohmann::json recorded = Testing::ReadCampaignData("recorded.json.gz");
    // Without this count, an empty file would pass, because the loop would check nothing.
    REQUIRE(recorded.size() == 19);
    for (const auto& campaign : recorded.items()) {
        CAPTURE(campaign.key());
        CHECK(FirstDifference(campaign.value(), LoadRecorded(campaign.key()).Play()) == "");
    }
}

TEST_CASE("saving and loading at every step doesn't change a campaign") {
    for (const char* name : {"classic-clock-bid-21", "underground-sealed-bid-22", "rich_underground-vantrel-bid-23",
                             "multiplayer-clock-pass-24"}) {
        CAPTURE(name);
        RecordedCampaign recording = LoadRecorded(name);
        recording.Options.FindsTreasures = true;
        recording.Options.Depths = {900, 200};
        // The options set above may change the result, so the comparison needs a run of its own
        // instead of the recording.
        const nlohmann::json expected = recording.Play();
        int saves = 0;
        recording.Options.BetweenSteps = [&saves](CampaignData& data) {
            CampaignData loaded = Testing::SaveAndLoad(data);
            // Saves don't contain this list, so the test copies it.
            loaded.RivalBoughtUpgrades = std::move(data.RivalBoughtUpgrades);
            data = std::move(loaded);
            ++saves;
        };
        CHECK(FirstDifference(expected, recording.Play()) == "");
        // Shows that the hook really ran. Otherwise the comparison would say nothing about saving.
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
    // The same seed must give the same number, although an earlier campaign has already used the
    // definition.
    CHECK(diamonds() == first);
}
