#include "client/screens/water/WaterTests.hpp"

#include <algorithm>

namespace Gushmere::Client {

int WaterTests::GetPrice(int test) const {
    const auto& prices = Data.Campaign->WaterTestDrillPrices;
    if (test < 0 || test >= std::ssize(prices)) return 0;
    return static_cast<int>(Fix32(prices[static_cast<size_t>(test)]) * Data.Campaign->WaterTestDrillPriceMultiplier);
}

int WaterTests::GetCost(int chosen) const {
    int cost = 0;
    for (int i = 0; i < chosen; ++i) cost += GetPrice(GetMade() + i);
    return cost;
}

std::string WaterTests::GetIntroKey(int chosen) const {
    if (chosen > 0 && GetMade() + chosen <= GetMost())
        return "watermap_intro_selected_" + std::to_string(GetMade() + chosen);
    return AreUsedUp()      ? "watermap_intro_exhausted"
           : GetMade() == 0 ? "watermap_intro_default"
                            : "watermap_intro_partial_results";
}

bool WaterTests::MayDrill(const Campaign::Estate& estate) const {
    const int area = Data.GetCurrentAreaIndex();
    const auto& known = Data.EstatesDrilledForWater;
    return !estate.Played() && std::ranges::find(known, estate.ID) == known.end() &&
           (area == -1 || Data.Campaign->ProvinceOrder(estate.Province) <= area);
}

}  // namespace Gushmere::Client
