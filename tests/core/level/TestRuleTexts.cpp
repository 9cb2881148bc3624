/*
 * Loads the JSON texts of level rules and checks the ranges and relations between values that a
 * level depends on. The strict reading comes first, so a text with a missing or unknown key fails
 * before its values are looked at. One case looks at the priorities that steer wagons. The last
 * case works the other way round: it spoils valid rules and expects that both creating a level and
 * TryRules refuse them.
 */
#include <algorithm>
#include <filesystem>

#include "base/Files.hpp"
#include "core/level/Level.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"
#include "tests/folders/Folders.hpp"

using namespace Gushmere;

namespace {
// Subfolders aren't searched, and the order of the files is unspecified. A missing folder throws
// an exception.
std::vector<std::filesystem::path> RuleTexts() {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(SourceFolder + "/data/rules/Configs/level"))
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    return files;
}

LevelConfig Read(const std::filesystem::path& file) {
    return FromJsonStrictly<LevelConfig>(Base::ReadText(file));  // throws an exception for missing and unknown keys
}

template <class List>
bool Ascends(const List& list) {
    // The check for an empty list must come first, because it protects the access to the first
    // element. Starting at 0 means that no amount from 0 upwards lies below the first threshold.
    // Equal neighbours are allowed, so 0, 5, 5 passes.
    return !list.Empty() && list[0] == 0 && std::is_sorted(list.begin(), list.end());
}
}  // namespace

TEST_CASE("Every text of level rules names every rule, with values that levels support") {
    // Without this minimum, an empty folder would pass, since the loop would have nothing to
    // check.
    REQUIRE(RuleTexts().size() >= 4);
    for (const auto& file : RuleTexts()) {
        CAPTURE(file.filename().string());
        const LevelConfig r = Read(file);
        CHECK(r.LevelDuration / r.TickDelay < 32767);
        // A duration of zero, or a negative one, would pass the upper limit above.
        CHECK(r.LevelDuration / r.TickDelay > 0);
        CHECK(r.LastMonth >= 1);
        CHECK(r.LastMonth <= r.Calendar.Count());
        CHECK(r.GroundVisibilityFullMonth >= 1);
        // The month can be a fraction and is rounded down: 12.5 still fits a calendar with 12
        // months.
        CHECK(Fix32::FloorToInt(r.GroundVisibilityFullMonth) <= r.Calendar.Count());
        CHECK(r.LevelHalfWidth == 400);
        // For a horizontal distance of 100, the minimum must be less than 50.
        CHECK(r.MoleMinDistance < r.MoleHorizontalDistance / 2);
        CHECK(r.ElbowMinDistance > 0);
        for (const auto* perBuyer : {&r.CompanyMinPrices, &r.CompanyMinPetrolPrices, &r.CompanyMinWaterPrices,
                                     &r.CompanyElbowAvailable, &r.CompanySwitchAvailable})
            CHECK(perBuyer->Count() == 2);
        CHECK(r.RefineryPrice == r.SiloConversionPrice);
        // Index 99 is meant to lie beyond the table, which gives the last tier. A super silo must
        // therefore hold at least twice as much as a fully upgraded silo.
        CHECK(r.SuperSiloOilStorage >= r.SiloOilStorage.AtOrLast(99) * 2);
        CHECK(Ascends(r.CompanyMinGasPriceChangeThreshold));
        CHECK(Ascends(r.CompanyMaxGasPriceChangeThreshold));
        // The changes and their thresholds are parallel lists, so each threshold needs its own
        // change.
        CHECK(r.CompanyMinGasPriceChange.Count() == r.CompanyMinGasPriceChangeThreshold.Count());
        CHECK(r.CompanyMaxGasPriceChange.Count() == r.CompanyMaxGasPriceChangeThreshold.Count());
        for (const auto* table : {&r.RigSpeedPrice, &r.WagonUpgradePrice})
            CHECK(table->Present());  // the array must exist, but may be short: upgrades add further prices
        // These tables need a first entry, as it holds the value that applies before any upgrade.
        for (const auto* table :
             {&r.PipeDrillSpeed, &r.PipeOilTransfer, &r.PipeGasTransfer, &r.PipeWaterTransfer, &r.WagonOilStorage,
              &r.WagonTransfer, &r.WagonMaxSpeed, &r.WagonAcceleration, &r.WagonDeceleration, &r.SiloPrice})
            CHECK_FALSE(table->Empty());
        CHECK(r.RefineryOilConsumption > 0);
        CHECK(r.RefineryWaterConsumption > 0);
        CHECK(r.WellOilFactor > 0);
        if (r.IsDeepMode) {
            CHECK(r.LevelHeight < 32000);
            // The checkpoints must divide the height evenly: with a distance of 500, a height of
            // 3000 passes and 3200 doesn't.
            CHECK(r.LevelHeight % r.DeepModeCheckpointDist == 0);
        } else {
            CHECK(r.LevelHeight == 300);
        }
    }
}

TEST_CASE("Wagons prefer rigs that are filling up, and avoid useless targets") {
    for (const auto& file : RuleTexts()) {
        CAPTURE(file.filename().string());
        const LevelConfig r = Read(file);
        CHECK(r.WagonAIIgnorePrio < -500);
        // A negative factor makes a target less attractive the further away it is; a positive one
        // would send wagons to the most distant silo.
        CHECK(r.WagonAISiloDistancePrioFactor < 0);
        CHECK(r.WagonAIRefineryDistancePrioFactor < 0);
        CHECK(r.IdleSpotExistingWagonPrio < 0);
        CHECK(r.IdleSpotObjectDistancePrio < 0);
        CHECK(r.IdleSpotObjectDistancePrioFactor < 0);
        CHECK(r.RigFillPredictionWagonFactor < 0);
        // Collecting from a full silo has a lower priority than emptying a half-full rig.
        const Fix32 halfFullRig = r.WagonAIRigRoomPrioFactor * r.WagonAIRigFillPrioFactor *
                                  Fix32::Pow(Fix32::Half(), r.WagonAIRigFillPrioExponent);
        // A full silo has a fill of 1, so its factor counts completely. The rig's fill of one half
        // is raised to the exponent first: with an exponent of 2, a quarter of its two factors
        // remains.
        CHECK(r.WagonAILoadSiloFillPrio + r.WagonAILoadSiloFillPrioFactor < halfFullRig);
    }
}

TEST_CASE("Rules that don't allow a playable level are refused everywhere, with their names") {
    using Rules = LevelConfig;
    // Each name must occur in the message of the exception. Some rows break a limit on a derived
    // number: a delay of 1/1000 makes about 1000 ticks per unit of duration, so a duration of 33
    // already exceeds 32767. In the row about ground cells, a height of 24000 is below the height
    // limit, but cells of size 4 give 6000 rows of 200 cells across a width of 800.
    struct {
        const char* Name;
        void (*Change)(Rules& rules);
    } const lies[] = {
        {"TickDelay", [](Rules& rules) { rules.TickDelay = Fix32::Zero(); }},
        {"ticks in LevelDuration", [](Rules& rules) { rules.TickDelay = Fix32::Ratio(1, 1000); }},
        {"LevelHalfWidth", [](Rules& rules) { rules.LevelHalfWidth = Fix32(100); }},
        {"LevelHeight", [](Rules& rules) { rules.LevelHeight = Fix32(32000); }},
        {"GroundCellSize", [](Rules& rules) { rules.GroundCellSize = Fix32::FromRaw(1); }},
        {"cells in the ground",
         [](Rules& rules) { rules.LevelHeight = Fix32(24000), rules.GroundCellSize = Fix32(4); }},
        {"months in Calendar", [](Rules& rules) { rules.Calendar = Tiers(std::vector<int32_t>(55'000, 1)); }},
        {"MoleMinDistance", [](Rules& rules) { rules.MoleMinDistance = rules.MoleHorizontalDistance; }},
        {"MoleMinDistance", [](Rules& rules) { rules.MoleHorizontalDistance = rules.MoleMinDistance = Fix32(500); }},
    };
    for (const auto& lie : lies) {
        CAPTURE(lie.Name);
        // Each round starts from valid rules, so that one change alone is responsible for the
        // refusal.
        LevelConfig rules = Testing::ClassicRules();
        lie.Change(rules);
        CHECK_THROWS_WITH_AS(Testing::BareLevel(rules), doctest::Contains(lie.Name), UnplayableRules);
        CHECK_THROWS_AS(TryRules(rules), UnplayableRules);
    }
}
