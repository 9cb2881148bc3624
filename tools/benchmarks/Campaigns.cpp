#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "base/Files.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/folders/Folders.hpp"

namespace {

using namespace Gushmere::Campaign;

// Returns the campaign that tests use, enlarged to four provinces of forty estates. It lasts 40 years, against three
// rivals.
Campaign LongCampaign() {
    Campaign campaign = LoadCampaign("classic", [](const std::string& path) {
        return Base::ReadText(SourceFolder + "/tests/core/campaign/rules" + path.substr(7) + ".json");
    });
    campaign.Areas.push_back(campaign.Areas.front());
    for (CampaignArea& area : campaign.Areas) {
        const auto positions = area.EstatePositions;
        for (size_t i = positions.size(); i < 40; ++i) {
            const auto shift = Gushmere::Fix32(static_cast<int>(i / positions.size()) * 7);
            area.EstatePositions.push_back(positions[i % positions.size()] + Gushmere::GamePosition(shift, shift));
        }
    }
    campaign.Areas.back().Province = "snow";
    campaign.StockGeneratorConfig->FirstLevel = 15;
    return campaign;
}

void PlayCampaign(benchmark::State& state, StockAuctionKind auction) {
    const Campaign campaign = LongCampaign();
    ScriptedCampaignOptions options;
    options.StockAuction = auction;
    options.Profits = {15000};
    const FailedEditLog quiet;
    size_t occasions = 0;
    for (auto _ : state) {
        ++options.Seed;
        occasions += PlayScripted(campaign, options)["occasions"].size();
    }
    state.counters["occasions"] = static_cast<double>(occasions) / static_cast<double>(state.iterations());
}

BENCHMARK_CAPTURE(PlayCampaign, clock, StockAuctionKind::Clock)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PlayCampaign, sealed, StockAuctionKind::Sealed)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PlayCampaign, vantrel, StockAuctionKind::Vantrel)->Unit(benchmark::kMillisecond);

}  // namespace
