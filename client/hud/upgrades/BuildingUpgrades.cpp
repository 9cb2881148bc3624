/*
 * Defines the upgrade buttons of rigs and silos together with the component that places the merge
 * buttons. Each button answers whether it is offered, what it says, what it costs and how it is
 * bought, and passes the purchase on to the level. RigOffer and SiloOffer find the building
 * through the parent view at each call, so those buttons store no target. SiloMergeButton belongs
 * to two silos and has no such parent, so SiloMergeManager hands it the pair after creating it.
 */
#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/level/views/RigScript.hpp"
#include "client/level/views/SiloScript.hpp"
#include "engine/scene/ComponentTypes.hpp"

// The upgrades that rigs and silos offer.
namespace Gushmere::Client {

using namespace Engine;

class RigOffer : public OfferButton {
protected:
    // Needs a RigScript on a node above the button, as the result is dereferenced at once.
    Rig& GetRig() const { return GetNode().GetInParents<RigScript>()->Shown(); }
};

class SiloOffer : public OfferButton {
public:
    bool IsSilo() const override { return true; }

protected:
    // Looked up anew at each call, so tier and supply are those of the silo that the view shows
    // now.
    Silo& GetSilo() const { return GetNode().GetInParents<SiloScript>()->Shown(); }
};

class RigUpgradeDrillButton : public RigOffer {
public:
    bool IsOffered() const override { return RigDrillUpgradeAvailable(GetLevel().Config(), GetRig()); }
    std::string Description() const override { return Localization::GetString("upgrade_rig_hardness"); }
    // Depends on the configuration alone, so it is the same for all rigs, unlike the price of a
    // speed upgrade.
    double Price() const override { return RigDrillUpgradePrice(GetLevel().Config()).Double(); }
    bool Buy() override { return GetLevel().UpgradeRigDrill(GetRig(), false); }
};
ENGINE_COMPONENT(RigUpgradeDrillButton);

class RigUpgradeSpeedButton : public RigOffer {
public:
    bool IsOffered() const override { return !RigIsMaxSpeedTier(GetLevel().Config(), GetRig()); }

    std::string Description() const override {
        const int tier = GetRig().Elbow().SpeedTier;
        const auto& speed = GetLevel().Config().PipeDrillSpeed;
        // A rig at tier 1 gets the second text, with the speeds of tiers 1 and 2.
        return DescribeGain(tier > 0 ? "upgrade_rig_speed_2" : "upgrade_rig_speed_1", speed.AtOrLast(tier),
                            speed.AtOrLast(tier + 1));
    }

    double Price() const override { return GetRigSpeedUpgradePrice(GetLevel().Config(), GetRig()).Double(); }
    bool Buy() override { return GetLevel().UpgradeRigSpeed(GetRig()); }
};
ENGINE_COMPONENT(RigUpgradeSpeedButton);

class SiloUpgradeButton : public SiloOffer {
public:
    bool IsOffered() const override { return !SiloIsMaxTier(GetLevel().Config(), GetSilo()); }

    std::string Description() const override {
        const auto& storage = GetLevel().Config().SiloOilStorage;
        // Shows the gain as the storage of the current tier against that of the next.
        return DescribeGain("upgrade_silo", storage.AtOrLast(GetSilo().Tier), storage.AtOrLast(GetSilo().Tier + 1));
    }

    double Price() const override { return GetSiloUpgradePrice(GetLevel().Config(), GetSilo()).Double(); }
    bool Buy() override { return GetLevel().UpgradeSilo(GetSilo()); }
};
ENGINE_COMPONENT(SiloUpgradeButton);

// Offers to convert a silo into a refinery, if the silo holds no more oil than a refinery can store.
class SiloConvertButton : public SiloOffer {
public:
    // Asks the level's rules and not this silo, so the offer remains while the silo is too full.
    // Description and Price deal with that case.
    bool IsOffered() const override { return Gushmere::IsOffered(GetLevel().Config(), CommandIDs::SILOTOREFINERY); }

    std::string Description() const override {
        // Compares strictly: with a refinery storage of 100, a silo holding 100 gets the normal
        // text and one holding 101 the warning.
        const bool isTooFull = GetSilo().Supply.Oil > GetLevel().Config().RefineryOilStorage;
        return Localization::GetString(isTooFull ? "refinery_convert_too_much_oil" : "convert_silo");
    }

    double Price() const override {
        // A negative price marks a conversion that isn't possible at the moment.
        if (!CanConvertSiloToRefinery(GetLevel().Data(), GetLevel().Config(), GetSilo())) return -1;
        return GetSiloToRefineryConversionPrice(GetLevel().Config()).Double();
    }

    bool Buy() override { return GetLevel().ConvertSiloToRefinery(GetSilo()); }
};
ENGINE_COMPONENT(SiloConvertButton);

// Appears between two silos that can be merged into a super silo.
class SiloMergeButton : public OfferButton {
public:
    // Call this before the button is asked for its offer or bought, since both pointers are null
    // until then.
    void RegisterButton(Silo& left, Silo& right) {
        leftSilo = &left;
        rightSilo = &right;
    }

    // Checks only that the two can be combined. That one of them has its maximum size is up to
    // SiloMergeManager, which removes the button otherwise.
    bool IsOffered() const override { return CanCombineSilos(GetLevel().Config(), *leftSilo, *rightSilo); }
    std::string Description() const override { return Localization::GetString("make_supersilo"); }
    double Price() const override { return GetLevel().Config().SuperSiloPrice.Double(); }
    bool Buy() override { return GetLevel().BuySuperSilo(*leftSilo, *rightSilo); }
    bool IsSilo() const override { return true; }
    bool IsReportedByLevel() const override { return true; }

private:
    Silo *leftSilo = nullptr, *rightSilo = nullptr;
};
ENGINE_COMPONENT(SiloMergeButton);

// Adds a merge button between two neighbouring silos if one of them has its maximum size.
class SiloMergeManager : public LevelComponent {
public:
    void Update() override {
        Level& level = GetLevel();
        // Returns before touching the list, so recordings and levels without super silos get no
        // merge buttons.
        if (level.IsReplay || !SuperSiloAvailable(level.Config())) return;
        auto& silos = level.Data().Silos;
        // Used for removing and for adding alike, so that a button can't be added under one rule
        // and dropped under another.
        const auto merge = [&](const Silo& a, const Silo& b) {
            return (SiloIsMaxTier(level.Config(), a) || SiloIsMaxTier(level.Config(), b)) &&
                   CanCombineSilos(level.Config(), a, b);
        };
        // Runs before the search for new pairs, so a dropped pair that fits again later gets a
        // fresh button.
        std::erase_if(merges, [&](const Merge& one) {
            if (merge(silos[one.Left], silos[one.Right])) return false;
            if (one.Button) one.Button->Destroy();
            return true;
        });
        for (int left = 0; left < silos.Count(); ++left) {
            // Three silos give the pairs 0-1, 0-2 and 1-2, with no pair twice or reversed.
            for (int right = left + 1; right < silos.Count(); ++right) {
                const auto isThis = [&](const Merge& one) { return one.Left == left && one.Right == right; };
                // Skips pairs that already have a button; otherwise each frame would add another.
                if (!merge(silos[left], silos[right]) || std::any_of(merges.begin(), merges.end(), isThis)) continue;
                Node& node = GetNode().AddTemplate("level/merge_button");
                // Places the button halfway between the silos: positions 4 and 10 give 7. The
                // offset then moves it 6 units along Y.
                const Fix32 middle = (silos[left].Position + silos[right].Position) / Fix32::Two();
                node.SetPosition(ToWorld(GamePosition(middle, Fix32::Zero())) + Vec2{0, 6});
                node.Find<SiloMergeButton>("merge")->RegisterButton(silos[left], silos[right]);
                merges.push_back({left, right, &node});
            }
        }
    }

private:
    // Identifies a pair by its indices in the level's silos, with Left below Right, and holds the
    // node to destroy when the pair no longer fits.
    struct Merge {
        int Left, Right;
        Handle<Node> Button;
    };
    std::vector<Merge> merges;
};
ENGINE_COMPONENT(SiloMergeManager);

}  // namespace Gushmere::Client
