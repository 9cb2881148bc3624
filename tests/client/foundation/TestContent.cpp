#include "client/foundation/content/AreaDefinition.hpp"
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "core/records/Json.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

namespace {

struct Progress {
    bool HasWonGushmere = false;
    int HighestGushmereArea = 0, HighestVantrelArea = 0, HighestUndergroundArea = 0;
};

}  // namespace

TEST_CASE("all pictures, colours and names in the game's content exist") {
    ClientGame game;
    CHECK(GuyMapping::Get().Find("mayor"));
    CHECK(TenantMapping::Get().Find("joshua")->portraitSprite);
    CHECK(InventionMapping::Get().Find("mole")->inventionImage);
    CHECK(SpriteMapping::OfArtefacts().Find("crown"));
    CHECK_FALSE(GuyMapping::Get().Find("nobody"));
    CHECK(CampaignColors::Get().CanAffordTicket.A == 1);
    CHECK(&GuyMapping::Get() == &GuyMapping::Get());
    for (const GuyMap& guy : GuyMapping::Get().guyMaps) {
        CHECK_MESSAGE((guy.portraitSprite && Localization::KeyExists(guy.GetNameLocalizationKey())), guy.guyID);
    }
    for (int Tip::*kind : {&Tip::UnlockGushmereArea, &Tip::UnlockVantrelArea, &Tip::UnlockUndergroundArea}) {
        CHECK(GetMayorTips(kind).size() == 20);  // must stay 20, since saves have one flag for each tip
    }
    for (const Tip& tip : TipList::Get()) {
        CHECK(Localization::KeyExists(tip.NameLocalizationKey));
        CHECK(Localization::KeyExists(tip.BodyLocalizationKey));
    }
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("areas are unlocked by progress") {
    ClientGame game;
    const auto& areas = AreaDefinitions::Get();
    std::string open;
    const auto listOpen = [&](const Progress& progress) {
        open.clear();
        for (const AreaDefinition& area : areas) open += area.IsAvailable(progress) ? 'x' : '.';
        return open;
    };
    CHECK(listOpen({}) == "x.........");
    CHECK(listOpen({.HighestGushmereArea = 2}) == "xxx.......");
    CHECK(listOpen({.HasWonGushmere = true, .HighestGushmereArea = 4}) == "xxxxx.....");
    CHECK(listOpen({.HighestVantrelArea = 1, .HighestUndergroundArea = 1}) == "x.....xxx.");
    CHECK(listOpen({.HighestVantrelArea = 2}) == "x....x...x");

    AreaDefinition island = areas[4];
    island.isVantrel = true;  // if an area belongs to several campaigns, the first one counts
    CHECK_FALSE(island.IsAvailable(Progress{.HighestVantrelArea = 9}));
    for (size_t i = 0; i < areas.size(); ++i) CHECK(areas[i].seedIndex == static_cast<int>(i));
}

TEST_CASE("all characters named by the areas' campaigns have portraits") {
    ClientGame game;
    for (const AreaDefinition& area : AreaDefinitions::Get()) {
        const auto campaign = area.GetCampaign();
        CAPTURE(campaign.Name);
        CHECK(area.GetStartingUpgrades(campaign).size() == area.startingUpgrades.size());
        for (const auto& upgrade : campaign.Upgrades)
            CHECK_MESSAGE(InventionMapping::Get().Find(upgrade.Name), upgrade.Name);
        for (const auto& tenant : campaign.PossibleTenants)
            CHECK_MESSAGE(TenantMapping::Get().Find(tenant.Name), tenant.Name);
        for (const auto& guy : campaign.Guys) CHECK_MESSAGE(GuyMapping::Get().Find(guy.Name), guy.Name);
        for (const auto& artefact : campaign.Artifacts)
            CHECK_MESSAGE(SpriteMapping::OfArtefacts().Find(artefact.Name), artefact.Name);
    }
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("an area's upgrades come from its campaign; unknown ones are reported") {
    ClientGame game;
    Gushmere::Campaign::Campaign campaign;
    campaign.LevelConfigName = "vantrel";
    campaign.Upgrades.resize(2);
    campaign.Upgrades[0].Name = "mole";
    campaign.Upgrades[1].Name = "wagon_2";
    AreaDefinition area;
    area.provinceName = "desert";
    area.startingUpgrades = {"wagon_2", "wagon_99", "mole"};
    const auto upgrades = area.GetStartingUpgrades(campaign);
    REQUIRE(upgrades.size() == 2);
    CHECK(upgrades[0].Name == "wagon_2");
    CHECK(game.TakeLines("'desert' attempting to add non-existent upgrade 'wagon_99'") == 1);
    // Every campaign has separate rules for ordinary levels and for deep levels.
    CHECK(area.GetLevelConfig(campaign, false).Calendar.Count() > 0);
    CHECK(Gushmere::ToJson(area.GetLevelConfig(campaign, true)) !=
          Gushmere::ToJson(area.GetLevelConfig(campaign, false)));
}
