#include <algorithm>
#include <ctime>
#include <fstream>

#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/rivals/AiSimulator.hpp"
#include "client/devtools/rivals/RivalEditors.hpp"
#include "client/foundation/running/DeveloperMode.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct RivalGame : ClientGame {
    RivalGame() { DeveloperMode::Instance()->IsOn = true; }

    // Returns the total profits of all rivals in simulated games of this campaign.
    static double Earn(const std::string& campaign) {
        AiSimulator simulator(7);
        simulator.Simulate(campaign, 20);
        while (simulator.IsRunning()) simulator.RunCampaigns(1000);
        double sum = 0;
        for (const auto& profile : simulator.GetProfiles()) {
            for (const double profits : profile.occasionProfits) sum += profits;
        }
        return sum;
    }
    std::string Begin(const DrillfestCampaignValues* drillfest = nullptr) {
        Campaigns.CurrentSaveName = "mine";
        Campaigns.StartCampaign(Campaigns.FindCampaign("underground"), 7, "", drillfest);
        return GetRules();
    }
    std::string GetRules() { return ToJson(*Campaigns.Campaign()) + ToJson(Campaigns.Campaign()->AIConfig); }

    CampaignManager& Campaigns = *CampaignManager::Instance();
};

}  // namespace

TEST_CASE("Edited rivals apply to the following campaigns while their file exists") {
    RivalGame game;
    const std::string packaged = game.Begin();
    const double usual = RivalGame::Earn("underground");
    const auto tryOut = [&](auto menu, auto edit) {
        CAPTURE(menu.GetPath().filename().string());
        edit(menu);
        CHECK(game.Begin() == packaged);  // still the original rules, because the edit isn't saved yet
        REQUIRE(menu.Save());
        CHECK(RivalGame::Earn("underground") != usual);
        const std::string changed = game.Begin();
        CHECK(changed != packaged);
        CHECK(decltype(menu)("underground").Problem == "");
        REQUIRE(game.Campaigns.SaveCurrentCampaign(false));

        std::filesystem::remove(menu.GetPath());
        CHECK(RivalGame::Earn("underground") == usual);
        CHECK(game.Begin() == packaged);
        // This campaign was started before the edits were deleted, so it keeps them.
        REQUIRE(game.Campaigns.LoadCampaign("mine"));
        CHECK(game.GetRules() == changed);
    };
    tryOut(AiLevelConfigOverrideMenu("underground"),
           [](auto& menu) { menu.currentData.OilFoundFactorMax = Fix32(0.5); });
    tryOut(AiUpgradeModifierOverrideMenu("underground"), [](auto& menu) {
        auto& upgrade = menu.currentData.front();
        menu.AddModifier(upgrade);
        upgrade.AIConfigModifiers.back().Name = "BonusMoney";
        upgrade.AIConfigModifiers.back().Value = Fix32(900);
        menu.AddModifier(upgrade);  // a modifier without a field name isn't saved
    });
    tryOut(AiUpgradeProfileOverrideMenu("underground"), [](auto& menu) {
        menu.AddNewProfile("newcomer");
        while (menu.currentData.size() > 1) menu.RemoveProfile(0);
    });
    CHECK(game.GetLines() == "");
}

TEST_CASE("An invalid file of rival rules is reported, and the original rules apply") {
    RivalGame game;
    const std::string packaged = game.Begin();
    const struct {
        RivalRules Kind;
        const char* Text;
    } files[] = {
        {RivalRules::Levels, "{\"OilConversion\": "},
        {RivalRules::Profiles, "{}"},
        {RivalRules::Upgrades, R"([{"Name": "mole", "AIConfigModifiers": [{"Type": "", "Name": "BonusMoney"}]}])"}};
    for (const auto& [kind, text] : files) {
        const auto path = GetRivalOverridePath(kind, "underground");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << text;
    }
    CHECK(game.Begin() == packaged);
    CHECK(game.TakeLines("can't be used") == 3);
    CHECK(AiLevelConfigOverrideMenu("underground").Problem != "");
    AiSimulator simulator(7);
    simulator.Simulate("underground", 1);
    CHECK(simulator.GetProblems().size() == 3);
    CHECK_FALSE(simulator.HasChanges());
    game.Lines.clear();
}

TEST_CASE("Players and weekly challenges aren't affected by a developer's rivals") {
    RivalGame game;
    const std::string packaged = game.Begin();
    AiLevelConfigOverrideMenu menu("underground");
    menu.currentData.BonusMoney = Fix32(9000);
    REQUIRE(menu.Save());
    CHECK(game.Begin() != packaged);
    const DrillfestCampaignValues limits;
    CHECK(game.Begin(&limits) == packaged);
    DeveloperMode::Instance()->IsOn = false;
    CHECK(game.Begin() == packaged);
}

TEST_CASE("Every campaign can be simulated completely, and every preference has its share") {
    RivalGame game;
    for (const auto& campaign : game.Campaigns.Campaigns) {
        CAPTURE(campaign->Name);
        AiSimulator simulator(7);
        simulator.Simulate(campaign->Name, 6);
        while (simulator.IsRunning()) simulator.RunCampaigns(1000);
        int tracked = 0;
        double last = 0;
        for (const auto& profile : simulator.GetProfiles()) {
            tracked += profile.TimesTracked;
            last += profile.occasionProfits.at(static_cast<size_t>(campaign->GetMaxOccasions()) - 1);
        }
        CHECK(tracked == 6 * campaign->NumPlayers);
        CHECK(last != 0);
    }
    CHECK(game.GetLines() == "");
}

TEST_CASE("Rivals with losses are drawn below the axis") {
    RivalGame game;
    const auto getBottom = [] {
        AiSimulator simulator(7);
        simulator.Simulate("underground", 3);
        while (simulator.IsRunning()) simulator.RunCampaigns(1000);
        return simulator.GetBottomValue();
    };
    const int usual = getBottom();
    AiLevelConfigOverrideMenu menu("underground");
    menu.currentData.BonusMoney = Fix32(-30000);
    REQUIRE(menu.Save());
    CHECK(getBottom() <= usual - 20000);
    CHECK(getBottom() % AiSimulator::ProfitStep == 0);
}

TEST_CASE("The graph of extreme rivals has a limited number of lines") {
    RivalGame game;
    AiLevelConfigOverrideMenu menu("underground");
    menu.currentData.OilSalePriceMin = menu.currentData.OilSalePriceMax = Fix32::MaxValue();
    REQUIRE(menu.Save());
    AiSimulator simulator(7);
    simulator.Simulate("underground", 3);
    while (simulator.IsRunning()) simulator.RunCampaigns(1000);
    const double range = 1.0 * simulator.GetTopValue() - simulator.GetBottomValue();
    CHECK(range > 1e8);
    CHECK(range / simulator.GetGridStep() <= 100);
}

TEST_CASE("A thousand simulated campaigns take a few hundred short frames") {
    RivalGame game;
    AiSimulator simulator(7);
    simulator.Simulate("underground", 1000);
    int frames = 0;
    std::clock_t longest = 0;
    const std::clock_t begun = std::clock();
    for (; simulator.IsRunning(); ++frames) {
        const std::clock_t before = std::clock();
        simulator.RunCampaigns();
        longest = std::max(longest, std::clock() - before);
    }
    MESSAGE(frames, " frames, ", static_cast<double>(std::clock() - begun) / CLOCKS_PER_SEC, " s, longest ",
            static_cast<double>(longest) / CLOCKS_PER_SEC * 1000, " ms");
    CHECK(frames < 600);  // less than 10 seconds at 60 frames a second
    CHECK(frames > 20);
    CHECK(longest < CLOCKS_PER_SEC / 10);
}
