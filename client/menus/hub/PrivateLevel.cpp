#include "client/menus/hub/PrivateLevel.hpp"

#include <algorithm>

namespace Gushmere::Client {
namespace {

constexpr size_t OilDigit = 8, RockDigit = 7, GasDigit = 6, AreaDigit = 9;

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
        default:
            return area.oilSupplyValue;
    }
}

bool PrivateLevel::IsSeedValid() const {
    return Seed.size() == SeedLength && Seed.find_first_not_of("0123456789") == std::string::npos;
}

void PrivateLevel::Draw(const std::function<int(int)>& random) {
    Seed.clear();
    for (size_t i = 0; i < SeedLength; ++i) Seed += static_cast<char>('0' + random(i < GasDigit ? 10 : MostAmount + 1));
    Seed[AreaDigit] = static_cast<char>('0' + Area);
    SetSeed(Seed);
}

void PrivateLevel::MakeRich() {
    Amounts = {MostAmount, 1, 2, 1};
    WriteSeed();
}

void PrivateLevel::Choose(size_t area) {
    Area = area;
    WriteSeed();
}

void PrivateLevel::WriteSeed() {
    if (GetArea().isBonusIsland) Amounts.fill(MostAmount);
    if (!IsSeedValid()) return;
    Seed[AreaDigit] = static_cast<char>('0' + Area);
    Seed[OilDigit] = static_cast<char>('0' + Amounts[Oil]);
    Seed[RockDigit] = static_cast<char>('0' + Amounts[Rock]);
    Seed[GasDigit] = static_cast<char>('0' + Amounts[GetArea().isVantrel ? Lava : Gas]);
}

void PrivateLevel::SetSeed(const std::string& typed) {
    Seed = typed;
    if (!IsSeedValid()) return;
    const auto digit = [&](size_t at) { return Seed[at] - '0'; };
    Area = std::min(static_cast<size_t>(digit(AreaDigit)), AreaCount - 1);
    Amounts[Oil] = std::min(digit(OilDigit), MostAmount);
    Amounts[Rock] = std::min(digit(RockDigit), MostAmount);
    Amounts[GetArea().isVantrel ? Lava : Gas] = std::min(digit(GasDigit), MostAmount);
    WriteSeed();
}

Multiplayer::Models::MakePrivateSingleGame PrivateLevel::ToRequest(std::vector<int32_t> userIDs) const {
    const auto amount = [&](Resource resource) {
        const MinMaxIntValue& range = GetRange(resource);
        return range.minValue + (range.maxValue - range.minValue) * Amounts[resource] / MostAmount;
    };
    return {std::move(userIDs), std::stoull(Seed), GetArea().provinceName, amount(Oil), amount(Gas),
            amount(Rock),       amount(Lava)};
}

}  // namespace Gushmere::Client
