/*
 * Provides a level with round prices, sizes and rates, so that tests can work out the expected
 * results by hand. Tests buy through Field, change the state directly through Data and let time
 * pass with Ticks. Field and Data both refer to the level held by Owned, so they are valid only as
 * long as this object lives. A test that needs other rules changes a copy of Rules() and passes it
 * to the constructor.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/level/Level.hpp"

// A level with empty ground and simple rules, in which nothing happens by itself.
struct SmallLevel {
    // Must stay the first member, because Field and Data are initialised from it in the order of
    // declaration.
    std::unique_ptr<Gushmere::Level> Owned;
    Gushmere::Level& Field;
    Gushmere::LevelData& Data;

    explicit SmallLevel(const Gushmere::LevelConfig& rules = Rules(), bool recording = false)
        : Owned(
              Gushmere::Level::CreateEmpty(rules, Gushmere::LCPrng::GushmereClassic(7), std::nullopt, recording, true)),
          Field(*Owned),
          Data(Owned->Data()) {
        // Tests subtract prices from this amount, so changing it changes their expected sums.
        Data.Money = Gushmere::Fix64(5000);
    }

    void Ticks(int count) {
        for (int i = 0; i < count; ++i) Field.DoTick();
    }
    // Puts the buyer straight into the data, without a check for free space. Only the oil
    // equilibrium is set; a test that needs the other products must set theirs.
    Gushmere::Company& AddBuyer(int position) {
        Gushmere::Company& buyer = Data.Companies.Add(0);
        buyer.Position = Gushmere::Fix32(position);
        buyer.OilEquilibrium = Gushmere::Fix32::One();
        return buyer;
    }
    // Rounds down, so 4599.5 counts as 4599 and a balance never looks higher than it is.
    int Money() const { return Gushmere::Fix64::FloorToInt(Data.Money); }

    static Gushmere::LevelConfig Rules() {
        using Gushmere::Fix32;
        // The generic parameter hands whole numbers and fractions to Fix32 in their own type, so
        // 0.0625 is not cut to an integer.
        const auto f = [](auto value) { return Fix32(value); };
        Gushmere::LevelConfig r;
        // A sixteenth of a second, so 16 ticks are one second. Being a power of two, it has no
        // rounding error in binary.
        r.TickDelay = f(0.0625);
        r.Calendar = {30, 30, 30, 30};
        // Equals the number of months in the calendar; change both together.
        r.LastMonth = 4;
        r.LevelDuration = f(480);
        r.LevelHalfWidth = f(400);
        r.LevelHeight = f(300);
        r.WellOilFactor = r.WellGasFactor = r.WellWaterFactor = f(1);
        r.GroundCellSize = f(20);
        r.GroundVisibilityStartFactor = f(0.5);
        r.GroundVisibilityFullMonth = f(2);
        // The half widths decide how close buildings can stand: a rig and a silo touch at a
        // distance of 20 + 15 = 35. The building tests contain such sums, so they must follow a
        // change here.
        r.RigHalfWidth = f(20);
        r.RigPrice = f(400);
        r.RigOilCapacity = f(100);
        // Longer than the whole level of 480, which keeps this timer from interfering with tests.
        r.RigTimer = f(1000);
        // One price for each upgrade step: the first costs 100, the second 200, and a third is not
        // possible.
        r.RigSpeedPrice = {f(100), f(200)};
        r.RigDrillPrice = f(250);
        r.SiloHalfWidth = f(15);
        r.SiloPrice = {f(300), f(150), f(200)};
        r.SiloOilStorage = {f(200), f(400), f(800)};
        r.SuperSiloPrice = f(500);
        r.SuperSiloUpgradeTier = f(1.5);
        r.SuperSiloUpgradeDistance = f(100);
        r.SuperSiloHalfWidth = f(30);
        r.SuperSiloOilStorage = f(1600);
        r.RefineryHalfWidth = f(20);
        r.RefineryPrice = r.SiloConversionPrice = f(600);
        r.RefinerySpeedMultiplier = f(1);
        // Amounts per second: 16 ticks use 4 oil and 1 water and yield 2 petrol. With 100 of each
        // supply, the oil runs out first, after 25 seconds.
        r.RefineryOilConsumption = f(4);
        r.RefineryPetrolProduction = f(2);
        r.RefineryWaterConsumption = f(1);
        r.RefineryOilStorage = f(300);
        r.RefineryWaterStorage = f(100);
        r.RefineryPetrolStorage = f(100);
        r.RefineryOilBurnRate = f(8);
        r.RefineryOverheatTimer = f(1);
        r.RefineryExplodedProductionMultiplier = f(0.5);
        r.RefineryBoostProductionMultiplier = f(2);
        r.RefineryRepairable = true;
        r.RefineryRepairCost = f(100);
        r.ElbowMinDistance = f(8);
        r.ElbowPrice = f(10);
        r.ElbowOilStorage = r.ElbowGasStorage = r.ElbowWaterStorage = f(20);
        r.ElbowMaxBranch = f(5);
        r.PipeUnitPrice = {f(1), f(1)};
        r.PipeDrillSpeed = {f(40)};
        r.PipeOilTransfer = r.PipeGasTransfer = r.PipeWaterTransfer = {f(10), f(20)};
        r.WagonPrice = f(150);
        r.WagonUpgradePrice = {f(300)};
        r.WagonTransfer = {f(16)};
        r.WagonOilStorage = {f(40), f(60)};
        r.WagonHerd = f(5);
        r.WagonMaxSpeed = {f(60)};
        r.WagonAcceleration = {f(40)};
        r.WagonDeceleration = {f(40)};
        r.WagonRange = f(4);
        r.WagonBrakingDistanceFactor = f(1);
        r.WagonMaxSpeedWharfing = f(3);
        r.WagonAIInterval = f(1);
        r.WagonAIIgnorePrio = f(-1000);
        r.WagonAIRigRoomPrioFactor = f(1);
        r.WagonAIRigFillPrioExponent = f(1);
        r.WagonAIRigFillPrioFactor = f(100);
        r.WagonAIUnloadSiloFillPrio = f(50);
        r.WagonAILoadSiloFillPrio = f(10);
        r.WagonAILoadSiloFillPrioFactor = f(40);
        r.WagonAICompanyPrioFactor = f(100);
        r.CompanyHalfWidth = f(30);
        r.CompanyChangeProductTime = f(1);
        r.DowserPrice = f(80);
        r.DowserSpeed = f(100);
        r.DowserMinSearchTimes = f(1);
        r.DowserMaxSearchTimes = f(3);
        r.DowserNoWellSearchTimes = f(1);
        r.DowserDistancePerSearch = f(100);
        r.DowserMaxSearchDepthFactor = f(1);
        // Factors and an exponent of 1 leave the values they apply to unchanged.
        r.DowserPriorityDistanceFactor = r.DowserPriorityDepthFactor = r.DowserPriorityDepthExponent = f(1);
        r.ScannerBasePrice = f(50);
        r.ScannerBaseRadius = f(30);
        r.ScannerMaxRadius = f(90);
        r.ScannerGrowSpeed = f(16);
        r.ScannerRadiusPrice = f(0.05);
        r.ScannerPriceExponent = f(1);
        r.ScannerLifetime = f(1);
        r.ScannerUncoverInterval = f(10);
        r.ScannerUncoverIntensity = f(2);
        r.MolePrice = f(120);
        r.MoleCells = f(3);
        r.MoleCellTime = f(1);
        r.MoleCellTimeItemFactor = f(0.5);
        r.MoleSpeed = f(100);
        r.MoleHorizontalDistance = r.MoleVerticalDistance = f(80);
        r.MoleMinDistance = f(20);
        r.MolePickupDiamond = f(1);
        r.DiamondRadius = f(10);
        r.DynamiteInnerExplosionRadius = f(30);
        r.DynamiteOuterExplosionRadius = f(60);
        r.DynamiteExplosionDelay = f(1);
        r.ExtraDaysFromDiamond = f(10);
        return r;
    }
};
