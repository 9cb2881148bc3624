#pragma once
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
    Fix32 BasePetrolPrice;
    Fix32 PetrolPriceIncrement;
    Fix32 BaseWaterPrice;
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
    Fix32 OilPrice() const { return BaseOilPrice + OilPriceIncrement; }
    Fix32 PetrolPrice() const { return BasePetrolPrice + PetrolPriceIncrement; }
    Fix32 WaterPrice() const { return BaseWaterPrice + WaterPriceIncrement; }
    Fix32 CurrentPrice() const;
    Fix32 CurrentPriceIncrement() const;
    bool BuysOil() const { return CurrentProduct == ResourceType::Oil; }
    bool BuysPetrol() const { return CurrentProduct == ResourceType::Petrol; }

    GUSHMERE_SHOW(Supply, Position, OilEquilibrium, OilAmplitudes, OilPeriods, OilPhases, PetrolEquilibrium,
                  PetrolAmplitudes, PetrolPeriods, PetrolPhases, WaterEquilibrium, WaterAmplitudes, WaterPeriods,
                  WaterPhases, BaseOilPrice, OilPriceIncrement, BasePetrolPrice, PetrolPriceIncrement, BaseWaterPrice,
                  WaterPriceIncrement, PetrolPriceMultiplier, DealTaken, AllowProductSwitch, CurrentProduct,
                  ProductChangeTime, LastPriceIncrementChange)
    GUSHMERE_SHOW_DERIVED(OilPrice, PetrolPrice, WaterPrice, CurrentPrice, CurrentPriceIncrement, BuysOil, BuysPetrol)
    GUSHMERE_SHOW_HIDDEN(elbowIndex)
};

}  // namespace Gushmere
