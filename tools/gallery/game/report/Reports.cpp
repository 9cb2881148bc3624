/*
 * Photographs the report that follows a level or a campaign year. Two pictures play a real level
 * to its end and then page through the tabs of its report. The others skip the level: they put
 * made-up results into the shared SceneSwitcher and load the report from those. For that, the
 * order is to reset the switcher, set one kind of stats, clear the other kind, and then load the
 * excerpt.
 */
#include <cmath>
#include <utility>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/level/CameraController.hpp"
#include "client/report/LevelExcerpt.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Renderer.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Walks through the open scenes and clicks each active tab of each report found there. The graphs
// tab gets a second picture with another graph switched on, unless the level is deep.
void ShowPages(Gallery::Stage& stage, bool isDeep = false) {
    for (Engine::Scene* open : stage.App.GetScenes()) {
        for (const LevelExcerpt* report : open->GetRoot().GetAllBelow<LevelExcerpt>()) {
            // The tabs are siblings of the summary tab, so its parent gives them in their order on
            // screen.
            Engine::Node& tabs = *report->summaryTab->GetNode().GetParent();
            for (size_t i = 0; i < tabs.ChildCount(); ++i) {
                const Engine::Node& tab = tabs.GetChild(i);
                if (!tab.IsActive()) continue;
                // The node's ID serves both as the target of the click and as the name of the
                // picture.
                stage.Hand.Click(tab.GetId());
                stage.Save(tab.GetId());
                if (tab.GetId() != "graphsTab" || isDeep) continue;
                report->graphs->ToggleGraph(0);  // shows barrels in addition to money
                stage.Save("graphs_mixed");
            }
        }
    }
}

void ShowReport(Gallery::Stage& stage, const std::string& province) {
    Level& level = *LevelScript::Of(Gallery::PlayLevel(stage, province)).level;
    // The report must show the whole land, even if the player has zoomed in.
    CameraController::Of(*stage.App.FindScene("level")).ZoomIn({100, -100});
    stage.Hand.Wait(1);
    // The level may already be done after the wait, and then it is not ended again. Otherwise the
    // loop below ticks it by hand until Done is set, as the report must not be paged through
    // before that.
    if (!level.Data().Done) level.EndNow();
    while (!level.Data().Done) level.DoTick();
    // The report contains a picture of the land, which must be drawn now.
    const bool waits = std::exchange(stage.App.Renderer.WaitsForCapture, false);
    stage.Hand.Wait(0.5f);
    // Puts back the earlier value instead of a plain true, so a stage that had the flag off keeps
    // it off.
    stage.App.Renderer.WaitsForCapture = waits;
    ShowPages(stage, province == "deepmode");
}

}  // namespace

PICTURES(report) { ShowReport(stage, "fertile"); }
PICTURES(deep_report) { ShowReport(stage, "deepmode"); }

// A deep level of a campaign, in which the player missed the target depth.
PICTURES(missed_depth) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    DeepModeLevelStats stats(GetUsualRules(true));
    stats.DepthTarget = Fix64(235);
    stats.DepthReached = Fix32(171);
    scenes.Reset({GameType::Campaign});
    // The switcher is a single shared instance, so the kind of stats that doesn't belong to this
    // report is cleared explicitly.
    scenes.LevelStats.reset();
    scenes.DeepModeLevelStats = stats;
    scenes.LoadExcerpt(false);
    stage.Hand.Wait(2);
    stage.Save();
}

// Two years of a campaign: the player earned more than the price of the land, or less.
PICTURES(year_report) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign(CampaignManager::GUSHMERE), 7, "");
    // The same figures serve both pictures: 6421 earned less 3775 for the rig leaves 2646. That is
    // 646 more than the price of 2000 and 354 less than the price of 3000.
    for (const int price : {2000, 3000}) {
        LevelStats stats;
        stats.EarnedFromOilCompany = {Fix64(6421), Fix64(0)};
        stats.OilSoldToCompany = {Fix64(6907), Fix64(0)};
        stats.SpentOnRig = Fix64(3775);
        // Must follow the last change to an expense, or the rig would be missing from what is
        // calculated here.
        stats.CalcSpendings();
        scenes.Reset({GameType::Campaign});
        scenes.HandOver.EstateCost = price;
        scenes.LevelStats = stats;
        scenes.DeepModeLevelStats.reset();
        scenes.LoadExcerpt(false);
        stage.Hand.Step(2);
        stage.Save(price == 2000 ? "earned" : "lost");
    }
}

// A campaign report with every possible line, slice and price.
PICTURES(full_report) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const auto rules = GetLevelRules("underground");
    LevelStats stats(rules, 365);
    stats.LastDayStatsTracked = 364;
    for (size_t day = 0; day < 365; ++day) {
        // Swings between 0 and twice the size, so it never becomes negative: the profit stays
        // within 0 and 40000. A full wave takes 2π times `days`, which is about 377 days for the
        // profit and 75 for the oil supply.
        const auto wave = [day](double size, double days) { return Fix64(size * (1 + std::sin(double(day) / days))); };
        stats.DayProfit[day] = wave(20000, 60);
        stats.DayOilSupply[day] = wave(900, 12);
        for (size_t buyer = 0; buyer < 2; ++buyer) {
            // Adding the buyer's index shifts the second curve by one radian, so the two lines
            // don't cover each other. Oil prices run from 0.6 to 1.4, petrol prices from 2 to 4.
            stats.DayOilCompanyPrices[buyer][day] = Fix32(1 + 0.4 * std::sin(double(day) / 20 + double(buyer)));
            stats.DayPetrolCompanyPrices[buyer][day] = Fix32(3 + std::sin(double(day) / 30 + double(buyer)));
        }
    }
    // Grows with each use, so no two lines of the report show the same sum and each can be traced
    // to its field. Interest gets 470, the fine 640, and the first bonus 810.
    int amount = 300;
    for (Fix64* one : {&stats.Interest, &stats.SpillageFine}) *one = Fix64(amount += 170);
    LevelBonuses::Fields(stats, [&](const char*, Fix64& bonus) { bonus = Fix64(amount += 170); });
    for (Fix64& one : stats.DealWithCompany) one = Fix64(amount += 110);
    LevelExpenses::Fields(stats, [&](const char*, auto& spent) {
        // For an `auto&` parameter, decltype gives a reference type, so the comparison must be
        // with Fix64& and not Fix64. Fields of other types are treated as collections of sums.
        if constexpr (std::is_same_v<decltype(spent), Fix64&>) {
            spent = Fix64(amount += 170);
        } else {
            for (Fix64& one : spent) one = Fix64(amount += 110);
        }
    });
    for (auto* sold : {&stats.OilSoldToCompany, &stats.PetrolSoldToCompany, &stats.EarnedFromOilCompany,
                       &stats.EarnedFromPetrolCompany})
        for (Fix64& one : *sold) one = Fix64(amount += 11234);
    stats.CalcSpendings();
    scenes.Reset({GameType::Campaign});
    scenes.LevelStats = stats;
    scenes.DeepModeLevelStats.reset();
    CampaignManager::Instance()->CampaignSave->LastOccasionDebt = 1200;
    scenes.LoadExcerpt(false);
    stage.Hand.Step(2);
    ShowPages(stage);
}
