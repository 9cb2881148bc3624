/*
 * Sells, upgrades and combines silos. Commands are checked first, then recorded, paid and carried
 * out, and finally announced through events. CreateSilo neither charges nor records anything, so
 * BuySilo_ does both before calling it. Combining two silos moves their stock to a new super silo,
 * while the old ones stay in the list, marked as merged.
 */
#include <array>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

// The price belongs to the next tier: a silo at tier 0 pays SiloPrice[1]. At the highest tier
// there is no next entry to read.
Fix32 GetSiloUpgradePrice(const LevelConfig& config, const Silo& silo) {
    return SiloIsMaxTier(config, silo) ? Fix32::Zero() : config.SiloPrice[silo.Tier + 1];
}

Silo* Level::BuySilo_(Fix32 i, bool nested) {
    if (!AcceptsCommand(CommandIDs::BUYSILO)) return nullptr;
    if (!CanAffordSilo(*data, config))
        return Refuse(CouldNotAffordException("Could not afford to buy silo while we are playing a replay"));
    // CreateSilo repeats this test and returns null if it fails, so it must pass before money is
    // taken and the result is dereferenced.
    if (!SiloFits(*data, config, i)) return nullptr;
    if (!nested) StoreReplay(CommandIDs::BUYSILO, -1, {i});
    const Fix64 price = Pay(Fix64(SiloPrice(config)), &LevelStats::SpentOnSilo);
    Silo& silo = *CreateSilo(i);
    if (SiloBought) SiloBought.Raise(*this, {silo, price});
    ReportPurchase({silo.Position, Fix32::Zero()}, price);
    return &silo;
}

Silo* Level::CreateSilo(Fix32 i) {
    if (!SiloFits(*data, config, i)) return nullptr;
    Silo& silo = data->Silos.Add(*this, i, data->Silos.Count());
    if (SiloCreated) SiloCreated.Raise(*this, {silo});
    return &silo;
}

bool Level::UpgradeSilo(Silo& silo) {
    if (!AcceptsCommand(CommandIDs::UPGRADESILO)) return false;
    if (!CanAffordSiloUpgrade(*data, config, silo))
        return Refuse(CouldNotAffordException("Could not afford to upgrade silo while we are playing a replay"));
    if (SiloIsMaxTier(config, silo)) return false;
    StoreReplay(CommandIDs::UPGRADESILO, silo.index);
    // Price and statistics depend on the old tier: a silo at tier 1 pays SiloPrice[2], and only
    // then becomes tier 2.
    Pay(Fix64(GetSiloUpgradePrice(config, silo)), &LevelStats::SpentOnSiloUpgrade, silo.Tier);
    ++silo.Tier;
    if (silo.SiloUpgraded) silo.SiloUpgraded.Raise(*this, {silo});
    return true;
}

bool CanCombineSilos(const LevelConfig& config, const Silo& s1, const Silo& s2) {
    // A fractional tier is rounded down, so 2.5 accepts silos from tier 2.
    const int leastTier = Fix32::FloorToInt(config.SuperSiloUpgradeTier);
    const auto stands = [&](const Silo& silo) { return !silo.Merged && !silo.Converted && silo.Tier >= leastTier; };
    return SuperSiloAvailable(config) && &s1 != &s2 && stands(s1) && stands(s2) &&
           Fix32::Abs(s1.Position - s2.Position) <= config.SuperSiloUpgradeDistance;
}

SuperSilo* Level::BuySuperSilo(Silo& s1, Silo& s2) {
    if (!AcceptsCommand(CommandIDs::BUYSUPERSILO) || !CanCombineSilos(config, s1, s2)) return nullptr;
    if (!CanAffordSuperSilo(*data, config))
        return Refuse(CouldNotAffordException("Could not afford to buy super silo while we are playing a replay"));
    StoreReplay(CommandIDs::BUYSUPERSILO, s1.index, {Fix32(s2.index)});
    const Fix64 price = Pay(Fix64(config.SuperSiloPrice), &LevelStats::SpentOnSuperSilo);
    const Fix32 position = TMath::Mean(std::array{s1.Position, s2.Position});
    SuperSilo& super = data->SuperSilos.Add(position, data->SuperSilos.Count());
    super.Supply = s1.Supply + s2.Supply;
    // The stock now belongs to the super silo. UnsoldSupply sums both kinds of silo and would
    // count it twice if it stayed here.
    s1.Supply = s2.Supply = Container::Empty();
    s1.Merged = s2.Merged = true;
    if (s1.SiloMerged) s1.SiloMerged.Raise(*this, {s1});
    if (s2.SiloMerged) s2.SiloMerged.Raise(*this, {s2});
    if (SuperSiloBought) SuperSiloBought.Raise(*this, {super, price});
    ReportPurchase({position, Fix32::Zero()}, price);
    return &super;
}

}  // namespace Gushmere
