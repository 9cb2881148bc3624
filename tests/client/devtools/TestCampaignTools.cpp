/*
 * Exercises the developers' tools: starting campaigns in any year, skipping years, cheats, panels,
 * totals and deleting all data. DebugStartCampaign puts the new campaign into the CampaignManager
 * singleton, and the tests read the result from there, so a game must exist before a campaign is
 * started. Several tests keep a reference to the campaign's data or tenants and read it again
 * after each tool has run, which shows the changes directly. Scenes change only while the game is
 * stepped, hence the waits before a scene is looked up.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>

#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/Panels.hpp"
#include "client/devtools/campaigns/CampaignStarter.hpp"
#include "client/devtools/campaigns/CampaignTotals.hpp"
#include "client/devtools/campaigns/TownCheats.hpp"
#include "client/devtools/level/LevelCheats.hpp"
#include "client/foundation/running/Settings.hpp"
#include "core/level/LevelStats.hpp"
#include "tests/client/LevelGame.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A campaign that begins in a later year distributes land and shares, and opens its town") {
    // The list is fetched in a game of its own, which is destroyed when the lambda returns, before
    // the loop creates the next one.
    const auto starts = [] {
        const ClientGame game;
        return GetCampaignStarts();
    }();
    CHECK(starts.size() > 20);
    for (const NamedCampaignStart& one : starts) {
        CAPTURE(one.Title);
        ClientGame game;
        DebugStartCampaign(one.Start);
        const auto& data = *CampaignManager::Instance()->CampaignData();
        CHECK(data.CurrentProvince() == data.Campaign->ProvinceOrdered(one.Start.Area));
        const auto played = std::ranges::count_if(data.Estates, &Campaign::Estate::Played);
        // Each finished year uses up one estate per tenant. In year 4 with 4 tenants, 3 * 4 = 12
        // estates must have been played.
        CHECK(played == (data.Occasion - 1) * std::ssize(data.Tenants));
        // A start counts its years from 0 and the campaign counts from 1, so a start at 15 gives
        // year 16. With -1 the start doesn't name a year, so there is nothing to compare.
        if (one.Start.Occasion != -1) CHECK(data.Occasion == one.Start.Occasion + 1);
        int shares = 0;
        for (const auto& tenant : data.Tenants) shares += tenant.Stocks;
        // The tenants' shares are parts of one whole, so together they can't exceed 100.
        CHECK(shares <= 100);
        // Earlier starts may have no shares sold yet, so some are only required from year 16 on.
        if (data.Occasion > 15) CHECK(shares > 0);
        game.Hand.Wait(3);
        CHECK(game.App.FindScene("town"));
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("A campaign that begins in a later year has the inventions that rivals own by then") {
    const ClientGame game;
    // The reference belongs to the campaign that is current now. Finish with it before calling
    // begin() again, as the loop over begin(false) does.
    const auto begin = [](bool hasInventions) -> const Campaign::CampaignData& {
        DebugStartCampaign({.Campaign = "gushmere", .Area = 2, .HasInventions = hasInventions});
        return *CampaignManager::Instance()->CampaignData();
    };
    for (const Campaign::TenantData& tenant : begin(false).Tenants) CHECK(tenant.OwnedUpgrades.empty());
    const Campaign::CampaignData& late = begin(true);
    for (const Campaign::TenantData& tenant : late.Tenants) {
        CHECK_FALSE(tenant.OwnedUpgrades.empty());
        for (const std::string& owned : tenant.OwnedUpgrades) {
            CAPTURE(owned);
            const auto sold = std::ranges::find(late.Campaign->Upgrades, owned, &Campaign::CampaignUpgrade::Name);
            REQUIRE(sold != late.Campaign->Upgrades.end());
            // A rival can't own something that wasn't on sale yet: an upgrade offered from year 5
            // must be missing in year 4.
            CHECK(sold->Occasion <= late.Occasion);
        }
    }
}

TEST_CASE("Money added by a developer is there in town, whether it was added in town or in a level") {
    TownGame game;
    game.OpenTown();
    const int before = game.Player().Money();
    LevelCheats().AddMoneyInTown();
    CHECK(game.Player().Money() == before + 1000);
    // The estate has to be chosen before the level is loaded.
    game.Player().CurrentEstateID = game.Data().Estates.front().ID;
    game.Scenes.LoadLevel();
    game.Hand.Step(3);
    REQUIRE(FindOpenLevel());
    LevelCheats().AddMoney(*FindOpenLevel());
    // The sum includes the 1000 from town, so the level's cheat must add to the player's money and
    // not replace it.
    CHECK(game.Player().Money() == before + 2000);
}

TEST_CASE("Developers can give any item to any tenant") {
    TownGame game;
    game.OpenTown();
    const auto& tenants = game.Data().Tenants;
    // Runs one cheat and expects each tenant's money to grow by the given multiple of Gift. With 1
    // and 0, only the player at index 0 gets it and the rival at index 1 gets nothing.
    const auto gets = [&](void (*cheat)(), int player, int rivals) {
        const int own = tenants[0].Money(), other = tenants[1].Money();
        cheat();
        CHECK(tenants[0].Money() - own == player * TownCheats::Gift);
        CHECK(tenants[1].Money() - other == rivals * TownCheats::Gift);
    };
    gets(TownCheats::CheatMoney, 1, 1);
    gets(TownCheats::CheatPlayerMoney, 1, 0);
    gets(TownCheats::CheatAIMoney, 0, 1);
    TownCheats::CheatDiamond();
    CHECK(tenants[1].Diamonds == 1);
    TownCheats::CheatArtifacts();
    // The player gets the campaign's whole set of artifacts, and the rival gets none.
    CHECK(tenants[0].Artifacts.size() == game.Data().Campaign->Artifacts.size());
    CHECK(tenants[1].Artifacts.empty());
}

TEST_CASE("Any campaign can be skipped from its last third to the end game") {
    const auto campaigns = [] {
        const ClientGame game;
        return GetStartableCampaigns();
    }();
    for (const std::string& name : campaigns) {
        CAPTURE(name);
        ClientGame game;
        Settings::ShowTutorials.Set(false);
        const int years = CampaignManager::Instance()->FindCampaign(name)->GetMaxOccasions();
        // The division rounds down: a campaign of 20 years is started with 13, which is its year
        // 14.
        DebugStartCampaign({.Campaign = name,
                            .Area = -1,
                            .Occasion = years * 2 / 3,
                            .HasInventions = true,
                            .Money = 60000,
                            .HasArtifacts = true,
                            .Seed = 7});
        const auto& data = *CampaignManager::Instance()->CampaignData();
        game.Hand.Wait(2);
        // The limit on skips ends the loop even if skipping makes no progress; the check after the
        // loop then fails.
        for (int skipped = 0; !data.IsEndGame() && !data.DetermineWinner() && skipped < years; ++skipped) {
            const int year = data.Occasion;
            CAPTURE(year);
            // Must be read before skipping, which changes it. A skipped deep level doesn't use up
            // a year, any other does.
            const bool isDeep = data.ReadyToPlayDeepMode();
            // The handle becomes empty when its scene is destroyed. Together with the new lookup
            // below, this proves that the town was loaded again and not just left open.
            const Engine::Handle<Engine::Scene> lastYear = game.App.FindScene("town");
            TownCheats::DebugSkipLevel();
            CHECK(data.Occasion == year + (isDeep ? 0 : 1));
            game.Hand.Wait(2);
            REQUIRE(game.App.FindScene("town"));
            CHECK_FALSE(lastYear);
        }
        // The second pair of parentheses is needed because the test macros can't take apart an
        // expression with ||.
        CHECK((data.IsEndGame() || data.DetermineWinner()));
        int shares = 0;
        for (const auto& tenant : data.Tenants) shares += tenant.Stocks;
        CHECK(shares <= 100);
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("Existing campaigns are only replaced after a question") {
    const ClientGame game;
    const CampaignStart start{"gushmere"};
    CHECK_FALSE(ReplacesCampaign(start));
    DebugStartCampaign(start);
    REQUIRE(CampaignManager::Instance()->SaveCurrentCampaign(false));
    CHECK(ReplacesCampaign(start));
    // The expert campaign takes the place of the usual one, so it needs the question as well,
    // while vantrel has a place of its own.
    CHECK(ReplacesCampaign({"gushmere_expert"}));
    CHECK_FALSE(ReplacesCampaign({"vantrel"}));
}

TEST_CASE("All panels draw without errors in any scene") {
    LevelGame game;
    Panels& panels = Panels::Begin();
    for (const bool isMenu : {true, false}) {
        // Both branches of ?: must be void here, so the result of LoadScene is discarded
        // explicitly.
        isMenu ? static_cast<void>(game.Scenes.LoadScene("main_menu")) : game.OpenLevel();
        game.Hand.Step(2);
        // Asked again in each scene, because the kinds on offer can differ between the menu and a
        // level.
        const auto offered = panels.GetAvailableKinds();
        CHECK(offered.size() > 2);
        for (const PanelKind* kind : offered) panels.Open(kind->Title);
        game.Hand.Step(3);
    }
    CHECK(game.GetLines() == "");
}

TEST_CASE("Petrol is only counted in the underground campaign") {
    LevelStats total;
    total.Debt = Fix64(2.5);
    total.EarnedFromOilCompany = {Fix64(7), Fix64(8)};
    total.EarnedFromPetrolCompany = {Fix64(9)};
    const auto has = [](const std::vector<std::string>& lines, const char* line) {
        // Compares whole lines, so a heading is only found if it stands alone on its line.
        return std::ranges::find(lines, line) != lines.end();
    };
    // The flag selects the underground campaign. It exchanges one company's earnings for the
    // other's, although the statistics contain both.
    const auto usual = GetCampaignTotals(total, false), below = GetCampaignTotals(total, true);
    CHECK(usual.front() == "Debt: 2.5");
    CHECK(has(usual, "EarnedFromCompany"));
    CHECK_FALSE(has(usual, "EarnedFromPetrolCompany"));
    CHECK_FALSE(has(usual, "SpentOnPipe"));  // omitted because nothing was spent on pipes
    CHECK(has(below, "EarnedFromPetrolCompany"));
    CHECK_FALSE(has(below, "EarnedFromCompany"));
}

TEST_CASE("All data on the device can be deleted at once") {
    ClientGame game;
    DebugGrantProgress();
    // A file two folders deep checks that folders are deleted with their contents.
    std::filesystem::create_directories(game.UserFolder / "some/folder");
    std::ofstream(game.UserFolder / "some/folder/file") << "x";
    DebugClearCache();
    // The user folder itself must survive, since is_empty() throws for a path that doesn't exist.
    CHECK(std::filesystem::is_empty(game.UserFolder));
    CHECK(game.GetLines() == "");
}
