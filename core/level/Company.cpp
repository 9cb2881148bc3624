/*
 * Computes a buyer's prices as sums of sine waves that can't fall below a given minimum.
 * UpdatePrices settles the oil price at once but only notes the time and the minimums for petrol
 * and water; the first query of either computes both from that note and clears it.
 */
#include "core/level/Company.hpp"

namespace Gushmere {
namespace {

Fix32 WaveSum(Fix32 time, Fix32 equilibrium, const std::vector<Fix32>& amplitudes, const std::vector<Fix32>& periods,
              const std::vector<Fix32>& phases) {
    Fix32 price = equilibrium;
    for (size_t j = 0; j < amplitudes.size(); ++j) {
        // Phases count whole cycles, not radians: at time 0, a phase of 0.25 hits the sine's peak
        // and adds the full amplitude. Periods and phases need at least as many entries as
        // amplitudes.
        price += amplitudes[j] * Fix32::Sin(Fix32::Pi2() * (time / periods[j] + phases[j]));
    }
    return price;
}

}  // namespace

Company::Company(int numFluctuators) {
    for (auto* curve : {&OilAmplitudes, &OilPeriods, &OilPhases, &PetrolAmplitudes, &PetrolPeriods, &PetrolPhases,
                        &WaterAmplitudes, &WaterPeriods, &WaterPhases}) {
        curve->resize(static_cast<size_t>(numFluctuators));
    }
}

void Company::SetPrices(Fix32 equilibrium, std::vector<Fix32> amplitudes, std::vector<Fix32> periods,
                        std::vector<Fix32> phases) {
    OilEquilibrium = equilibrium;
    OilAmplitudes = std::move(amplitudes);
    OilPeriods = std::move(periods);
    OilPhases = std::move(phases);
}

void Company::UpdatePrices(Fix32 time, Fix32 leastOil, Fix32 leastPetrol, Fix32 leastWater) {
    BaseOilPrice = Fix32::Max(WaveSum(time, OilEquilibrium, OilAmplitudes, OilPeriods, OilPhases), leastOil);
    quote = {time, leastPetrol, leastWater};
}

// Const because price queries call it, yet it writes the mutable fields. It uses the petrol and
// water curves as they are at the query, not at the tick.
void Company::ComputePendingPrices() const {
    if (!quote) return;
    BasePetrolPrice = Fix32::Max(WaveSum(quote->Time, PetrolEquilibrium, PetrolAmplitudes, PetrolPeriods, PetrolPhases),
                                 quote->LeastPetrol);
    BaseWaterPrice = Fix32::Max(WaveSum(quote->Time, WaterEquilibrium, WaterAmplitudes, WaterPeriods, WaterPhases),
                                quote->LeastWater);
    quote.reset();
}

Fix32 Company::CurrentPrice() const {
    switch (CurrentProduct) {
        case ResourceType::Petrol:
            return PetrolPrice();
        case ResourceType::Water:
            return WaterPrice();
        default:
            return OilPrice();
    }
}

Fix32 Company::CurrentPriceIncrement() const { return BuysPetrol() ? PetrolPriceIncrement : OilPriceIncrement; }

}  // namespace Gushmere
