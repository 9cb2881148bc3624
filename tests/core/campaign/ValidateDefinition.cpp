/*
 * Checks a campaign definition against a set of rules and returns the broken ones as readable
 * sentences; an empty list means that none was found. ValidateDefinition makes a Validator, whose
 * Validate runs one group of checks after another, and these add to a shared list of faults. A
 * broken rule doesn't stop the other groups, except that missing basic parts end the run early,
 * since later groups read them directly. CheckEdits has to run before CheckPrices, because it
 * decides whether the upgrades' edits can be applied for the price check.
 */
#include "tests/core/campaign/ValidateDefinition.hpp"

#include <algorithm>
#include <numeric>
#include <set>

#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/campaign/TownBuildings.hpp"

namespace Gushmere::Campaign {
namespace {

using Names = std::set<std::string, std::less<>>;

constexpr double Fix32End = 32767;  // prices and total costs must stay below this limit
constexpr double MapWidth = 1190;
constexpr double MapHeight = 1080;

// The names that campaign definitions may use, because pictures, texts and scripts exist for them.
const Names provinces{"fertile", "desert", "valley", "plains",     "snow",
                      "volcano", "cliffs", "island", "island_dlc", "deepmode"};

// Rules that have no effect in a level. Saloon deals about interest may only change these and the rules for loans.
const Names harmlessFields{"DynamitePrice",         "PipeGasPushAmount",      "WagonRigRange",
                           "WagonMaxTransferSpeed", "BonusStartingMoney",     "WaterOilCombinedTransferMultiplier",
                           "HeatOilSpeedModifier",  "PipeCollisionCorrection"};

bool IsAboutLava(const SerializableModifier& edit) {
    return edit.Name.find("Heat") != std::string::npos || edit.Name.find("Lava") != std::string::npos;
}

// Serves for one run: the faults and editsFit are never reset, so a second Validate would report
// the old faults again. It keeps a reference to the campaign, which must live as long as the
// Validator.
class Validator {
public:
    explicit Validator(const Campaign& campaign) : campaign(campaign) {
        // A missing generator configuration counts as offline here. Validate reports it
        // afterwards.
        online = campaign.EstateGeneratorConfig && campaign.EstateGeneratorConfig->Type == "Multiplayer";
    }

    std::vector<std::string> Validate() {
        Expect(campaign.EstateGeneratorConfig.has_value(), "EstateGeneratorConfig is missing");
        Expect(campaign.StockGeneratorConfig.has_value(), "StockGeneratorConfig is missing");
        Expect(!campaign.Areas.empty(), "there are no areas");
        // CheckMap reads Areas[0] and the generator's configuration, and CheckStocks reads the
        // stock configuration, all without testing for them.
        if (!faults.empty()) return faults;
        CheckPlayers();
        CheckMap();
        CheckStocks();
        CheckMoney();
        CheckGames();
        CheckDeepLevels();
        CheckEdits();
        CheckPrices();
        CheckNames();
        CheckStory();
        return faults;
    }

private:
    void Expect(bool holds, const std::string& fault) {
        // Only records the fault. Callers whose next step needs the condition must test it again,
        // as CheckMap does for a missing MultiplayerConfig.
        if (!holds) faults.push_back(fault);
    }
    int Occasions() const { return campaign.GetMaxOccasions(); }
    size_t NumAreas() const { return campaign.Areas.size(); }

    void CheckPlayers() {
        Expect(campaign.NumPlayers == 4, "NumPlayers must be 4: the exchange has four places");
        Expect(static_cast<int>(campaign.PossibleTenants.size()) >= campaign.NumPlayers, "there are too few tenants");
        Names seen;
        for (const CampaignTenant& tenant : campaign.PossibleTenants) {
            // insert reports false for a name that is already there, so three tenants of one name
            // give two faults.
            Expect(seen.insert(tenant.Name).second, "two tenants are called " + tenant.Name);
        }
    }

    void CheckMap() {
        // CheckPlayers only reports a wrong number of players, so a 0 can still arrive here and
        // would make the remainder below divide by zero. With 4 players, the first area needs at
        // least 8 estates and each area a multiple of 4.
        const int players = std::max(1, campaign.NumPlayers);
        Expect(campaign.Areas[0].GetNumEstates() >= 2 * players,
               "the first area needs twice as many estates as tenants");
        // Online, the areas use one common list of vertices, so the triangles of each area are
        // checked against its length.
        size_t shared = 0;
        if (online) {
            const auto& map = campaign.EstateGeneratorConfig->MultiplayerConfig;
            Expect(map.has_value(), "MultiplayerConfig is missing");
            if (!map) return;
            shared = static_cast<size_t>(map->AreaVertices.Count());
            Expect(map->StartingEstates.Count() == players, "there must be as many starting estates as seats");
            Expect(map->StartingProvince == campaign.Areas[0].Province, "StartingProvince must be the first province");
            for (const GamePosition& position : map->StartingEstates) CheckPosition(position, "a starting estate");
        } else {
            Expect(!campaign.EstateGeneratorConfig->MultiplayerConfig, "MultiplayerConfig belongs to type Multiplayer");
        }
        for (const CampaignArea& area : campaign.Areas) {
            const std::string& name = area.Province;
            const size_t vertices = online ? shared : static_cast<size_t>(area.Vertices.Count());
            Expect(area.GetNumEstates() % players == 0, name + ": the estates must come in multiples of the tenants");
            Expect(vertices > 0, name + ": there are no vertices");
            Expect(area.TriangleIndices.size() % 3 == 0, name + ": triangles need three vertices");
            // The cast turns a negative index into a very large number, so one comparison covers
            // both ends: with 10 vertices, 0 to 9 pass, while -1 and 10 fail.
            Expect(std::ranges::all_of(area.TriangleIndices,
                                       [&](int index) { return static_cast<size_t>(index) < vertices; }),
                   name + ": a triangle refers to a vertex that doesn't exist");
            Expect(area.OilRandomizations.size() <= area.EstatePositions.size(),
                   name + ": there are more oil randomizations than estates");
            for (const GamePosition& position : area.EstatePositions) CheckPosition(position, name + ": an estate");
            Expect(provinces.contains(name), name + ": nobody has drawn this province");
        }
    }
    void CheckPosition(GamePosition position, const std::string& what) {
        // The edges belong to the map: 0 and 1190 are valid for I, 0 and 1080 for J.
        Expect(
            position.I >= 0 && position.J >= 0 && position.I.Double() <= MapWidth && position.J.Double() <= MapHeight,
            what + " lies outside the map, at " + position.ToString());
    }

    void CheckStocks() {
        const StockGeneratorConfig& stocks = *campaign.StockGeneratorConfig;
        if (stocks.Type == "Random") {
            // FirstLevel counts from 0. With 28 occasions, 0 to 27 are valid offline and 1 to 27
            // online.
            Expect(stocks.FirstLevel >= 0 && stocks.FirstLevel < Occasions(),
                   "FirstLevel lies beyond the last occasion");
            Expect(!online || stocks.FirstLevel >= 1, "online, the first occasion can't have stocks");
            return;
        }
        Expect(stocks.Type == "Tiered" || stocks.Type == "DeepMode", "StockGeneratorConfig has no such type");
        Expect(std::accumulate(stocks.TierSizes.begin(), stocks.TierSizes.end(), 0) == Occasions(),
               "the stock tiers must cover all occasions");
        Expect(stocks.TierSizes.size() == stocks.StockAmounts.size(), "every stock tier needs an amount");
        // inner_product reads as many amounts as there are tiers and would run past the end of a
        // shorter list. The last check also needs a first amount.
        if (stocks.TierSizes.size() != stocks.StockAmounts.size() || stocks.TierSizes.empty()) return;
        // Multiplies each tier's number of occasions by its amount. Tiers of 8, 10 and 10
        // occasions with 0, 4 and 6 stocks cover 28 occasions and give 0 + 40 + 60 = 100.
        int total =
            std::inner_product(stocks.TierSizes.begin(), stocks.TierSizes.end(), stocks.StockAmounts.begin(), 0);
        if (stocks.Type == "DeepMode") {
            // Deep targets add their primary rewards to the same 100, so tiers that give 80 leave
            // 20 for them. Secondary rewards aren't added.
            for (const DeepModeTarget& target : campaign.DeepModeTargets) {
                total += target.PrimaryStockReward;
                Expect(target.SecondaryStockReward <= target.PrimaryStockReward,
                       "a secondary target gives more stocks than the primary one");
            }
        }
        Expect(total == 100, "there are " + std::to_string(total) + " stocks instead of 100");
        Expect(!online || stocks.StockAmounts[0] == 0, "online, the first occasion can't have stocks");
    }

    void CheckMoney() {
        // The larger of the two amounts is the limit: a LevelStartingMoney of 3000 raises it from
        // 2000 to 3000.
        Expect(campaign.TenantStartingMoney >= std::max(2000, campaign.LevelStartingMoney),
               "TenantStartingMoney doesn't pay for the first estate and level");
        Expect(!online || (campaign.TenantStartingMoney >= 5000 && campaign.TenantStartingMoney <= 100000),
               "online, TenantStartingMoney lies between 5000 and 100000");
        Expect(campaign.MaxBankruptOccasions == -1 || campaign.MaxBankruptOccasions >= 1,
               "MaxBankruptOccasions is -1 or at least 1");
        Expect(campaign.LoanUnitSize > 0, "LoanUnitSize must be above 0");
        Expect(!online || campaign.LandAuctionConfig == LandAuctionConfig::Classic(),
               "online, LandAuctionConfig must be the classic ladder");
        Expect(static_cast<int>(campaign.LevelLengths.size()) >= Occasions(), "LevelLengths must cover all occasions");
        Expect(std::ranges::all_of(campaign.LevelLengths, [](int m) { return m == 3 || m == 6 || m == 12; }),
               "a level takes 3, 6 or 12 months");
        const auto& modifiers = campaign.AIConfig.ProfitModifiers;
        // The list is either empty or has one entry for each occasion in ascending order. The
        // entry at index 2 must name occasion 3, so swapped entries are found although the length
        // is right. However many entries are wrong, one fault is reported.
        bool one = modifiers.empty() || static_cast<int>(modifiers.size()) == Occasions();
        for (size_t i = 0; i < modifiers.size(); ++i) one = one && modifiers[i].Occasion == static_cast<int>(i) + 1;
        Expect(one, "ProfitModifiers need one entry for each occasion");
    }

    void CheckGames() {
        const auto each = [this](const auto& list) { return list.size() == NumAreas(); };
        Expect(each(campaign.HigherLowerCosts) && each(campaign.HigherLowerPrizes) && each(campaign.DiceGameCosts),
               "the games need a cost and a prize for each area");
        Expect(campaign.NumHigherLowerCards >= 2, "NumHigherLowerCards must be at least 2");
        const int dynamite = campaign.StartingDynamiteOfferOccasion;
        Expect(dynamite == -1 || (dynamite >= 1 && dynamite <= Occasions()),
               "StartingDynamiteOfferOccasion is -1 or an occasion");
        Expect(campaign.DiamondPricesMin.size() == campaign.DiamondPricesMax.size(),
               "the diamond prices differ in length");
        if (campaign.ShouldGiftBonusIslandWhenWon) {
            Expect(campaign.BonusIslandInput.has_value() && !campaign.BonusIslandProvince.empty(),
                   "the bonus island isn't described");
            // Runs even if the input or the province is missing, because Expect doesn't return
            // from here.
            CheckPosition(campaign.BonusIslandLocation, "the bonus island");
        }
    }

    void CheckDeepLevels() {
        if (campaign.DeepmodeOccassions.empty()) return;
        Expect(campaign.DeepModeTargets.size() == campaign.DeepmodeOccassions.size(),
               "every deep level needs a target");
        for (const int occasion : campaign.DeepmodeOccassions) {
            Expect(occasion >= 2 && occasion <= Occasions(), "deep levels come from occasion 2 on");
        }
        for (const DeepModeTarget& target : campaign.DeepModeTargets) {
            // The player has no range, so 4 players need 3.
            Expect(static_cast<int>(target.AIDepthRanges.size()) == campaign.NumPlayers - 1,
                   "a deep level's target needs a range for each rival");
            // With a LevelHeight of 9000, both targets must be below 900, and 900 itself fails.
            const double deepest = campaign.DeepModeConfig.LevelHeight.Double() / 10;
            Expect(target.PrimaryDepthTarget.Double() < deepest && target.SecondaryDepthTarget.Double() < deepest,
                   "a deep target lies below the level; targets count tenths of its depth");
        }
        for (const CampaignArea& area : campaign.Areas) {
            Expect(area.DeepModeProvince == "deepmode", area.Province + ": DeepModeProvince must be deepmode");
        }
        Expect(campaign.DeepModeConfig.IsDeepMode, "the deep level's rules aren't those of a deep level");
    }

    // ---- Each edit must name a field that supports this type of edit.

    void CheckEdit(EditableRecord record, const SerializableModifier& edit, const std::string& owner) {
        // Find returns a variant. If it holds none of the three pointer types tested here, the
        // edit doesn't fit.
        const FieldRef field = record.Find(edit.Name);
        const bool number = std::holds_alternative<Fix32*>(field);
        const bool whole = std::holds_alternative<int32_t*>(field);
        bool fits = false;
        if (edit.Type == "settier") {
            // The type is tested first, because std::get throws on another type. Valid tiers are 0
            // to 19.
            fits = std::holds_alternative<Tiers<Fix32>*>(field) && std::get<Tiers<Fix32>*>(field)->Present() &&
                   edit.Tier >= 0 && edit.Tier < 20;
        } else {
            // Whole numbers take edits other than a replacement, provided that their present size
            // is below 32767: 30000 passes and 40000 fails. Fix32 fields have no such limit here.
            fits = number || (whole && edit.Type != "replacement" && std::abs(*std::get<int32_t*>(field)) < Fix32End);
        }
        Expect(fits, owner + " can't edit " + edit.Name);
        // One edit that doesn't fit keeps this false for the rest of the run.
        editsFit = editsFit && fits;
    }

    void CheckEdits() {
        // Editable records give out pointers for writing, which the constant campaign can't
        // supply. The copy is only searched and no edit is applied to it, so each edit is checked
        // against the original values.
        Campaign copy = campaign;
        for (const CampaignTenant& tenant : campaign.PossibleTenants) {
            for (const auto& edit : tenant.LevelConfigModifiers) CheckEdit(copy.Config, edit, tenant.Name);
            // These edits apply to the campaign itself, those above to the rules of a level.
            for (const auto& edit : tenant.CampaignConfigModifiers) CheckEdit(copy, edit, tenant.Name);
        }
        for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
            for (const auto& edit : upgrade.LevelConfigModifiers) CheckEdit(copy.Config, edit, upgrade.Name);
            for (const auto& edit : upgrade.AIConfigModifiers) CheckEdit(copy.AIConfig, edit, upgrade.Name);
        }
        for (const SaloonOfferDefinition& offer : campaign.SaloonOffers) {
            const bool interest = offer.Name.find("offer_saloon_interest") != std::string::npos;
            for (const SaloonModifier& modifier : offer.LevelModifiers) {
                // The values are left empty, because CheckEdit only reads the type, the name and
                // the tier. The ranges are checked below.
                CheckEdit(copy.Config, {modifier.Type, modifier.Name, {}, modifier.Tier}, offer.Name);
                Expect(!interest || modifier.Name.starts_with("Loan") || harmlessFields.contains(modifier.Name),
                       offer.Name + " is about loans but changes " + modifier.Name + " in the level");
                for (const auto* values : {&modifier.MinValues, &modifier.MaxValues}) {
                    Expect(std::ranges::all_of(*values, [](Fix32 v) { return std::abs(v.Double()) < 327; }),
                           offer.Name + ": values must stay below 327");
                }
            }
        }
    }

    // ---- No combination of purchases may cause an overflow in a price or in a rival's calculations.

    void CheckPrices() {
        Expect(campaign.Config.RefineryOilConsumption > 0 && campaign.Config.RefineryWaterConsumption > 0 &&
                   campaign.Config.WellOilFactor > 0,
               "the level's rules need oil wells and refineries that consume something");
        // These copies collect the effects of all upgrades together, while the campaign stays
        // unchanged.
        LevelConfig rich = campaign.Config;
        LevelAIConfig model = campaign.AIConfig;
        // The unedited rules are checked on their own, because an edit that lowers a price or a
        // number could hide a fault.
        CheckShoppingList(rich, model);
        if (editsFit) {
            for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
                ApplyEdits(rich, upgrade.LevelConfigModifiers);
                ApplyEdits(model, upgrade.AIConfigModifiers);
            }
            CheckShoppingList(rich, model);
        }
        for (const SaloonOfferDefinition& offer : campaign.SaloonOffers) {
            // Starting at 1 keeps modifiers below 1 from hiding a high price. With 0.8 and 1.5, a
            // price of 20000 counts as 30000 and passes; one of 22000 counts as 33000 and fails.
            double factor = 1;
            for (const Fix32 area : offer.AreaPriceModifiers) factor = std::max(factor, area.Double());
            for (const Fix32 price : offer.MaxPrices) {
                Expect(price.Double() * factor < Fix32End, offer.Name + " is too expensive");
            }
        }
    }

    void CheckShoppingList(const LevelConfig& level, const LevelAIConfig& model) {
        // Multiplies as double, since the product might not fit a Fix32. For instance, 20 rigs at
        // 1500 cost 30000 and pass, but 22 cost 33000 and fail.
        const auto check = [this](const char* what, Fix32 count, Fix32 price) {
            Expect(count.Double() * price.Double() < Fix32End, std::string("rivals could buy too many ") + what);
        };
        check("dowsers", model.DowsersMax, level.DowserPrice);
        check("moles", model.MolesMax, level.MolePrice);
        check("rigs", model.RigsMax, level.RigPrice);
        check("refineries", model.RefineriesMax, level.RefineryPrice);
        // Assumes half as many super silos as silos: a SilosMax of 10 means 5 of them.
        check("super silos", model.SilosMax / 2, level.SuperSiloPrice);
        // Silos have several prices, and each is checked with the full number.
        for (const Fix32 price : level.SiloPrice) check("silos", model.SilosMax, price);
        check("wagons", model.WagonsMax, level.WagonPrice);
        check("wrapped elbows", model.ElbowWrapTimes, level.ElbowWrapPrice);
    }

    // ---- Names that other parts of the game look up

    void CheckNames() {
        std::ranges::move(FindTownFaults(campaign), std::back_inserter(faults));
        Names buildings;
        for (const CampaignBuilding& building : campaign.Buildings) buildings.insert(building.Name);
        Names upgrades;
        for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
            // The result may be null, so it is tested first below. A known shop isn't enough,
            // because the campaign must contain the building too.
            const TownBuilding* shop = FindTownBuilding(upgrade.Building);
            Expect(upgrades.insert(upgrade.Name).second, "two upgrades are called " + upgrade.Name);
            Expect(shop && shop->SellsUpgrades() && buildings.contains(upgrade.Building),
                   upgrade.Name + " is sold nowhere");
        }
        // This needs a second pass, since an upgrade may require one that stands later in the
        // list.
        for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
            for (const std::string& required : upgrade.UpgradeRequirements) {
                Expect(upgrades.contains(required), upgrade.Name + " requires the unknown " + required);
            }
        }
        // Online, lava counts as missing whatever the areas say.
        const bool hasLava = !online && std::ranges::any_of(campaign.Areas, [](const CampaignArea& area) {
            return area.AvgLavaAmount > 0;
        });
        for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
            Expect(hasLava || std::ranges::none_of(upgrade.LevelConfigModifiers, &IsAboutLava),
                   upgrade.Name + " needs lava, and there is none in this land");
        }
        for (const AIUpgradeProfile& profile : campaign.AIUpgradeProfiles) {
            for (const auto& entry : profile.Upgrades) {
                Expect(upgrades.contains(entry.Name), "the rivals' profile " + profile.Name + " lists " + entry.Name);
            }
        }
        Names offers;
        for (const SaloonOfferDefinition& offer : campaign.SaloonOffers) {
            Expect(offers.insert(offer.Name).second, "two saloon offers are called " + offer.Name);
            Expect(std::ranges::find(SaloonGuests, offer.Guy) != SaloonGuests.end(),
                   offer.Name + " is offered by nobody with a portrait");
        }
        for (const Artifact& artifact : campaign.Artifacts) {
            Expect(std::ranges::none_of(artifact.Name, [](char c) { return c >= 'A' && c <= 'Z'; }),
                   artifact.Name + " must be in lower case");
            Expect(campaign.ProvinceOrder(artifact.Province) >= 0, artifact.Name + " lies in no province");
        }
    }

    // ---- What each campaign's narration and tutorials rely on

    void CheckBuildings(std::initializer_list<const char*> names) {
        for (const char* name : names) {
            Expect(std::ranges::find(campaign.Buildings, name, &CampaignBuilding::Name) != campaign.Buildings.end(),
                   std::string("the town lacks its ") + name);
        }
    }
    // Checks that the campaign has this upgrade, and that it appears in the given year. With 0, any year is accepted.
    void CheckUpgrade(const char* name, int occasion = 0) {
        const CampaignUpgrade* upgrade = campaign.FindUpgrade(name);
        Expect(upgrade, std::string("the upgrade ") + name + " is missing");
        // Expect has reported a missing upgrade but doesn't return, so the pointer must be tested
        // again.
        if (upgrade && occasion != 0) {
            Expect(upgrade->Occasion == occasion,
                   std::string(name) + " must come at occasion " + std::to_string(occasion));
        }
    }
    void CheckStructure(size_t areas, int occasions) {
        // Campaigns whose names end in this way may have another number of occasions, but the
        // number of areas still counts.
        const bool isDrillfest = campaign.Name.ends_with("_drillfest");
        Expect(NumAreas() == areas && (Occasions() == occasions || isDrillfest),
               "there must be " + std::to_string(areas) + " areas and " + std::to_string(occasions) + " occasions");
    }

    void CheckStory() {
        // Online campaigns skip the story rules, and offline a story other than the three below
        // has none.
        if (online) return;
        if (campaign.Story.Value == "gushmere") CheckBaseStory();
        if (campaign.Story.Value == "vantrel") {
            CheckStructure(3, 30);
            CheckBuildings({"shed", "saloon2", "underground"});
            for (const char* name : {"mole_lava", "mole_artefact", "heat_growth_1", "heat_conversion_1"}) {
                CheckUpgrade(name);
            }
        }
        if (campaign.Story.Value == "underground") {
            CheckStructure(2, 16);
            CheckBuildings({"balloon", "water", "saloon3"});
            for (const char* name : {"refinery", "refinery_booster", "mole_water", "water_drill_1"}) CheckUpgrade(name);
            const CampaignUpgrade* reveal = campaign.FindUpgrade("pipe_reveal_range_1");
            // Being present isn't enough: the upgrade's occasion must be one of the deep ones.
            Expect(reveal && std::ranges::find(campaign.DeepmodeOccassions, reveal->Occasion) !=
                                 campaign.DeepmodeOccassions.end(),
                   "pipe_reveal_range_1 must come with a deep level");
        }
    }

    void CheckBaseStory() {
        CheckStructure(4, 28);
        // The code below reads areas 0 to 3, and CheckStructure has only reported a wrong number.
        if (NumAreas() != 4) return;
        // Areas count from 0, so first(1) is the first occasion of the second area.
        const auto first = [this](int area) { return campaign.GetFirstOccasionForProvince(area); };
        CheckUpgrade("mole_diamond", first(1));
        CheckUpgrade("rig_rocks", first(1));
        CheckUpgrade("mole_gas", first(2));
        CheckUpgrade("elbow_right", first(2));
        // Lies halfway through the third area, rounded down: if areas three and four begin at
        // occasions 15 and 22, this is (15 + 22) / 2 = 18.
        CheckUpgrade("supersilo", (first(2) + first(3)) / 2);
        CheckUpgrade("elbow_thermal", first(3));
        for (const char* name : {"mole", "scanner", "wagon_2", "rig_speed_2", "company_switch_left"}) {
            CheckUpgrade(name);
        }
        for (size_t i = 0; i < 4; ++i) {
            const CampaignArea& area = campaign.Areas[i];
            // Comparing two truth values checks both directions: diamonds in the first area are a
            // fault, and so is a later area without them.
            Expect((area.AvgDiamonds > 0) == (i >= 1), area.Province + ": diamonds come with the second area");
            Expect((area.AvgGasSupply > 0) == (i >= 2), area.Province + ": gas comes with the third area");
            Expect((area.AvgLavaAmount > 0) == (i >= 3), area.Province + ": lava comes with the fourth area");
        }
        const auto& lengths = campaign.LevelLengths;
        // The first 12 must be at index 4, which is occasion 5. Without a 12, year is the end of
        // the list and the distance is its length, which is at least 5 by then and so never 4. The
        // size is tested first because lengths[1] needs it.
        const auto year = std::ranges::find(lengths, 12);
        Expect(lengths.size() >= 5 && lengths[1] == 6 && year - lengths.begin() == 4,
               "occasion 2 takes half a year and occasion 5 is the first full year");
    }

    const Campaign& campaign;
    bool online = false;
    bool editsFit = true;
    std::vector<std::string> faults;
};

}  // namespace

std::vector<std::string> ValidateDefinition(const Campaign& campaign) { return Validator(campaign).Validate(); }

}  // namespace Gushmere::Campaign
