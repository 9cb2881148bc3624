#include "client/menus/hub/PrivateLevel.hpp"

#include <algorithm>

namespace Gushmere::Client {

constexpr size_t FirstAmountDigit = 5, AreaDigit = 9;

const MinMaxIntValue& PrivateLevel::GetRange(Resource resource) const {
    using Area = AreaDefinition;
    constexpr MinMaxIntValue Area::*Ranges[ResourceCount]{
        &Area::oilSupplyValue,   &Area::rockSupplyValue,     &Area::gasSupplyValue,     &Area::magmaSupplyValue,
        &Area::waterSupplyValue, &Area::hardRockSupplyValue, &Area::dynamiteSupplyValue};
    return GetArea().*Ranges[resource];
}

bool PrivateLevel::IsSeedValid() const {
    return Seed.size() == SeedLength && Seed.find_first_not_of("0123456789") == std::string::npos;
}

// ---- The digits

size_t PrivateLevel::GetDigit(Resource resource) const {
    constexpr size_t No = SeedLength;
    //                                             oil rock gas lava water hard dynamite
    constexpr size_t WithFriends[ResourceCount]{8, 7, 6, 5, No, No, No}, Alone[ResourceCount]{8, 6, 5, 5, 7, 6, No},
        Valley[ResourceCount]{8, 6, No, No, 7, 5, No}, Deep[ResourceCount]{No, 7, No, No, 8, No, 6};
    if (GetRange(resource).maxValue <= 0) return No;
    const AreaDefinition& area = GetArea();
    if (!IsSinglePlayer) return WithFriends[resource];
    if (area.IsDeepMode) return Deep[resource];
    return (area.provinceName == "valley" ? Valley : Alone)[resource];
}

std::vector<PrivateLevel::Resource> PrivateLevel::GetResources() const {
    std::vector<Resource> there;
    for (const auto one : {Oil, Water, Rock, HardRock, Gas, Lava, Dynamite}) {
        const bool isShared =
            std::ranges::any_of(there, [&](Resource earlier) { return GetDigit(earlier) == GetDigit(one); });
        if (GetDigit(one) != SeedLength && !isShared) there.push_back(one);
    }
    return there;
}

bool PrivateLevel::AreShared(Resource one, Resource other) const {
    return GetDigit(one) != SeedLength && GetDigit(one) == GetDigit(other);
}

// Returns the amount that the seed's digit for this resource stands for. In games with friends, the digits 5 to 9 mean
// the same amounts of lava as 0 to 4. This keeps old seeds valid, in which lava and the ground shared a digit.
int PrivateLevel::GetAmount(Resource resource) const {
    const size_t place = GetDigit(resource);
    if (place == SeedLength || GetArea().isBonusIsland) return GetMaxAmount();
    const int digit = whole[place] - '0';
    return !IsSinglePlayer && resource == Lava ? digit % (GetMaxAmount() + 1) : std::min(digit, GetMaxAmount());
}

void PrivateLevel::SetAmount(Resource resource, int amount) {
    const size_t place = GetDigit(resource);
    if (!IsSeedValid() || place == SeedLength) return;
    Seed[place] = static_cast<char>('0' + amount);
    whole = Seed;
}

int PrivateLevel::GetSupply(Resource resource) const {
    const MinMaxIntValue& range = GetRange(resource);
    if (GetDigit(resource) == SeedLength) return 0;
    return range.minValue + (range.maxValue - range.minValue) * GetAmount(resource) / GetMaxAmount();
}

// ---- The whole number

void PrivateLevel::Draw(const std::function<int(int)>& random) {
    Seed.clear();
    for (size_t i = 0; i < AreaDigit; ++i) {
        const bool isGround = !IsSinglePlayer && i < FirstAmountDigit;
        Seed += static_cast<char>('0' + random(isGround ? 10 : GetMaxAmount() + 1));
    }
    Seed += static_cast<char>('0' + Area);
    whole = Seed;
}

void PrivateLevel::ChooseGenerousAmounts() {
    constexpr int Quarters[ResourceCount]{4, 1, 2, 1, 2, 1, 2};
    for (const Resource one : GetResources()) SetAmount(one, Quarters[one] * GetMaxAmount() / 4);
}

void PrivateLevel::Choose(size_t area) {
    Area = area;
    if (!IsSeedValid()) return;
    Seed[AreaDigit] = static_cast<char>('0' + Area);
    whole = Seed;
}

void PrivateLevel::SetSeed(const std::string& typed) {
    Seed = typed;
    if (!IsSeedValid()) return;
    whole = Seed;
    Area = std::min(static_cast<size_t>(Seed[AreaDigit] - '0'), GetLandCount() - 1);
}

Multiplayer::Models::MakePrivateSingleGame PrivateLevel::ToRequest(std::vector<int32_t> userIDs) const {
    return {std::move(userIDs), std::stoull(Seed), GetArea().provinceName, GetSupply(Oil),
            GetSupply(Gas),     GetSupply(Rock),   GetSupply(Lava)};
}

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
    input.WaterSupply = GetSupply(Water);
    input.HardRockAmount = GetSupply(HardRock);
    input.Province = area.provinceName;
    input.HasDiamond = area.hasDiamond;
    return input;
}

TenantLevelInput PrivateLevel::GetTenantInput() const {
    return {GetArea().IsDeepMode ? GetSupply(Dynamite) : GetArea().startingDynamite};
}

}  // namespace Gushmere::Client
