#include <algorithm>
#include <optional>

#include "base/Log.hpp"
#include "core/level/Level.hpp"

namespace Gushmere {

namespace {
// Tells the middle and half the width of all that stands.
template <class Visit>
void VisitBuildings(const LevelData& data, const LevelConfig& config, const Silo* leaving, Visit visit) {
    for (const Silo& silo : data.Silos)
        if (!silo.Converted && &silo != leaving) visit(silo.Position, config.SiloHalfWidth);
    for (const Rig& rig : data.Rigs) visit(rig.Position, config.RigHalfWidth);
    for (const SuperSilo& silo : data.SuperSilos) visit(silo.Position, config.SuperSiloHalfWidth);
    for (const Company& company : data.Companies) visit(company.Position, config.CompanyHalfWidth);
    for (const Refinery& refinery : data.Refineries) visit(refinery.Position, config.RefineryHalfWidth);
}
}  // namespace

// Only the middle must lie within the level: a building may overhang its edge.
bool BuildingFits(const LevelData& data, const LevelConfig& config, Fix32 i, Fix32 halfWidth, const Silo* leaving) {
    bool fits = InBounds(config, i);
    VisitBuildings(data, config, leaving, [&](Fix32 middle, Fix32 half) {  // footprints may touch
        fits = fits && Fix32::Abs(middle - i) >= halfWidth + half;
    });
    return fits;
}

Fix32 NearestRigSite(const LevelData& data, const LevelConfig& config, Fix32 wanted,
                     const std::vector<Fix32>& reserved) {
    const Fix32 half = config.RigHalfWidth + 5;
    std::optional<Fix32> best;
    const auto consider = [&](Fix32 i) {
        if (best && Fix32::Abs(i - wanted) >= Fix32::Abs(*best - wanted)) return;
        const auto isAnothers = [&](Fix32 place) { return Fix32::Abs(place - i) < half + config.RigHalfWidth; };
        if (BuildingFits(data, config, i, half) && std::ranges::none_of(reserved, isAnothers)) best = i;
    };
    const auto considerSides = [&](Fix32 middle, Fix32 width) {
        consider(middle - half - width);
        consider(middle + half + width);
    };
    consider(wanted);
    VisitBuildings(data, config, nullptr, considerSides);
    for (const Fix32 place : reserved) considerSides(place, config.RigHalfWidth);
    return best.value_or(wanted);
}

bool WagonFits(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return InBounds(config, i) &&
           std::none_of(data.Companies.begin(), data.Companies.end(), [&](const Company& company) {
               return Fix32::Abs(company.Position - i) < config.CompanyHalfWidth / 2;
           });
}

Fix32 GetRigSpeedUpgradePrice(const LevelConfig& config, const Rig& rig) {
    return config.RigSpeedPrice.Empty() ? Fix32::Zero() : config.RigSpeedPrice.UpTo(rig.Elbow().SpeedTier);
}

Rig* Level::BuyRig_(Fix32 i, bool nested) {
    if (!Takes(CommandIDs::BUYRIG)) return nullptr;
    if (!CanAffordRig(*data, config)) {
        if (IsReplay) throw CouldNotAffordException("Could not afford to buy rig while we are playing a replay");
        return nullptr;
    }
    if (!RigFits(*data, config, i)) return nullptr;
    if (!nested) StoreReplay(CommandIDs::BUYRIG, -1, {i});
    const Fix64 price(config.RigPrice);
    BookSpending(&LevelStats::SpentOnRig, price);  // a rig the player already owns counts in full, too
    Fix64 moneySpent;
    if (data->OwnedRigs < 1) {
        data->Money -= price;
        moneySpent = price;
    } else {
        --data->OwnedRigs;
    }
    Rig& rig = *CreateRig_(i);
    if (RigBought) RigBought.Raise(*this, {rig, price});
    if (PositionedObjectBought) PositionedObjectBought.Raise(*this, {{rig.Position, Fix32::Zero()}, moneySpent});
    return &rig;
}

Rig* Level::CreateRig_(Fix32 i) {
    if (!RigFits(*data, config, i)) return nullptr;
    const int index = data->Rigs.Count();
    Rig& rig = data->Rigs.Add(*this, i, index);
    Elbow& elbow = CreateElbow({i, Fix32::Zero()});
    elbow.RigIndex = index;
    elbow.DrillerRigIndex = index;
    elbow.Finish();
    if (IsDeepMode()) elbow.Closed = true;
    rig.ElbowIndex = elbow.index;
    if (RigCreated) RigCreated.Raise(*this, {rig});
    if (config.RigDrillPrice == 0) UpgradeRigDrill(rig, true);
    return &rig;
}

bool Level::UpgradeRigSpeed(Rig& rig) {
    if (RigIsMaxSpeedTier(config, rig) || !Takes(CommandIDs::UPGRADERIGSPEED)) return false;
    if (!CanAffordRigSpeedUpgrade(*data, config, rig)) {
        if (IsReplay) throw InvalidReplayActionException("Could not afford to buy rig speed upgrade.");
        return false;
    }
    Elbow& elbow = rig.Elbow();
    const Fix64 price(GetRigSpeedUpgradePrice(config, rig));
    BookSpending(&LevelStats::SpentOnSpeedUpgrade, elbow.SpeedTier, price);
    StoreReplay(CommandIDs::UPGRADERIGSPEED, rig.index);
    data->Money -= price;
    ++elbow.SpeedTier;
    if (elbow.ElbowSpeedUpgraded) elbow.ElbowSpeedUpgraded.Raise(*this, {elbow});
    PropagateElbowUpgrades(elbow);
    if (rig.RigBoughtSpeedUpgrade) rig.RigBoughtSpeedUpgrade.Raise(*this, {rig, price});
    return true;
}

bool Level::UpgradeRigDrill(Rig& rig, bool nested) {
    if (!RigDrillUpgradeAvailable(config, rig) || !Takes(CommandIDs::UPGRADERIGDRILL)) return false;
    if (!CanAffordRigDrillUpgrade(*data, config)) {
        constexpr Base::Log log("Level");
        log.Warn("Could not afford rig drill upgrade (${}/${}).", data->Money.ToString(),
                 config.RigDrillPrice.ToString());
        // A new rig whose free drill was refused for debts was refused it in play, too: the recording holds.
        if (IsReplay && !nested) throw InvalidReplayActionException("Could not afford to buy drill upgrade.");
        return false;
    }
    Elbow& elbow = rig.Elbow();
    const Fix64 price(config.RigDrillPrice);
    BookSpending(&LevelStats::SpentOnDrillUpgrade, price);
    if (!nested) StoreReplay(CommandIDs::UPGRADERIGDRILL, rig.index);
    elbow.HasDrill = true;
    if (elbow.ElbowDrillUpgraded) elbow.ElbowDrillUpgraded.Raise(*this, {elbow});
    data->Money -= price;
    PropagateElbowUpgrades(elbow);
    if (rig.RigBoughtDrillUpgrade) rig.RigBoughtDrillUpgrade.Raise(*this, {rig, price});
    return true;
}

}  // namespace Gushmere
