#include "client/screens/map/WaterTests.hpp"

#include <algorithm>

namespace Gushmere::Client {

int WaterTests::GetPrice(int test) const {
    const auto& prices = Data.Campaign->WaterTestDrillPrices;
    if (test < 0 || test >= std::ssize(prices)) return 0;
    return static_cast<int>(Fix32(prices[static_cast<size_t>(test)]) * Data.Campaign->WaterTestDrillPriceMultiplier);
}

int WaterTests::GetCost(int chosen) const {
    int cost = 0;
    for (int i = 0; i < chosen; ++i) cost += GetPrice(GetTestCount() + i);
    return cost;
}

std::string WaterTests::GetIntroKey(int chosen) const {
    if (chosen > 0 && GetTestCount() + chosen <= GetMaxTestCount())
        return "watermap_intro_selected_" + std::to_string(GetTestCount() + chosen);
    return IsLimitReached()      ? "watermap_intro_exhausted"
           : GetTestCount() == 0 ? "watermap_intro_default"
                                 : "watermap_intro_partial_results";
}

float WaterTests::GetWetness(const Campaign::CampaignData& data, const Campaign::Estate& estate) {
    const int index = data.GetCurrentAreaIndex();
    if (index < 0) return 0;
    const Campaign::CampaignArea& area = data.Campaign->Areas.at(static_cast<size_t>(index));
    const float least = area.MinWaterSupply.Float(), range = 2 * (area.AvgWaterSupply.Float() - least);
    return range > 0 ? std::clamp((static_cast<float>(estate.WaterSupply) - least) / range, 0.f, 1.f) : 1;
}

std::string WaterTests::GetFindKey(std::span<const int32_t> estates) const {
    constexpr float Damp = 0.33f, Wet = 0.66f;
    float most = 0;
    for (const Campaign::Estate& estate : Data.Estates) {
        if (std::ranges::find(estates, estate.ID) != estates.end()) most = std::max(most, GetWetness(Data, estate));
    }
    return most < Damp ? "watermap_found_dry" : most < Wet ? "watermap_found_damp" : "watermap_found_wet";
}

bool WaterTests::MayDrill(const Campaign::Estate& estate) const {
    const int area = Data.GetCurrentAreaIndex();
    const auto& known = Data.EstatesDrilledForWater;
    return !estate.Played() && std::ranges::find(known, estate.ID) == known.end() &&
           (area == -1 || Data.Campaign->ProvinceOrder(estate.Province) <= area);
}

}  // namespace Gushmere::Client
