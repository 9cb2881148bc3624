#include "client/app/WellHistory.hpp"

namespace Gushmere::Client {

void WellHistory::Follow(Level& level) {
    subscriptions.End();
    wells.clear();
    for (Well& well : level.Data().Wells) {
        wells[&well] = {.HeldOil = well.Supply.Oil > 0, .FirstGasStorage = well.Storage.Gas, .ThermalRing = {}};
        subscriptions += well.WellShapeUpdated.Subscribe([this](Level&, const EventArgs::WellEventArgs& args) {
            Fix64& first = wells[&args.Well].FirstGasStorage;
            // An oil well gets its first gas when it is heated for the first time.
            if (first <= 0) first = args.Well.Storage.Gas / args.GrowthFactor;
        });
    }
    const auto keepRing = [this](Level&, const EventArgs::ThermalEventArgs& args) {
        wells[&args.TargetWell].ThermalRing = args.EnclosingPipes;
    };
    subscriptions += level.ThermalGrowthFound.Subscribe(keepRing);
    subscriptions += level.ThermalGrowthExistingFound.Subscribe(keepRing);
    subscriptions += level.ThermalGrowthEnded.Subscribe(
        [this](Level&, const EventArgs::ThermalEndedEventArgs& args) { wells[&args.TargetWell].ThermalRing.clear(); });
}

}  // namespace Gushmere::Client
