/*
 * Supplies the texts, prices and targets of the upgrade buttons on rigs and silos, and keeps merge
 * buttons in step with the silos. The rig buttons and the upgrade and convert buttons look up
 * their building through the parent view whenever they need it. A merge button instead gets its
 * pair from SiloMergeManager, right after it is created. The manager's Update first drops pairs
 * that no longer fit and then adds new ones.
 */
#include "client/hud/upgrades/BuildingOffers.hpp"

#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/views/RigScript.hpp"
#include "client/level/views/SiloScript.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RigUpgradeDrillButton);
ENGINE_COMPONENT(RigUpgradeSpeedButton);
ENGINE_COMPONENT(SiloUpgradeButton);
ENGINE_COMPONENT(SiloConvertButton);
ENGINE_COMPONENT(SiloMergeButton);
ENGINE_COMPONENT(SiloMergeManager);

// The button has to sit below a node with a RigScript; the silo buttons below need a SiloScript in
// the same way.
Rig& RigUpgradeDrillButton::GetRig() const { return GetNode().GetInParents<RigScript>()->Shown(); }
Rig& RigUpgradeSpeedButton::GetRig() const { return GetNode().GetInParents<RigScript>()->Shown(); }
Silo& SiloUpgradeButton::GetSilo() const { return GetNode().GetInParents<SiloScript>()->Shown(); }
Silo& SiloConvertButton::GetSilo() const { return GetNode().GetInParents<SiloScript>()->Shown(); }

std::string RigUpgradeDrillButton::Description() const { return Localization::GetString("upgrade_rig_hardness"); }

std::string RigUpgradeSpeedButton::Description() const {
    // Tier 0 uses the first text and compares entries 0 and 1; from tier 1 on, the second text is
    // used.
    const int tier = GetRig().Elbow().SpeedTier;
    const auto& speed = GetLevel().Config().PipeDrillSpeed;
    return DescribeGain(tier > 0 ? "upgrade_rig_speed_2" : "upgrade_rig_speed_1", speed.AtOrLast(tier),
                        speed.AtOrLast(tier + 1));
}

std::string SiloUpgradeButton::Description() const {
    const auto& storage = GetLevel().Config().SiloOilStorage;
    return DescribeGain("upgrade_silo", storage.AtOrLast(GetSilo().Tier), storage.AtOrLast(GetSilo().Tier + 1));
}

std::string SiloConvertButton::Description() const {
    // A silo that holds exactly the refinery's storage isn't too full.
    const bool isTooFull = GetSilo().Supply.Oil > GetLevel().Config().RefineryOilStorage;
    return Localization::GetString(isTooFull ? "refinery_convert_too_much_oil" : "convert_silo");
}

double SiloConvertButton::Price() const {
    // The button stays on offer while this silo can't be converted, so -1 takes the place of a
    // price.
    if (!CanConvertSiloToRefinery(GetLevel().Data(), GetLevel().Config(), GetSilo())) return -1;
    return GetSiloToRefineryConversionPrice(GetLevel().Config()).Double();
}

std::string SiloMergeButton::Description() const { return Localization::GetString("make_supersilo"); }

// Must run before IsOffered or Buy, which dereference both pointers. The silos are kept by
// address, not copied.
void SiloMergeButton::RegisterButton(Silo& left, Silo& right) {
    leftSilo = &left;
    rightSilo = &right;
}

void SiloMergeManager::Update() {
    Level& level = GetLevel();
    if (level.IsReplay || !SuperSiloAvailable(level.Config())) return;
    auto& silos = level.Data().Silos;
    const auto merge = [&](const Silo& a, const Silo& b) {
        return (SiloIsMaxTier(level.Config(), a) || SiloIsMaxTier(level.Config(), b)) &&
               CanCombineSilos(level.Config(), a, b);
    };
    std::erase_if(merges, [&](const Merge& one) {
        if (merge(silos[one.Left], silos[one.Right])) return false;
        // The handle is tested first, as the node may already be gone.
        if (one.Button) one.Button->Destroy();
        return true;
    });
    for (int left = 0; left < silos.Count(); ++left) {
        // Starting after `left` visits each pair once, with the smaller index first. `isThis`
        // relies on that order.
        for (int right = left + 1; right < silos.Count(); ++right) {
            const auto isThis = [&](const Merge& one) { return one.Left == left && one.Right == right; };
            if (!merge(silos[left], silos[right]) || std::any_of(merges.begin(), merges.end(), isThis)) continue;
            Node& node = GetNode().AddTemplate("level/merge_button");
            const Fix32 middle = (silos[left].Position + silos[right].Position) / Fix32::Two();
            node.SetPosition(ToWorld(GamePosition(middle, Fix32::Zero())) + Vec2{0, 6});
            node.Find<SiloMergeButton>("merge")->RegisterButton(silos[left], silos[right]);
            // Remembering the pair keeps the next frame from adding a second button for it.
            merges.push_back({left, right, &node});
        }
    }
}

}  // namespace Gushmere::Client
