#include "client/menus/hub/PrivateLevel.hpp"

#include <algorithm>
#include <cmath>

namespace Gushmere::Client {
namespace {

constexpr size_t FirstAmountDigit = 5, AreaDigit = 9;

}  // namespace

const MinMaxIntValue& PrivateLevel::GetRange(Resource resource) const {
    const AreaDefinition& area = GetArea();
    switch (resource) {
        case Rock:
            return area.rockSupplyValue;
        case Gas:
            return area.gasSupplyValue;
        case Lava:
            return area.magmaSupplyValue;
        case Water:
            return area.waterSupplyValue;
        case HardRock:
            return area.hardRockSupplyValue;
        case Dynamite:
            return area.dynamiteSupplyValue;
        default:
            return area.oilSupplyValue;
    }
}

bool PrivateLevel::IsSeedValid() const {
    return Seed.size() == SeedLength && Seed.find_first_not_of("0123456789") == std::string::npos;
}

void PrivateLevel::Draw(const std::function<int(int)>& random) {
    Seed.clear();
    for (size_t i = 0; i < SeedLength; ++i)
        Seed += static_cast<char>('0' + random(i < FirstAmountDigit ? 10 : MostAmount + 1));
    Seed[AreaDigit] = static_cast<char>('0' + Area);
    SetSeed(Seed);
}

void PrivateLevel::MakeRich() {
    Amounts = {MostAmount, 1, 2, 1};
    WriteSeed();
}

void PrivateLevel::Choose(size_t area) {
    Area = area;
    if (IsSeedValid()) {
        Seed = givenSeed;
        Amounts = givenAmounts;
    }
    FitSeed();
}

size_t PrivateLevel::GetDigit(Resource resource) const {
    constexpr size_t No = SeedLength;
    //                                           oil rock gas lava water hard dynamite
    constexpr size_t Usual[ResourceCount]{8, 7, 6, 5, No, No, No}, Vantrel[ResourceCount]{8, 7, 5, 6, No, No, No},
        Underground[ResourceCount]{8, 6, No, No, 7, 5, No}, Deep[ResourceCount]{No, 7, No, No, 8, No, 6};
    if (GetRange(resource).maxValue <= 0) return No;
    const AreaDefinition& area = GetArea();
    if (area.IsDeepMode) return Deep[resource];
    if (area.isNetherVaults) return Underground[resource];
    return (area.isVantrel ? Vantrel : Usual)[resource];
}

std::vector<PrivateLevel::Resource> PrivateLevel::GetResources() const {
    std::vector<Resource> there;
    for (const auto one : {Oil, Water, Rock, HardRock, Gas, Lava, Dynamite}) {
        if (GetDigit(one) != SeedLength) there.push_back(one);
    }
    return there;
}

void PrivateLevel::WriteSeed() {
    FitSeed();
    givenSeed = Seed;
    givenAmounts = Amounts;
}

void PrivateLevel::FitSeed() {
    if (GetArea().isBonusIsland) Amounts.fill(MostAmount);
    if (!IsSeedValid()) return;
    Seed[AreaDigit] = static_cast<char>('0' + Area);
    for (const Resource one : GetResources()) {
        if (ReadAmount(one) != Amounts[one]) Seed[GetDigit(one)] = static_cast<char>('0' + Amounts[one]);
    }
}

int PrivateLevel::ReadAmount(Resource resource) {
    const size_t place = GetDigit(resource);
    char& digit = Seed[place];
    if (place == FirstAmountDigit) return (digit - '0') % (MostAmount + 1);
    digit = std::min(digit, static_cast<char>('0' + MostAmount));
    return digit - '0';
}

void PrivateLevel::SetSeed(const std::string& typed) {
    Seed = typed;
    if (!IsSeedValid()) return;
    Area = std::min(static_cast<size_t>(Seed[AreaDigit] - '0'), LandCount - 1);
    for (const Resource one : GetResources()) Amounts[one] = ReadAmount(one);
    WriteSeed();
}

int PrivateLevel::GetSupply(Resource resource) const {
    const MinMaxIntValue& range = GetRange(resource);
    const float share = static_cast<float>(Amounts[resource]) / MostAmount;
    return range.minValue + static_cast<int>(std::lround(static_cast<float>(range.maxValue - range.minValue) * share));
}

Multiplayer::Models::MakePrivateSingleGame PrivateLevel::ToRequest(std::vector<int32_t> userIDs) const {
    return {std::move(userIDs), std::stoull(Seed), GetArea().provinceName, GetSupply(Oil),
            GetSupply(Gas),     GetSupply(Rock),   GetSupply(Lava)};
}

// Online lands have neither hard rock nor water: in those that both offer there is none here either, or the same number
// would mean another ground.
std::variant<LevelGenInput, DeepModeLevelGenInput> PrivateLevel::ToInput() const {
    const AreaDefinition& area = GetArea();
    if (area.IsDeepMode) {
        DeepModeLevelGenInput deep;
        deep.Seed = std::stoull(Seed);
        deep.StartingMoney = area.startingMoney;
        deep.RockSupplyPerCheckpoint = GetSupply(Rock);
        deep.WaterSupplyPerCheckpoint = GetSupply(Water);
        deep.Province = area.provinceName;
        return deep;
    }
    LevelGenInput input;
    input.Seed = std::stoull(Seed);
    input.StartingMoney = area.startingMoney;
    input.OilSupply = GetSupply(Oil);
    input.GasSupply = GetSupply(Gas);
    input.RockAmount = GetSupply(Rock);
    input.LavaAmount = GetSupply(Lava);
    if (Area >= AreaCount) {
        input.WaterSupply = GetSupply(Water);
        input.HardRockAmount = GetSupply(HardRock);
    }
    input.Province = area.provinceName;
    input.HasDiamond = area.hasDiamond;
    return input;
}

TenantLevelInput PrivateLevel::GetTenantInput() const {
    return {GetArea().IsDeepMode ? GetSupply(Dynamite) : GetArea().startingDynamite};
}

}  // namespace Gushmere::Client
