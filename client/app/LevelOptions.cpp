#include "client/app/LevelOptions.hpp"

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>

#include "base/Chance.hpp"
#include "base/Options.hpp"
#include "base/ParseNumber.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {
namespace {

// The minimum and maximum amount of each resource in a province's ground.
struct Land {
    const char* Name;
    int Oil[2], Gas[2], Water[2], Rocks[2], HardRocks[2], Lava[2];
};
constexpr std::array Lands{
    Land{"fertile", {14000, 20000}, {0, 800}, {0, 0}, {1, 3}, {0, 0}, {0, 0}},
    Land{"desert", {16000, 24000}, {500, 2000}, {0, 0}, {2, 5}, {0, 1}, {0, 0}},
    Land{"plains", {15000, 22000}, {800, 2500}, {0, 0}, {2, 4}, {0, 1}, {0, 0}},
    Land{"valley", {16000, 22000}, {500, 1500}, {1500, 4000}, {2, 4}, {0, 1}, {0, 0}},
    Land{"snow", {17000, 26000}, {1000, 3000}, {0, 0}, {4, 8}, {1, 3}, {0, 0}},
    Land{"island_dlc", {18000, 26000}, {1500, 3000}, {0, 0}, {3, 6}, {1, 2}, {1, 3}},
    Land{"island", {16000, 24000}, {1000, 2500}, {0, 0}, {2, 5}, {0, 2}, {0, 1}},
    Land{"volcano", {17000, 24000}, {1500, 3000}, {0, 0}, {3, 5}, {1, 2}, {3, 6}},
    Land{"cliffs", {17000, 24000}, {800, 2000}, {2000, 4500}, {4, 7}, {1, 3}, {0, 1}},
};

}  // namespace

uint64_t DrawSeed() { return static_cast<uint64_t>(Base::RandomBelow(std::numeric_limits<int32_t>::max())); }

std::vector<std::string> GetProvinces() {
    std::vector<std::string> names;
    for (const Land& land : Lands) names.emplace_back(land.Name);
    return names;
}

LevelGenInput MakeLevelInput(uint64_t seed, const std::optional<std::string>& province) {
    LevelGenInput input;
    input.Seed = seed;
    Engine::Random random(seed);
    const Land* land = &random.Choose(Lands);
    if (province) {
        land = std::find_if(Lands.begin(), Lands.end(), [&](const Land& one) { return one.Name == *province; });
        if (land == Lands.end()) {
            std::string names;
            for (const Land& one : Lands) names += std::string(one.Name) + ", ";
            throw std::runtime_error("There is no province " + *province + ". Choose one of: " + names + "deepmode");
        }
    }
    const auto amount = [&](const int(&range)[2]) { return random.Range(range[0], range[1] + 1); };
    input.Province = land->Name;
    input.StartingMoney = 2000;
    input.OilSupply = amount(land->Oil);
    input.GasSupply = amount(land->Gas);
    input.WaterSupply = amount(land->Water);
    input.RockAmount = amount(land->Rocks);
    input.HardRockAmount = amount(land->HardRocks);
    input.LavaAmount = amount(land->Lava);
    input.BonusOilWell = true;
    return input;
}

DeepModeLevelGenInput MakeDeepModeInput(uint64_t seed) {
    DeepModeLevelGenInput input;
    input.Seed = seed;
    input.StartingMoney = 2000;
    input.RockSupplyPerCheckpoint = 5;
    input.WaterSupplyPerCheckpoint = 900;
    input.Province = "deepmode";
    return input;
}

bool ReadLevelOptions(std::vector<std::string>& words, uint64_t usualSeed) {
    const auto seedWord = Base::TakeOption(words, "--seed"), province = Base::TakeOption(words, "--province");
    const auto seed = seedWord ? Base::ParseNumber<uint64_t>(*seedWord) : usualSeed;
    if (!seed) throw std::runtime_error("--seed needs a number such as 42, not " + *seedWord);
    HandOver& level = SceneSwitcher::Instance()->HandOver;
    if (province == "deepmode") {
        level.DeepModeLevelGenInput = MakeDeepModeInput(*seed);
    } else {
        level.LevelGenInput = MakeLevelInput(*seed, province);
    }
    return seedWord || province;
}

void PlayLevel(bool startsNew) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto getLand = [](const std::optional<LevelGenInput>& land,
                            const std::optional<DeepModeLevelGenInput>& deep) {
        const LevelGenInput usual = land.value_or(LevelGenInput{});
        return deep ? std::pair(deep->Seed, deep->Province) : std::pair(usual.Seed, usual.Province);
    };
    if (const auto left = saves.LoadSingleGameSave(SingleGameSaveType::SingleGame); left && left->LevelProgressData) {
        const LevelProgressData& level = *left->LevelProgressData;
        const bool isSame = getLand(level.SingleGameLevelInput, level.DeepModeLevelGenInput) ==
                            getLand(scenes.HandOver.LevelGenInput, scenes.HandOver.DeepModeLevelGenInput);
        if (isSame && !startsNew && scenes.ContinueSingleGame()) return;
        saves.ArchiveAndAnnounce(GetLevelName(left->Type), *left);
    }
    scenes.LoadLevel();
}

}  // namespace Gushmere::Client
