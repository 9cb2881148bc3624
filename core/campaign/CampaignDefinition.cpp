#include "core/campaign/CampaignDefinition.hpp"

#include <algorithm>
#include <array>
#include <numeric>
#include <set>

#include "core/campaign/ConfigEdits.hpp"
#include "core/campaign/TownBuildings.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Campaign::Campaign)
GUSHMERE_JSON_RECORD(Gushmere::Campaign::LevelAIConfig)

namespace Gushmere::Campaign {
namespace {

// The maximum length of a list. Authors need far fewer entries, and longer lists would slow down a server.
constexpr int64_t MostEntries = 2000;
constexpr int MostVertices = 200;

void Expect(bool holds, const std::string& fault) {
    if (!holds) throw UnplayableRules(fault);
}

void CheckModifierTypes(const std::vector<SerializableModifier>& edits, const std::string& owner) {
    static constexpr std::array types{"settier", "multiplier", "replacement", "additive"};
    for (const SerializableModifier& edit : edits) {
        Expect(std::ranges::find(types, edit.Type) != types.end(),
               owner + " edits a rule in an unknown way, '" + edit.Type + "'.");
    }
}

void CheckOffer(const SaloonOfferDefinition& offer) {
    const std::string owner = "The saloon offer " + offer.Name;
    const size_t groups = offer.MinPrices.size();
    Expect(groups > 0 && offer.MaxPrices.size() == groups, owner + " needs as many least as most prices.");
    Expect(!offer.LevelModifiers.empty(), owner + " changes nothing.");
    for (const SaloonModifier& modifier : offer.LevelModifiers) {
        Expect(modifier.MinValues.size() >= groups && modifier.MaxValues.size() >= groups,
               owner + " needs a value for each group.");
        CheckModifierTypes({{modifier.Type, modifier.Name, {}, modifier.Tier}}, owner);
    }
}

// Rejects values that would make the campaign hang or fail halfway through a step.
void CheckPlayable(const Campaign& campaign) {
    Expect(campaign.NumPlayers >= 1 && campaign.NumPlayers <= MostEntries, "NumPlayers must be at least 1.");
    Expect(!campaign.PossibleTenants.empty(), "nobody can play it.");
    int64_t estates = campaign.NumStartingEstates();
    for (const CampaignArea& area : campaign.Areas) estates += area.GetNumEstates();
    Expect(estates <= 500, "it has too many estates.");
    Expect(std::ranges::all_of(campaign.LevelLengths, [](int months) { return months >= 1 && months <= 12; }),
           "a level takes 1 to 12 months.");
    const LandAuctionConfig& auction = campaign.LandAuctionConfig;
    Expect(auction.Valid() && auction.BidThresholds.size() <= auction.BidIncrements.size() &&
               auction.BidIncrements.size() <= 20 && std::ranges::min(auction.BidIncrements) >= 100,
           "LandAuctionConfig needs up to 20 thresholds, each with an increment of at least 100.");
    Expect(std::ranges::min(auction.BidThresholds) <= auction.BidStart,
           "LandAuctionConfig needs a threshold for the first bid.");
    for (const CampaignArea& area : campaign.Areas) {
        Expect(area.Vertices.Count() <= MostVertices && area.TriangleIndices.size() <= 1000,
               "the map of " + area.Province + " has too many corners.");
    }
    if (campaign.EstateGeneratorConfig) {
        const auto& map = campaign.EstateGeneratorConfig->MultiplayerConfig;
        Expect(!map || map->AreaVertices.Count() <= MostVertices, "the map has too many corners.");
        Expect(campaign.EstateGeneratorConfig->NumAveragingRounds <= 10, "NumAveragingRounds is too high.");
    }
    if (campaign.StockGeneratorConfig) {
        const auto& sizes = campaign.StockGeneratorConfig->TierSizes;
        Expect(std::accumulate(sizes.begin(), sizes.end(), int64_t{0}) <= MostEntries, "it has too many stock tiers.");
    }
    Expect(campaign.NumHigherLowerCards <= 52, "a deck has 52 cards.");
    Expect(std::ssize(campaign.WaterTestDrillPrices) >= campaign.WaterTestDrillMaxCount,
           "every water test drill needs a price.");
    if (!campaign.Artifacts.empty()) {
        Expect(campaign.UndergroundMarketSize <= MostEntries, "the artefact market is too large.");
        Expect(campaign.UndergroundBadOfferResetChance < 1, "UndergroundBadOfferResetChance must be below 1.");
    }
    if (campaign.DiamondPriceVarietyFactors.Present()) {
        const size_t bands = campaign.DiamondPricesMin.size();
        Expect(bands > 0 && campaign.DiamondPricesMax.size() == bands, "the lists of diamond prices differ in length.");
        Expect(campaign.DiamondPriceRounding > 0, "DiamondPriceRounding must be above 0.");
    }
    Expect(campaign.DeepModeTargets.size() >= campaign.DeepmodeOccassions.size(), "a deep level has no target.");
    for (const DeepModeTarget& target : campaign.DeepModeTargets) {
        Expect(static_cast<int>(target.AIDepthRanges.size()) >= campaign.NumPlayers - 1,
               "a deep level's target needs a range for each rival.");
    }
    for (const SaloonOfferDefinition& offer : campaign.SaloonOffers) CheckOffer(offer);
    for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
        CheckModifierTypes(upgrade.LevelConfigModifiers, upgrade.Name);
        CheckModifierTypes(upgrade.AIConfigModifiers, upgrade.Name);
    }
    for (const CampaignTenant& tenant : campaign.PossibleTenants) {
        CheckModifierTypes(tenant.LevelConfigModifiers, tenant.Name);
        CheckModifierTypes(tenant.CampaignConfigModifiers, tenant.Name);
    }
}

// Sets the fields that are missing in older definitions, depending on the campaign's name.
void DeriveMissingFields(Campaign& campaign) {
    if (!campaign.Story.Value.empty()) return;
    const std::string& name = campaign.Name;
    const auto has = [](const std::string& text, const char* part) { return text.find(part) != std::string::npos; };
    for (const char* story : {"gushmere", "vantrel", "underground"}) {
        if (has(name, story)) campaign.Story = story;
    }
    campaign.Map = name.substr(0, std::min(name.find("_expert"), name.find("_online")));
    campaign.IsExpert = has(name, "_expert");
    campaign.HasExclusiveOffers = name == "underground";
}

}  // namespace

Campaign ReadCampaign(std::string_view text) {
    auto campaign = FromJson<Campaign>(text);
    DeriveMissingFields(campaign);
    CheckPlayable(campaign);
    return campaign;
}

Campaign LoadCampaign(std::string_view name, const RuleTextSource& texts) {
    Campaign campaign = ReadCampaign(texts("Configs/campaign/" + std::string(name)));
    LoadCampaignRules(campaign, texts);
    return campaign;
}

void LoadCampaignRules(Campaign& campaign, const RuleTextSource& texts) {
    campaign.Config = FromJson<LevelConfig>(texts("Configs/level/" + campaign.LevelConfigName));
    if (!campaign.DeepModeLevelConfigName.empty()) {
        campaign.DeepModeConfig = FromJson<LevelConfig>(texts("Configs/level/" + campaign.DeepModeLevelConfigName));
    }
    campaign.AIConfig = FromJson<LevelAIConfig>(texts("Configs/ai/aiconfig_" + campaign.AIConfigName));
}

Base::Bytes PackDefinition(const Campaign& campaign) {
    std::string text = R"({"Campaign":)" + ToJson(campaign) + R"(,"Level":)" + ToJson(campaign.Config);
    if (!campaign.DeepModeLevelConfigName.empty()) text += R"(,"DeepLevel":)" + ToJson(campaign.DeepModeConfig);
    text += R"(,"Rivals":)" + ToJson(campaign.AIConfig) + "}";
    return Base::GzipCompress({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

Campaign UnpackDefinition(std::span<const uint8_t> packed) {
    const auto texts = nlohmann::json::parse(Base::GzipDecompress(packed));
    Campaign campaign = ReadCampaign(texts.at("Campaign").dump());
    campaign.Config = FromJson<LevelConfig>(texts.at("Level").dump());
    if (!campaign.DeepModeLevelConfigName.empty()) {
        campaign.DeepModeConfig = FromJson<LevelConfig>(texts.at("DeepLevel").dump());
    }
    campaign.AIConfig = FromJson<LevelAIConfig>(texts.at("Rivals").dump());
    return campaign;
}

void ApplyCharacter(Campaign& campaign, std::string_view character) {
    if (const CampaignTenant* tenant = campaign.FindTenant(character)) {
        ApplyEdits(campaign, std::vector(tenant->CampaignConfigModifiers));
    }
}

std::vector<std::string> FindTownFaults(const Campaign& campaign) {
    std::vector<std::string> faults;
    std::set<std::string_view> buildings;
    for (const CampaignBuilding& building : campaign.Buildings) {
        if (!buildings.insert(building.Name).second) faults.push_back("two buildings are called " + building.Name);
        if (!FindTownBuilding(building.Name)) faults.push_back("no town has a building called " + building.Name);
    }
    for (const char* name : {"stable", "workshop", "saloon", "townhall", "factory", "bank"}) {
        if (!buildings.contains(name)) faults.push_back(std::string("the town lacks its ") + name);
    }
    return faults;
}

}  // namespace Gushmere::Campaign
