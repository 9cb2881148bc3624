#include <algorithm>
#include <array>

#include "core/player/ScriptedPlayer.hpp"

// What the scripted player buys: wells, exploration, wagons, silos and upgrades, one at a time.
namespace Gushmere {

// Drills the well with the highest estimated profit, judged by its size.
bool ScriptedPlayer::DrillBestWell() {
    LevelData& data = level.Data();
    Route best;
    int bestWell = -1;
    for (int w = 0; w < data.Wells.Count(); ++w) {
        const auto i = static_cast<size_t>(w);
        const Well& well = data.Wells[w];
        if (!known[i] || well.Supply.Oil <= 0 || attempts[i] >= 4) continue;
        if (std::any_of(data.Elbows.begin(), data.Elbows.end(),
                        [&](const Elbow& elbow) { return !elbow.Destroyed && elbow.WellIndex == w; }))
            continue;
        const double before = best.Gain;
        FindRoute(well.Position, -1, well.Supply.Oil.Double(), best);
        if (best.Gain > before) bestWell = w;
    }
    if (bestWell < 0) return false;
    ++attempts[static_cast<size_t>(bestWell)];
    return Build(best) != nullptr;
}

bool ScriptedPlayer::Explore() {
    LevelData& data = level.Data();
    if (TimeLeft() < 60) return false;
    const bool walking = std::any_of(data.Dowsers.begin(), data.Dowsers.end(), [](const auto& d) { return !d.Done; });
    const bool digging = std::any_of(data.Moles.begin(), data.Moles.end(), [](const auto& m) { return !m.Done; }) ||
                         !data.Scanners.empty();
    if (style.Hurries && walking && !digging && Money() > 600 && (SendMole() || SendScanner())) return true;
    if (walking) return false;
    // If the last dowser found nothing, waits until deeper ground is visible before sending the next one.
    const bool hopeless = !data.Dowsers.Empty() && data.Dowsers[data.Dowsers.Count() - 1].TargetWellIndex < 0 &&
                          data.CurrentGroundHeight < searchedDepth + 40;
    if (dowsers < style.Dowsers && !hopeless && rules.DowserPrice > 0 && HasMoneyFor(rules.DowserPrice.Double())) {
        ++dowsers;
        searchedDepth = data.CurrentGroundHeight;
        for (const int i : {0, 90, -90, 180, -180})
            if (DowserFits(data, rules, Fix32(i * dowsers % 300)) && level.BuyDowser(Fix32(i * dowsers % 300)))
                return ++actions, true;
    }
    return !digging && (SendMole() || SendScanner());
}

// Sends moles to positions across the level's whole width.
bool ScriptedPlayer::SendMole() {
    const Fix32 depth = level.Data().CurrentGroundHeight * Fix32::Ratio(2, 3);
    if (moles < style.Moles && IsOffered(rules, CommandIDs::BUYMOLE) && HasMoneyFor(rules.MolePrice.Double())) {
        static constexpr std::array places = {-200, 200, 0, 100, -100};
        return level.BuyMole({Fix32(places[static_cast<size_t>(moles++) % places.size()]), depth}) && ++actions;
    }
    return false;
}

bool ScriptedPlayer::SendScanner() {
    const Fix32 depth = level.Data().CurrentGroundHeight * Fix32::Ratio(2, 3);
    if (scanners < style.Scanners && IsOffered(rules, CommandIDs::BUYSCANNER) &&
        HasMoneyFor(rules.ScannerBasePrice.Double() * 3)) {
        static constexpr std::array places = {120, -120, 260, -260};
        const Fix32 still(60);
        if (!HasMoneyFor(ScannerTimeCost(rules, still).Double())) return false;
        return level.BuyScanner({Fix32(places[static_cast<size_t>(scanners++) % places.size()]), depth}, still) &&
               ++actions;
    }
    return false;
}

// Returns how many wagons are needed to carry away everything that the rigs' pipes can deliver.
int ScriptedPlayer::WagonsNeeded() const {
    const LevelData& data = level.Data();
    double pumped = 0;
    double way = 0;
    for (const Rig& rig : data.Rigs) {
        way += (rules.LevelHalfWidth - Fix32::Abs(rig.Position) / 2).Double() / data.Rigs.Count();
        for (const int index : rig.connectedPipes) {
            const Pipe& pipe = data.Pipes[index];
            if (!pipe.Destroyed) pumped += rules.PipeOilTransfer.AtOrLast(pipe.Tier).Double();
        }
    }
    const double load = WagonOilStorage(data, rules).Double();
    const double trip =
        2 * way / WagonMaxSpeed(data, rules).Double() + 2 * load / WagonTransfer(data, rules).Double() + 3;
    return static_cast<int>(pumped * trip / load + 0.6);
}

// Buys wagons. Play styles that plan ahead buy them before the oil arrives; others wait until oil piles up in the rigs.
bool ScriptedPlayer::BuyTransport() {
    LevelData& data = level.Data();
    if (data.Rigs.Empty() || TimeLeft() < 40) return false;
    const Rig* fullest = nullptr;
    for (const Rig& rig : data.Rigs)
        if (!fullest || rig.Supply.Oil > fullest->Supply.Oil) fullest = &rig;
    const double fill = fullest->OilFillFactor().Double();
    const int wagons = WagonCount(data);
    const bool idle = std::any_of(data.Wagons.begin(), data.Wagons.end(), [](const auto& w) { return !w.hasGoal; });
    const bool overflows = fill > (wagons == 0 ? 0.02 : 0.5) && !idle;
    if (!overflows && (!style.ComparesCosts || wagons >= WagonsNeeded())) return false;
    if (wagons < style.MaxWagons && !WagonLimitReached(data, rules)) {
        // Returning true makes the player save money for the wagon instead of buying something else.
        if (!CanAffordWagon(data, rules)) return style.ComparesCosts;
        return level.BuyWagon(fullest->Position) != nullptr && ++actions;
    }
    if (style.Upgrades && !HasMaxWagonTier(data, rules) && HasMoneyFor(WagonUpgradePrice(data, rules).Double()) &&
        TimeLeft() > 100)
        return level.BuyWagonUpgrade() && ++actions;
    return false;
}

bool ScriptedPlayer::BuyStorage() {
    LevelData& data = level.Data();
    if (data.Rigs.Empty() || TimeLeft() < 100 || level.CurrentTime() < 60 || style.Silos == 0) return false;
    const auto full = [&](const Silo& silo) { return silo.OilFillFraction() > Fix32(0.8); };
    const bool wanted =
        data.Silos.Empty() ? WagonCount(data) > 0 : std::all_of(data.Silos.begin(), data.Silos.end(), full);
    if (!wanted) return false;
    for (Silo& silo : data.Silos)
        if (!silo.Merged && !silo.Converted && !SiloIsMaxTier(rules, silo) &&
            HasMoneyFor(GetSiloUpgradePrice(rules, silo).Double() * 2))
            return level.UpgradeSilo(silo) && ++actions;
    if (data.Silos.Count() >= style.Silos || !HasMoneyFor(SiloPrice(rules).Double() * 2)) return false;
    for (int distance = 45; distance < 300; distance += 15)
        for (const int side : {-1, 1}) {
            const Fix32 i = data.Rigs[0].Position + side * distance;
            if (SiloFits(data, rules, i) && level.BuySilo(i)) return ++actions, true;
        }
    return false;
}

bool ScriptedPlayer::BuyDrill() {
    if (!style.Upgrades || !IsRockVisible() || TimeLeft() < 100) return false;
    for (Rig& rig : level.Data().Rigs)
        if (RigDrillUpgradeAvailable(rules, rig) && HasMoneyFor(rules.RigDrillPrice.Double() + 100))
            return level.UpgradeRigDrill(rig) && ++actions;
    return false;
}

bool ScriptedPlayer::BuyUpgrades() {
    LevelData& data = level.Data();
    if (!style.Upgrades || TimeLeft() < 80) return false;
    for (Rig& rig : data.Rigs)
        if (!RigIsMaxSpeedTier(rules, rig) && TimeLeft() > 180 &&
            HasMoneyFor(GetRigSpeedUpgradePrice(rules, rig).Double() * 4))
            return level.UpgradeRigSpeed(rig) && ++actions;
    for (Pipe& pipe : data.Pipes) {
        if (pipe.Destroyed || !pipe.Done || pipe.Upgrading || PipeIsMaxTier(rules, pipe)) continue;
        if (Fix64::Abs(pipe.Flow.Oil) < Fix64(pipe.OilTransferSpeed()) * Fix64(0.9)) continue;
        const double price = PipeUpgradePrice(rules, pipe).Double();
        const double more =
            rules.PipeOilTransfer.AtOrLast(pipe.Tier + 1).Double() - rules.PipeOilTransfer[pipe.Tier].Double();
        if (more * (TimeLeft() - 30) * meanPrice * 0.4 > price && HasMoneyFor(price * 1.5))
            return level.UpgradePipe(pipe) && ++actions;
    }
    return false;
}

}  // namespace Gushmere
