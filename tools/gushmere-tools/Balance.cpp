/*
 * Measures how well each play style does on each kind of land. Balance reads the rules of a land,
 * plays every style on the same seeds in parallel, and collects the results in a table by style
 * and seed. CountWins compares the styles seed by seed, and Print turns the results of one style
 * into a line of percentiles and shares. In deep mode the same columns hold the depth instead of
 * money.
 */
#include <algorithm>
#include <array>
#include <filesystem>
#include <iomanip>
#include <iostream>
#include <thread>

#include "core/level/ConfigModifiers.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "core/records/Json.hpp"
#include "tools/campaign-player/Workers.hpp"
#include "tools/gushmere-tools/Tool.hpp"

// Plays levels with the given rules, in every play style and on every kind of land, and prints the earnings.
namespace Gushmere::Tools {
namespace {

// Changes one field of the rules. With Tier at -1 the whole field is replaced; from 0 upwards only
// that tier is set, as for CompanyElbowAvailable with value 1 in tier 1.
struct Invention {
    std::string_view Field;
    double Value;
    int Tier = -1;
};

// A kind of land that campaigns sell, with its usual price and the upgrades that players usually own when it is sold.
struct Land {
    std::string_view Name;
    // Name of a rule text in the folder given to the tool, without its .json ending.
    std::string_view Rules;
    int Price;
    LevelGenInput Input;
    std::vector<Invention> Inventions;
};

LevelGenInput Ground(int oil, int gas, int water, int rocks, int hardRocks, int lava, bool bonusWell = false) {
    LevelGenInput input;
    input.StartingMoney = 2000;  // the same amount as in deep levels
    input.OilSupply = oil;
    input.GasSupply = gas;
    input.WaterSupply = water;
    input.RockAmount = rocks;
    input.HardRockAmount = hardRocks;
    input.LavaAmount = lava;
    input.BonusOilWell = bonusWell;
    return input;
}

// The deep land has price 0, and of its input just the money, rocks and water are used.
std::vector<Land> Lands() {
    return {
        {"poor", "classic", 2000, Ground(8000, 0, 0, 1, 0, 0, true), {}},
        {"rich", "classic", 4000, Ground(24000, 0, 0, 1, 0, 0, true), {}},
        {"rocky", "classic", 2000, Ground(15000, 0, 0, 8, 2, 0), {{"RigDrillPrice", 200}}},
        {"gassy",
         "classic",
         3000,
         Ground(13000, 2000, 0, 2, 0, 0),
         {{"MolePrice", 90}, {"MoleGasRadiusSquared", 10000}, {"CompanyElbowAvailable", 1, 1}}},
        {"lava", "vantrel", 3000, Ground(16000, 1500, 0, 3, 1, 5), {}},
        {"wet",
         "underground",
         3000,
         Ground(18000, 0, 4000, 2, 0, 0),
         {{"SiloConversionPrice", 350},
          {"RefineryPrice", 350},
          {"CompanySwitchAvailable", 1, 1},
          {"MoleWaterRadiusSquared", 10000}}},
        {"deep", "levelconfig_deep_mode", 0, Ground(0, 0, 900, 5, 0, 0), {}},
    };
}

// Money is the gain after paying for the land, or the depth in whole metres in deep mode, where
// Spilled is always 0.
struct Result {
    int Money;
    int Spilled;
};

// Creates a level of its own for each call and takes rules, land and style as constants, so that
// many calls can run side by side.
Result PlayOne(const LevelConfig& rules, const Land& land, const PlayStyle& style, uint64_t seed) {
    if (rules.IsDeepMode) {
        DeepModeLevelGenInput input;
        input.Seed = seed;
        input.StartingMoney = land.Input.StartingMoney;
        // In deep mode the amounts count for each checkpoint and not for the whole level.
        input.RockSupplyPerCheckpoint = land.Input.RockAmount;
        input.WaterSupplyPerCheckpoint = land.Input.WaterSupply;
        const auto level = Level::Create(rules, DeepModeLevelGenConfig::Classic(), input, std::nullopt, false, true,
                                         false, Level::LATEST_REPLAY_VERSION);
        PlayLevel(*level, style);
        return {Fix32::FloorToInt(GetDepthReached(level->Data()) / UnitsPerMetre), 0};
    }
    LevelGenInput input = land.Input;
    input.Seed = seed;
    const auto level = Level::Create(rules, LevelGenConfig::Classic(), input, std::nullopt, false, true, false,
                                     Level::LATEST_REPLAY_VERSION);
    level->Data().EstatePrice = land.Price;
    const int money = PlayLevel(*level, style);
    // A level that ends with 5200 on land for 2000 counts as 3200. A negative number means that
    // the land cost more than it brought in.
    return {money - land.Price, Fix64::FloorToInt(level->Stats->SpillageFine)};
}

// Reads the text afresh for each land, so the inventions of one land do not leak into the next.
LevelConfig ReadRules(const std::string& folder, const Land& land) {
    auto rules = FromJsonStrictly<LevelConfig>(ReadFile(folder + "/" + std::string(land.Rules) + ".json"));
    for (const Invention& invention : land.Inventions) {
        if (invention.Tier >= 0)
            ConfigTierSetter(std::string(invention.Field), Fix32(invention.Value), invention.Tier).Apply(rules);
        else
            ConfigReplacer(std::string(invention.Field), Fix32(invention.Value)).Apply(rules);
    }
    return rules;
}

// Returns for each style in how many levels it earned more than all others.
std::vector<int> CountWins(const std::vector<std::vector<Result>>& results) {
    std::vector<int> wins(results.size());
    for (size_t seed = 0; seed < results.front().size(); ++seed) {
        // Of equal results the first one is taken, so a tie goes to the style that comes first:
        // 500, 700 and 700 count for the second style. Each seed therefore has exactly one winner,
        // and the wins of all styles add up to the number of seeds.
        const auto best = std::ranges::max_element(results, {}, [&](const auto& levels) { return levels[seed].Money; });
        ++wins[static_cast<size_t>(best - results.begin())];
    }
    return wins;
}

// Takes the results as a copy because it sorts them. There must be at least one, since the shares
// divide by their number.
void Print(const PlayStyle& style, std::vector<Result> levels, int wins) {
    std::ranges::sort(levels, {}, &Result::Money);
    // With 200 levels, the 10th, 50th and 90th percentiles are the entries 20, 100 and 180 of the
    // sorted list. A percent below 100 keeps the index within it.
    const auto at = [&](size_t percent) { return levels[levels.size() * percent / 100].Money; };
    const auto count = static_cast<int>(levels.size());
    // Breaking even is not a gain. The share is cut to whole percents when printed: 67 of 200
    // levels give 33.
    const auto gains = std::ranges::count_if(levels, [](const Result& level) { return level.Money > 0; });
    double fines = 0;
    for (const Result& level : levels) fines += level.Spilled;
    std::cout << "  " << std::left << std::setw(12) << style.Name << std::right << std::setw(8) << at(10)
              << std::setw(8) << at(50) << std::setw(8) << at(90) << std::setw(6) << gains * 100 / count << '%'
              << std::setw(6) << wins * 100 / count << '%' << std::setw(7) << static_cast<int>(fines / count) << '\n';
}

}  // namespace

int Balance(Words words) {
    const Arguments arguments(words, {"--seeds", "--land", "--months"});
    if (arguments.Count() != 1) throw UsageError("The folder of the level rule texts is needed");
    const int seeds = arguments.Number("--seeds").value_or(200);
    if (seeds < 1) throw UsageError("--seeds needs at least 1");
    const auto onlyLand = arguments.Text("--land");
    const std::vector<Land> lands = Lands();
    // A misspelt land is refused here; otherwise the loop would skip every land and print nothing
    // but the heading.
    if (onlyLand && std::ranges::find(lands, *onlyLand, &Land::Name) == lands.end())
        throw UsageError("There is no land " + *onlyLand);
    std::cout
        << "Money earned less the price of the land in the 10th, 50th and 90th of 100 levels, levels with a gain,\n"
           "levels where no other style earned more, and the mean fine for spilling\n";
    for (const Land& land : lands) {
        if (onlyLand && *onlyLand != land.Name) continue;
        LevelConfig rules = ReadRules(arguments[0], land);
        // Without --months the last month stays as the rules have it.
        rules.LastMonth = arguments.Number("--months").value_or(rules.LastMonth);
        std::cout << '\n' << land.Name << " (" << land.Rules << ", ";
        if (rules.IsDeepMode)
            std::cout << "depth in metres)\n";
        else
            std::cout << "land for " << land.Price << ")\n";
        // In deep mode, styles only differ in how much they explore.
        const auto styles = rules.IsDeepMode ? PlayStyles().first(3) : PlayStyles();
        // Has its full size before the games start. Each game writes to its own element, so the
        // threads need no lock.
        std::vector<std::vector<Result>> results(styles.size(), std::vector<Result>(static_cast<size_t>(seeds)));
        const auto count = static_cast<size_t>(seeds);
        // One number stands for style and seed: with 200 seeds, game 450 is style 2 and number 50.
        // The number of threads is at least 1 because hardware_concurrency may return 0.
        RunInParallel(count * styles.size(), std::max(1u, std::thread::hardware_concurrency()), [&](size_t game) {
            const size_t style = game / count, number = game % count;
            // The seed depends on the number alone. All styles thus meet the same levels, which
            // makes the comparison in CountWins fair, and the results do not depend on which
            // thread plays a game.
            results[style][number] = PlayOne(rules, land, styles[style], SpreadSeed(number + 1));
        });
        const std::vector<int> wins = CountWins(results);
        for (size_t style = 0; style < styles.size(); ++style) Print(styles[style], results[style], wins[style]);
    }
    return 0;
}

}  // namespace Gushmere::Tools
