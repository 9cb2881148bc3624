#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

// Lava heats joints, and a hot joint that is closed turns its well's oil into gas.
namespace Gushmere {

// Heats joints in lava and cools the others. Must run after all steps of a tick that create joints, because it also
// records which joints are on wells for the following steps.
void Level::DoElbowHeatTick() {
    const Fix32 cooling = config.ElbowHeatCooldownFactor * config.TickDelay;
    const Fix32 lavaHeat = config.ElbowLavaHeat * config.TickDelay;
    network.WellElbows.clear();
    for (Elbow* elbow : network.Elbows.In(data->Elbows)) {
        if (elbow->WellIndex != -1) network.WellElbows.push_back(elbow);
        const bool heated = elbow->OnLava && elbow->WellIndex == -1;
        if ((elbow->Heat == 0 && !heated) || elbow->Destroyed || !elbow->Done) continue;
        if (elbow->Heat > 0) elbow->Heat -= cooling;
        if (heated) elbow->Heat += lavaHeat;
        elbow->Heat = TMath::Clamp(elbow->Heat, Fix32::Zero(), Fix32::One());
    }
}

void Level::DoElbowConverterChecks() {
    for (Elbow* elbow : network.WellElbows) DoElbowConverterCheck(*elbow);
}

// A well has at most one converter: the first suitable joint in the list. Switching to another joint takes time.
void Level::DoElbowConverterCheck(Elbow& elbow) {
    if (elbow.WellIndex == -1) return;
    elbow.ConverterToggleDelay -= config.TickDelay;
    if (elbow.ConverterToggleDelay > 0) return;

    Well& well = data->Wells[elbow.WellIndex];
    const bool qualifies = elbow.Done && elbow.Closed && elbow.Heat > 0 && well.HeatGrowthPossible() &&
                           (well.Supply.Gas > 0 || well.Supply.Oil > 0);
    const bool converts = qualifies && (well.converterElbowIndex == -1 || well.converterElbowIndex == elbow.index);
    if (converts)
        well.converterElbowIndex = elbow.index;
    else if (well.converterElbowIndex == elbow.index)
        well.converterElbowIndex = -1;
    if (elbow.Converter() == converts) return;
    elbow.ConverterToggleDelay = config.ElbowConverterToggleDelay;
    elbow.SetConverter(converts);
}

void Level::DoOilConversionTick() {
    if (!HeatConversionEnabled(config)) return;
    for (Elbow* place : network.WellElbows) {
        Elbow& elbow = *place;
        if (!elbow.Converter() || elbow.Destroyed) continue;
        Well& well = data->Wells[elbow.WellIndex];
        if (well.Supply.Oil <= 0) continue;
        elbow.ConvertDelay -= config.TickDelay;
        if (elbow.ConvertDelay > 0 || elbow.Heat < config.HeatConversionCost) continue;

        elbow.Heat -= config.HeatConversionCost;
        if (well.Storage.Gas <= 0)
            well.Storage.Gas += well.Storage.Oil / Fix32::Mul64(config.WellOilFactor, config.WellGasFactor);
        const Fix32 oilAsGas = Fix32(well.Supply.Oil) / config.WellOilFactor * config.WellGasFactor;
        const Fix32 gas = TMath::Min(TMath::Min(config.HeatConversionAmount, Fix32(well.GasSpace())),
                                     oilAsGas * config.HeatConversionEfficiency);
        const Fix32 oil = -gas * config.WellOilFactor / config.WellGasFactor * config.HeatConversionEfficiency;
        const Container conversion{Fix64(oil), Fix64(gas), {}, {}};
        well.Supply += conversion;
        if (well.Supply.Oil <= config.OilSupplyMargin) well.Supply = Container::GasSupply(well.Supply.Gas);
        elbow.ConvertDelay = config.HeatConversionDelay;
        if (well.WellOilConverted) well.WellOilConverted.Raise(*this, {.Well = well, .Conversion = conversion});
    }
}

}  // namespace Gushmere
