#pragma once
#include <optional>
#include <vector>

#include "base/Event.hpp"
#include "core/level/Container.hpp"
#include "core/level/EventArgsForward.hpp"

namespace Gushmere {

// One buyer at the surface. Its prices follow a sum of waves plus an increment that delivered gas moves.
struct Company {
    Container Supply;  // delivered and not yet paid for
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
    mutable Fix32 BasePetrolPrice;  // ask PetrolPrice: see MovePrices
    Fix32 PetrolPriceIncrement;
    mutable Fix32 BaseWaterPrice;  // ask WaterPrice
    Fix32 WaterPriceIncrement;
    Fix32 PetrolPriceMultiplier;
    bool DealTaken = false;
    bool AllowProductSwitch = false;
    ResourceType CurrentProduct = ResourceType::Oil;
    Fix32 ProductChangeTime;
    Fix32 LastPriceIncrementChange;
    int elbowIndex = -1;

    Base::Event<Level, EventArgs::CompanyEventArgs> CompanySoldOil;  // petrol and water, too
    Base::Event<Level, EventArgs::CompanyEventArgs> CompanySoldGas;
    Base::Event<Level, EventArgs::CompanyEventArgs> CompanyStartedChangingProduct;
    Base::Event<Level, EventArgs::CompanyEventArgs> CompanyChangedProduct;

    explicit Company(int numFluctuators);

    void SetPrices(Fix32 equilibrium, std::vector<Fix32> amplitudes, std::vector<Fix32> periods,
                   std::vector<Fix32> phases);  // of oil
    // Each tick moves the oil price alone; the other two follow when somebody asks for them.
    void MovePrices(Fix32 time, Fix32 leastOil, Fix32 leastPetrol, Fix32 leastWater);
    Fix32 OilPrice() const { return BaseOilPrice + OilPriceIncrement; }
    Fix32 PetrolPrice() const { return FollowPrices(), BasePetrolPrice + PetrolPriceIncrement; }
    Fix32 WaterPrice() const { return FollowPrices(), BaseWaterPrice + WaterPriceIncrement; }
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
        self.FollowPrices();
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
    void FollowPrices() const;
    mutable std::optional<Quote> quote;  // of the last tick, until somebody asks
};

}  // namespace Gushmere
