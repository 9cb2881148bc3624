#include "client/menus/hub/PrivateLevel.hpp"

#include <algorithm>
#include <cmath>

namespace Gushmere::Client {
namespace {

constexpr size_t FirstAmountDigit = 5, AreaDigit = 9;
constexpr PrivateLevel::Resource Resources[]{PrivateLevel::Oil, PrivateLevel::Rock, PrivateLevel::Gas,
                                             PrivateLevel::Lava};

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
    WriteSeed();
}

char& PrivateLevel::DigitOf(Resource resource) {
    constexpr size_t Usual[]{8, 7, 6, 5}, Vantrel[]{8, 7, 5, 6};
    return Seed[(GetArea().isVantrel ? Vantrel : Usual)[resource]];
}

void PrivateLevel::WriteSeed() {
    if (GetArea().isBonusIsland) Amounts.fill(MostAmount);
    if (!IsSeedValid()) return;
    Seed[AreaDigit] = static_cast<char>('0' + Area);
    for (const Resource one : Resources) {
        if (GetRange(one).maxValue > 0 && ReadAmount(one) != Amounts[one]) {
            DigitOf(one) = static_cast<char>('0' + Amounts[one]);
        }
    }
}

int PrivateLevel::ReadAmount(Resource resource) {
    char& digit = DigitOf(resource);
    if (&digit == &Seed[FirstAmountDigit]) return (digit - '0') % (MostAmount + 1);
    digit = std::min(digit, static_cast<char>('0' + MostAmount));
    return digit - '0';
}

void PrivateLevel::SetSeed(const std::string& typed) {
    Seed = typed;
    if (!IsSeedValid()) return;
    Area = std::min(static_cast<size_t>(Seed[AreaDigit] - '0'), AreaCount - 1);
    for (const Resource one : Resources) {
        if (GetRange(one).maxValue > 0) Amounts[one] = ReadAmount(one);
    }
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

}  // namespace Gushmere::Client
