/*
 * Builds a level in which tests lay out joints, pipes, wells, rock and lava by hand and then
 * advance it tick by tick. Rigs are bought through the level, while pipes, rock and lava are put
 * straight into its data, so they bypass the purchase. All helpers work on the one level owned
 * here, and Data refers to the data of that same level. Several helpers are named like the types
 * they return, which is why those types are written with their namespace.
 */
#pragma once

#include <memory>

#include "core/level/Level.hpp"
#include "tests/Test.hpp"

// An empty level with simple rules: a tick takes a second, pipes advance by 10 per tick and cost 2 per unit, joints
// cost 10.
struct PipeField {
    static Gushmere::LevelConfig Rules() {
        using Gushmere::Fix32;
        Gushmere::LevelConfig rules;
        rules.TickDelay = Fix32(1);
        rules.Calendar = {30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30};
        rules.LastMonth = 12;
        rules.LevelDuration = Fix32(3600);
        rules.LevelHalfWidth = Fix32(400);
        rules.LevelHeight = Fix32(300);
        rules.GroundCellSize = Fix32(10);
        rules.GroundVisibilityStartFactor = Fix32(1);
        rules.GroundVisibilityFullMonth = Fix32(1);
        rules.WellOilFactor = Fix32(1);
        rules.WellGasFactor = Fix32(1);
        rules.WellWaterFactor = Fix32(1);
        rules.RigHalfWidth = Fix32(10);
        rules.RigOilCapacity = Fix32(100);
        rules.RigRequiredFreeSpace = Fix32(20);
        rules.RigTimer = Fix32(3);
        rules.RigDrillPrice = Fix32(50);
        rules.RigSpeedPrice = {Fix32(30)};
        rules.ElbowMinDistance = Fix32(5);
        rules.ElbowPrice = Fix32(10);
        rules.ElbowWrapPrice = Fix32(7);
        rules.ElbowOilStorage = Fix32(100);
        rules.ElbowGasStorage = Fix32(100);
        rules.ElbowWaterStorage = Fix32(100);
        rules.ElbowMaxBranch = Fix32(4);
        // The first entry applies to a new pipe: with a tick of one second, a speed of 10 gives 10
        // units per tick, which cost 10 * 2 = 20.
        rules.PipeUnitPrice = {Fix32(2), Fix32(1), Fix32(3)};
        rules.PipeDrillSpeed = {Fix32(10), Fix32(20)};
        rules.PipeOilTransfer = {Fix32(40), Fix32(80)};
        rules.PipeGasTransfer = {Fix32(40), Fix32(80)};
        rules.PipeWaterTransfer = {Fix32(40), Fix32(80)};
        // Multipliers of 1 keep water and rock from changing speeds and costs unless a test sets
        // them.
        rules.DrillWaterSpeedMultiplier = Fix32(1);
        rules.DrillWaterCostMultiplier = Fix32(1);
        rules.DrillWaterRockCostMultiplier = Fix32(1);
        rules.RockDrillingSpeedMultiplier = Fix32(1);
        return rules;
    }

    explicit PipeField(const Gushmere::LevelConfig& rules = Rules())
        : Level(Gushmere::Level::CreateEmpty(rules, Gushmere::LCPrng::GushmereClassic(1), {}, true, true)),
          Data(Level->Data()) {
        Data.Money = Gushmere::Fix64(10000);
    }

    // The place must be free and the money sufficient, because the result of BuyRig is used
    // without a check for null.
    Gushmere::Rig& Rig(int i) { return *Level->BuyRig(Gushmere::Fix32(i)); }

    // Adds a finished joint, as if a pipe had just reached it.
    Gushmere::Elbow& Elbow(int i, int j) {
        Gushmere::Elbow& elbow = Level->CreateElbow({i, j});
        elbow.Finish();
        return elbow;
    }
    // Adds a finished pipe without paying for it.
    Gushmere::Pipe& Pipe(Gushmere::Elbow& from, Gushmere::Elbow& to) {
        Gushmere::Pipe& pipe = Data.Pipes.Add(*Level, from.index, to.index, Data.Pipes.Count(), true, 0);
        // A start of one together with an end of zero is the state of a completed pipe, so no
        // drilling remains to be done.
        pipe.ProgressStart = Gushmere::Fix32::One();
        pipe.ProgressEnd = Gushmere::Fix32::Zero();
        return pipe;
    }

    // Adds a diamond-shaped well with these fluids.
    Gushmere::Well& Well(int i, int j, int radius, const Gushmere::Container& supply) {
        Gushmere::Well& well = Level->CreateOilWellWithCorners({i, j}, Gushmere::Fix32(radius), {});
        // Set after creation, so the well holds exactly this supply whatever it was created with.
        well.Supply = supply;
        return well;
    }
    void Rock(int left, int top, int right, int bottom, bool hard = false) {
        Data.RockWells.push_back(std::make_shared<Gushmere::RockWell>(Box(left, top, right, bottom), hard));
    }
    void Lava(int left, int top, int right, int bottom) {
        const Gushmere::GamePosition a(left, top), b(right, top), c(right, bottom), d(left, bottom);
        // Lava needs its outline besides the triangles. The segments run from corner to corner and
        // return to the first, so the outline is closed.
        Data.LavaWells.emplace_back(Box(left, top, right, bottom),
                                    std::vector<Gushmere::LineSegment>{{a, b}, {b, c}, {c, d}, {d, a}});
    }

    void Ticks(int count) {
        for (int i = 0; i < count; ++i) Level->DoTick();
    }
    // Rounds to the nearest whole amount, so a small fixed-point error does not upset a
    // comparison.
    int Money() const { return Gushmere::Fix64::RoundToInt(Data.Money); }

    // Must stay declared before Data: members are initialised in the order of declaration, and
    // Data is taken from this level.
    std::unique_ptr<Gushmere::Level> Level;
    Gushmere::LevelData& Data;

private:
    // Returns a rectangle as two triangles. Points exactly on their common diagonal belong to neither.
    static std::vector<Gushmere::Triangle> Box(int left, int top, int right, int bottom) {
        // The common diagonal runs from the left top to the right bottom corner. For Box(0, 10,
        // 20, 30) it passes through (10, 20), so a test should not probe that point.
        return {{{left, top}, {right, top}, {right, bottom}}, {{left, top}, {right, bottom}, {left, bottom}}};
    }
};
