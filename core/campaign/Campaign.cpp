#include "core/campaign/Campaign.hpp"

#include <algorithm>
#include <stdexcept>

#include "core/campaign/EstateGenerator.hpp"
#include "core/campaign/StockGenerator.hpp"
#include "core/level/LandOf.hpp"

namespace Gushmere::Campaign {
namespace {

template <class Named>
const Named* FindNamed(const std::vector<Named>& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, &Named::Name);
    return found == list.end() ? nullptr : &*found;
}

int NumEstatesBefore(const std::vector<CampaignArea>& areas, int index) {
    int estates = 0;
    for (int i = 0; i < index && i < static_cast<int>(areas.size()); ++i) {
        estates += areas[static_cast<size_t>(i)].GetNumEstates();
    }
    return estates;
}

// Returns the extent of all estates along one coordinate.
Fix32 Extent(const std::vector<CampaignArea>& areas, Fix32 GamePosition::*coordinate) {
    Fix32 least = Fix32::MaxValue();
    Fix32 greatest = Fix32::MinValue();
    for (const CampaignArea& area : areas) {
        for (const GamePosition& position : area.EstatePositions) {
            least = Fix32::Min(least, position.*coordinate);
            greatest = Fix32::Max(greatest, position.*coordinate);
        }
    }
    return greatest - least;
}

}  // namespace

int Campaign::NumStartingEstates() const {
    if (!EstateGeneratorConfig || !EstateGeneratorConfig->MultiplayerConfig) return 0;
    return EstateGeneratorConfig->MultiplayerConfig->StartingEstates.Count();
}

int Campaign::GetMaxOccasions() const {
    const int players = NumPlayers == 0 ? 4 : NumPlayers;
    return (NumStartingEstates() + NumEstatesBefore(Areas, ProvinceAmount())) / players;
}

int Campaign::GetAreaIndex(int occasion) const {
    const int64_t first = (int64_t{occasion} - 1) * NumPlayers;
    int estates = NumStartingEstates();
    for (size_t i = 0; i < Areas.size(); ++i) {
        estates += Areas[i].GetNumEstates();
        if (first < estates) return static_cast<int>(i);
    }
    return -1;
}

std::string Campaign::GetProvince(int occasion) const {
    if (occasion == STARTING_OCCASION && NumStartingEstates() > 0) {
        return EstateGeneratorConfig->MultiplayerConfig->StartingProvince;
    }
    const int area = GetAreaIndex(occasion);
    return area == -1 ? std::string() : Areas[static_cast<size_t>(area)].Province;
}

int Campaign::ProvinceOrder(std::string_view province) const {
    const auto found = std::ranges::find(Areas, province, &CampaignArea::Province);
    return found == Areas.end() ? -1 : static_cast<int>(found - Areas.begin());
}

std::string Campaign::ProvinceOrdered(int order) const {
    if (Areas.empty()) return {};
    return static_cast<size_t>(order) < Areas.size() ? Areas[static_cast<size_t>(order)].Province
                                                     : Areas.back().Province;
}

int Campaign::GetFirstOccasionForProvince(int provinceIndex) const {
    int occasion = 1;
    for (int i = 0; i < provinceIndex && i < ProvinceAmount(); ++i) {
        occasion += Areas[static_cast<size_t>(i)].GetNumEstates() / std::max(1, NumPlayers);
    }
    return occasion;
}

Fix32 Campaign::MapWidth() const { return Extent(Areas, &GamePosition::I); }
Fix32 Campaign::MapHeight() const { return Extent(Areas, &GamePosition::J); }

const Artifact* Campaign::GetArtifact(std::string_view name) const { return FindNamed(Artifacts, name); }
const CampaignUpgrade* Campaign::FindUpgrade(std::string_view name) const { return FindNamed(Upgrades, name); }
const CampaignTenant* Campaign::FindTenant(std::string_view name) const { return FindNamed(PossibleTenants, name); }

std::unique_ptr<IStockGenerator> Campaign::GetStockGenerator() const {
    if (!StockGeneratorConfig) {
        throw std::logic_error(
            "No StockGenerationConfig is set. Check if the 'StockGenerationConfig' field exists in the serialized "
            "campaign definition.");
    }
    const Gushmere::Campaign::StockGeneratorConfig& config = *StockGeneratorConfig;
    if (config.Type == "Random") return StockGeneratorBuilder::CreateRandom(GetMaxOccasions(), config.FirstLevel);
    if (config.Type == "Tiered") return StockGeneratorBuilder::CreateTiered(config.TierSizes, config.StockAmounts);
    if (config.Type == "DeepMode") {
        return StockGeneratorBuilder::CreateDeepMode(config.TierSizes, config.StockAmounts, config.DeepModeStocks);
    }
    throw std::runtime_error("Unknown StockGenerator type.");
}

std::unique_ptr<IEstateGenerator> Campaign::GetEstateGenerator() const {
    if (!EstateGeneratorConfig) {
        throw std::logic_error(
            "No EstateGenerationConfig is set. Check if the 'EstateGenerationConfig' field exists in the serialized "
            "campaign definition.");
    }
    if (EstateGeneratorConfig->Type == "Classic") return EstateGeneratorBuilder::CreateClassic(*this);
    if (EstateGeneratorConfig->Type == "Multiplayer") return EstateGeneratorBuilder::CreateMultiplayer(*this);
    throw std::runtime_error("Unknown EstateGenerator type.");
}

bool CampaignUpgrade::IsAvailable(const std::vector<std::string>& ownedUpgrades, int occasion) const {
    const auto owned = [&](const std::string& name) {
        return std::ranges::find(ownedUpgrades, name) != ownedUpgrades.end();
    };
    return occasion >= Occasion && !owned(Name) && std::ranges::all_of(UpgradeRequirements, owned);
}

std::vector<Fix64> LevelAIConfig::GetOccasionProfitModifiers(int maxOccasions) const {
    if (ProfitModifiers.empty()) return std::vector(static_cast<size_t>(std::max(0, maxOccasions)), Fix64::One());
    std::vector<Fix64> factors;
    int start = 1;
    for (size_t i = 0; i < ProfitModifiers.size(); ++i) {
        const int end =
            std::min(i + 1 < ProfitModifiers.size() ? ProfitModifiers[i + 1].Occasion : INT32_MAX, maxOccasions + 1);
        if (end > start) factors.insert(factors.end(), static_cast<size_t>(end - start), ProfitModifiers[i].Modifier);
        start = end;
    }
    return factors;
}

LevelGenInput Estate::ToLevelGenInput(const Campaign& campaign) const {
    LevelGenInput input = LandOf(*this);
    input.StartingMoney = campaign.LevelStartingMoney;
    return input;
}

}  // namespace Gushmere::Campaign
