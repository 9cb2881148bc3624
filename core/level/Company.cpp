#include "core/level/Company.hpp"

namespace Gushmere {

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
