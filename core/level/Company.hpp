#pragma once
#include <optional>
#include <vector>

#include "base/Event.hpp"
#include "core/level/Container.hpp"
#include "core/level/EventArgs.hpp"

namespace Gushmere {

// One of the buyers at the surface. Its prices follow a sum of waves, plus an increment that grows when gas is
// delivered.
struct Company {
    Container Supply;  // delivered but not paid for yet
    Fix32 Position;
    Fix32 OilEquilibrium;
    std::vector<Fix32> OilAmplitudes;
    std::vector<Fix32> OilPeriods;
    std::vector<Fix32> OilPhases;
    Fix32 PetrolEquilibrium;
    std::vector<Fix32> PetrolAmplitudes;
    std::vector<Fix32> PetrolPeriods;
    std::vector<Fix32> PetrolPhases;
    Fix32 WaterEquilibrium;
    std::vector<Fix32> WaterAmplitudes;
    std::vector<Fix32> WaterPeriods;
    std::vector<Fix32> WaterPhases;
    Fix32 BaseOilPrice;
    Fix32 OilPriceIncrement;
    mutable Fix32 BasePetrolPrice;  // may be outdated; use PetrolPrice
    Fix32 PetrolPriceIncrement;
    mutable Fix32 BaseWaterPrice;  // may be outdated; use WaterPrice
    Fix32 WaterPriceIncrement;
    Fix32 PetrolPriceMultiplier;
    bool DealTaken = false;
    bool AllowProductSwitch = false;
    ResourceType CurrentProduct = ResourceType::Oil;
    Fix32 ProductChangeTime;
    Fix32 LastPriceIncrementChange;
    int elbowIndex = -1;

    Base::Event<Level, EventArgs::CompanyEventArgs> CompanySoldOil;  // also raised for petrol and water
    Base::Event<Level, EventArgs::CompanyEventArgs> CompanySoldGas;
    Base::Event<Level, EventArgs::CompanyEventArgs> CompanyStartedChangingProduct;
    Base::Event<Level, EventArgs::CompanyEventArgs> CompanyChangedProduct;

    explicit Company(int numFluctuators);

    void SetPrices(Fix32 equilibrium, std::vector<Fix32> amplitudes, std::vector<Fix32> periods,
                   std::vector<Fix32> phases);  // the amplitudes, periods and phases describe the oil price's waves
    // Updates the prices in every tick. Only the oil price is computed immediately; the petrol and water prices are
    // computed when they are queried.
    void UpdatePrices(Fix32 time, Fix32 leastOil, Fix32 leastPetrol, Fix32 leastWater);
    Fix32 OilPrice() const { return BaseOilPrice + OilPriceIncrement; }
    Fix32 PetrolPrice() const { return ComputePendingPrices(), BasePetrolPrice + PetrolPriceIncrement; }
    Fix32 WaterPrice() const { return ComputePendingPrices(), BaseWaterPrice + WaterPriceIncrement; }
    Fix32 CurrentPrice() const;
    Fix32 CurrentPriceIncrement() const;
    bool BuysOil() const { return CurrentProduct == ResourceType::Oil; }
    bool BuysPetrol() const { return CurrentProduct == ResourceType::Petrol; }

    struct Stored {
        GUSHMERE_SHOW(Supply, Position, OilEquilibrium, OilAmplitudes, OilPeriods, OilPhases, PetrolEquilibrium,
                      PetrolAmplitudes, PetrolPeriods, PetrolPhases, WaterEquilibrium, WaterAmplitudes, WaterPeriods,
                      WaterPhases, BaseOilPrice, OilPriceIncrement, BasePetrolPrice, PetrolPriceIncrement,
                      BaseWaterPrice, WaterPriceIncrement, PetrolPriceMultiplier, DealTaken, AllowProductSwitch,
                      CurrentProduct, ProductChangeTime, LastPriceIncrementChange)
    };
    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor&& visitor) {
        self.ComputePendingPrices();
        Stored::Fields(self, visitor);
    }
    GUSHMERE_SHOW_ANSWERS(OilPrice, PetrolPrice, WaterPrice, CurrentPrice, CurrentPriceIncrement, BuysOil, BuysPetrol)
    GUSHMERE_SHOW_HIDDEN(elbowIndex)

private:
    struct Quote {
        Fix32 Time;
        Fix32 LeastPetrol;
        Fix32 LeastWater;
    };
    void ComputePendingPrices() const;
    mutable std::optional<Quote> quote;  // the last tick's inputs, from which prices are computed when needed
};

}  // namespace Gushmere
