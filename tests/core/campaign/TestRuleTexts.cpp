#include <algorithm>
#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>

#include "base/Files.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/ValidateDefinition.hpp"
#include "tests/folders/Folders.hpp"

// Tests the rules of the campaigns that are part of the game.
using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

std::filesystem::path Rules() { return SourceFolder + "/data/rules"; }

std::vector<std::string> CampaignNames() {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(Rules() / "Configs/campaign")) {
        names.push_back(entry.path().stem().string());
    }
    return names;
}

Gushmere::Campaign::Campaign Load(const std::string& name) {
    return LoadCampaign(name, [](const std::string& path) { return Base::ReadText(Rules() / (path + ".json")); });
}

}  // namespace

TEST_CASE("every included campaign passes all checks") {
    const std::vector<std::string> names = CampaignNames();
    for (const char* name : {"gushmere", "gushmere_expert", "vantrel", "vantrel_expert", "underground",
                             "underground_expert", "gushmere_mpmap"}) {
        CHECK(std::ranges::find(names, name) != names.end());
    }
    for (const std::string& name : names) {
        CAPTURE(name);
        // Reads strictly, because a misspelt key would otherwise become a rule with the value 0.
        const auto strict = FromJsonStrictly<Gushmere::Campaign::Campaign>(
            Base::ReadText(Rules() / "Configs/campaign" / (name + ".json")));
        CHECK(strict.Name == name);
        CHECK_NOTHROW(FromJsonStrictly<LevelAIConfig>(
            Base::ReadText(Rules() / "Configs/ai" / ("aiconfig_" + strict.AIConfigName + ".json"))));
        for (const std::string& fault : ValidateDefinition(Load(name))) FAIL_CHECK(fault);
    }
}

TEST_CASE("all modifiers of the included campaigns can be applied, in any combination") {
    const FailedEditLog log;
    for (const std::string& name : CampaignNames()) {
        CAPTURE(name);
        const auto campaign = std::make_shared<const Gushmere::Campaign::Campaign>(Load(name));
        std::vector<std::string> upgrades;
        for (const CampaignUpgrade& upgrade : campaign->Upgrades) upgrades.push_back(upgrade.Name);
        std::vector<SaloonOffer> offers;
        for (const SaloonOfferDefinition& deal : campaign->SaloonOffers) {
            offers.emplace_back(0, deal, 0, 0, Fix32::Half(), std::vector(deal.LevelModifiers.size(), Fix32::Half()));
        }
        campaign->CreateMultiplayerLevelConfig(upgrades, offers);
        for (const CampaignTenant& tenant : campaign->PossibleTenants) {
            auto own = *campaign;
            ApplyCharacter(own, tenant.Name);
        }
    }
    CHECK(log.Lines.empty());
}

TEST_CASE("upgrades that use heat also allow pipes through lava") {
    for (const std::string& name : CampaignNames()) {
        const auto campaign = std::make_shared<const Gushmere::Campaign::Campaign>(Load(name));
        for (const CampaignUpgrade& upgrade : campaign->Upgrades) {
            CAPTURE(name);
            CAPTURE(upgrade.Name);
            std::vector<std::string> owned = upgrade.UpgradeRequirements;
            owned.push_back(upgrade.Name);
            const LevelConfig rules = campaign->CreateMultiplayerLevelConfig(owned, {});
            const bool isHot = rules.HeatGasGrowth > Fix32::Zero() || rules.HeatConversionAmount > Fix32::Zero();
            if (isHot) CHECK(rules.HeatResistance >= Fix32::One());
        }
    }
}

TEST_CASE("everything that a campaign names has a text in every language") {
    for (const char* language : {"english", "chinese"}) {
        CAPTURE(language);
        std::map<std::string, std::string> texts;
        for (const auto& file : std::filesystem::directory_iterator(Rules() / "../texts" / language)) {
            const auto table = nlohmann::json::parse(Base::ReadText(file.path()));
            for (const auto& [key, text] : table.items()) texts[key] = text.get<std::string>();
        }
        const auto expect = [&](const std::string& key) { CHECK_MESSAGE(texts.contains(key), key); };
        for (const std::string& name : CampaignNames()) {
            const Gushmere::Campaign::Campaign campaign = Load(name);
            expect(campaign.TitleLocalizationID());
            for (const CampaignArea& area : campaign.Areas) expect("province_name_" + area.Province);
            for (const CampaignGuy& guy : campaign.Guys) expect(guy.NameLocalizationID());
            for (const CampaignTenant& tenant : campaign.PossibleTenants) {
                for (const char* prefix : {"guy_name_short_", "prelude_", "got_shares_", "got_no_shares_"}) {
                    expect(prefix + tenant.Name);
                }
                for (const char* suffix : {"_1", "_2"}) {
                    expect("hi_" + tenant.Name + suffix);
                    expect("got_land_" + tenant.Name + suffix);
                }
                if (!tenant.SpecialPowerLocTag.empty()) expect(tenant.SpecialPowerLocTag);
                if (campaign.StockExchange == "vantrel") expect("stockexchange_dlc_" + tenant.Name + "_bid");
            }
            for (const CampaignBuilding& building : campaign.Buildings) {
                expect(building.ConstructionLocalization());
                expect(building.IntroductionLocalization());
                expect(building.WelcomeLocalization());
                expect(building.LostLocalization());
                expect(building.WonLocalization());
            }
            for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
                expect(upgrade.NameLocalization());
                expect(upgrade.DescriptionLocalization());
                expect(upgrade.IntroductionLocalization());
            }
            for (const SaloonOfferDefinition& deal : campaign.SaloonOffers) {
                for (const std::string& key : {deal.Localization, "recap_" + deal.Localization}) {
                    expect(key);
                    // Every placeholder must have a value.
                    for (size_t at = 0; (at = texts[key].find("@{", at)) != std::string::npos; ++at) {
                        std::string tag = texts[key].substr(at + 2, texts[key].find('}', at) - at - 2);
                        if (tag == "year") continue;
                        for (const std::string_view what : {"_price", "_usual"}) {
                            if (tag.ends_with(what)) tag.resize(tag.size() - what.size());
                        }
                        const auto& values = deal.LevelModifiers;
                        CAPTURE(key);
                        CHECK_MESSAGE(std::ranges::find(values, tag, &SaloonModifier::LzTag) != values.end(), tag);
                    }
                }
            }
            for (const Artifact& artifact : campaign.Artifacts) {
                expect("artefact_name_" + artifact.Name);
                expect("artefact_desc_" + artifact.Name);
            }
            for (const std::string& seller : campaign.ArtifactSellerNames) expect(seller);
        }
    }
}

TEST_CASE("the town has a hundred shares in every year, less those that nobody wins in deep levels") {
    for (const std::string& name : CampaignNames()) {
        for (const std::vector<int>& depths : {std::vector{0}, {2500, 0, 4000}, {9000}}) {
            CAPTURE(name);
            CAPTURE(depths.front());
            ScriptedCampaignOptions options;
            options.Depths = depths;
            options.Bids = depths.front() > 0;
            options.BetweenSteps = [](CampaignData& data) {
                int shares = data.IsEndGame() ? std::max(0, data.EndgameStocks) : 0;
                for (const TenantData& tenant : data.Tenants) shares += tenant.Away ? 0 : tenant.Stocks;
                for (size_t year = static_cast<size_t>(data.Occasion) - 1; year < data.LevelStocks.size(); ++year) {
                    shares += data.LevelStocks[year];
                }
                for (const int year : data.Campaign->DeepmodeOccassions) {
                    const bool isToCome = year > data.Occasion || (year == data.Occasion && data.ReadyToPlayDeepMode());
                    if (isToCome) shares += data.GetCurrentDeepModeTarget(year).PrimaryStockReward;
                }
                CAPTURE(data.Occasion);
                if (data.DetermineWinner()) return;
                CHECK(shares <= 100);
                if (data.Campaign->DeepmodeOccassions.empty()) CHECK(shares == 100);
            };
            PlayScripted(Load(name), options);
        }
    }
}

TEST_CASE("no useless deal is offered") {
    struct Case {
        const char* Campaign;
        const char* Deal;
        std::vector<std::string> Owned;
        Fix32 Variation;
        bool IsUseful;
    };
    const Case cases[] = {{"gushmere", "offer_saloon_pipes", {}, Fix32::One(), true},
                          {"gushmere", "offer_saloon_pipes", {"pipe_yard"}, Fix32::One(), false},
                          {"gushmere", "offer_saloon_pipes", {"pipe_yard"}, Fix32::Zero(), true},
                          {"gushmere", "offer_saloon_interest", {}, Fix32::Half(), true},
                          {"underground", "offer_saloon_refinery", {}, Fix32::Half(), false},
                          {"underground", "offer_saloon_refinery", {"refinery"}, Fix32::Half(), true}};
    for (const Case& test : cases) {
        CAPTURE(test.Deal);
        CAPTURE(test.Variation.ToString());
        auto data = CampaignData::GenerateCampaignData(
            std::make_shared<const Gushmere::Campaign::Campaign>(Load(test.Campaign)), 7, [](int) { return 0; });
        data.ActivePlayer().OwnedUpgrades = test.Owned;
        const SaloonOfferDefinition& deal = *FindSaloonOfferDefinition(data.Campaign->SaloonOffers, test.Deal);
        const std::vector<Fix32> variations(deal.LevelModifiers.size(), test.Variation);
        CHECK(data.IsUseful(SaloonOffer(1, deal, 0, 0, Fix32::Half(), variations), data.ActivePlayer()) ==
              test.IsUseful);
    }
}

TEST_CASE("a deal for pipes doesn't replace the effect of a better invention, offline and online") {
    auto data = CampaignData::GenerateCampaignData(
        std::make_shared<const Gushmere::Campaign::Campaign>(Load("gushmere")), 7, [](int) { return 0; });
    TenantData& player = data.ActivePlayer();
    const SaloonOfferDefinition& deal = *FindSaloonOfferDefinition(data.Campaign->SaloonOffers, "offer_saloon_pipes");
    data.SaloonOffers = {SaloonOffer(1, deal, 0, 0, Fix32::Half(), {Fix32::One()})};
    const auto price = [&] { return data.CreateLevelConfig(player).PipeUnitPrice[0]; };
    const Fix32 usual = price();
    player.PurchasedSaloonOfferIDs = {1};
    const Fix32 dealt = price();
    player.OwnedUpgrades = {"pipe_yard"};
    const Fix32 both = price();
    player.PurchasedSaloonOfferIDs.clear();
    CHECK(dealt < usual);
    CHECK(both < dealt);
    CHECK(both == price());
    CHECK(data.Campaign->CreateMultiplayerLevelConfig(player.OwnedUpgrades, data.SaloonOffers).PipeUnitPrice[0] ==
          both);
}

TEST_CASE("later upgrades never reduce the effect of earlier ones") {
    for (const char* name : {"gushmere", "vantrel", "underground"}) {
        CAPTURE(name);
        auto data = CampaignData::GenerateCampaignData(std::make_shared<const Gushmere::Campaign::Campaign>(Load(name)),
                                                       7, [](int) { return 0; });
        auto& owned = data.ActivePlayer().OwnedUpgrades;
        for (const CampaignUpgrade& upgrade : data.Campaign->Upgrades) owned.push_back(upgrade.Name);
        const LevelConfig rules = data.CreateLevelConfig(data.ActivePlayer());
        std::ranges::reverse(owned);
        CHECK(ToJson(data.CreateLevelConfig(data.ActivePlayer())) == ToJson(rules));
        for (int tier = 1; tier < rules.WagonOilStorage.Count(); ++tier) {
            CHECK(rules.WagonMaxSpeed.AtOrLast(tier) >= rules.WagonMaxSpeed.AtOrLast(tier - 1));
        }
    }
}
