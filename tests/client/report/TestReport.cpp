#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/BonusTexts.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/report/LevelExcerpt.hpp"
#include "client/report/LevelReport.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("The report opens at the end of a level and leads back to the menu") {
    LevelGame game;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.TheLevel().BuyRig(Fix32(0));
    game.EndLevel();
    game.Hand.Step(5);
    CHECK_FALSE(game.App.FindScene("level"));
    CHECK(game.Hand.Find("resultCaption").Require<Engine::Label>().Text == "Loss");
    CHECK(game.Hand.Find("summaryRoot/1/amount").Require<Engine::Label>().Text == "-¥300");
    for (const char* tab : {"earningsTab", "spendingsTab", "screenshotTab", "graphsTab"}) game.Hand.Click(tab);
    const Engine::Mesh& lines = game.Hand.Find("graphRoot/lines").Require<Engine::MeshGraphic>().Mesh;
    CHECK_FALSE(lines.GetPoints().empty());
    game.Hand.Click("buttonRoot/5");  // hides the only line, while the mouse is still on its button
    game.Hand.Step(2);
    CHECK(lines.GetPoints().empty());
    CHECK(SceneSwitcher::Instance()->LevelStats->Screenshot.size() > 0);
    game.Hand.Click("leaveButton");
    game.Hand.Step(3);
    CHECK(game.App.FindScene("main_menu"));
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("The report subtracts, names and colours the entries of the statistics") {
    ClientGame game;
    LevelStats stats;
    stats.EarnedFromOilCompany = {Fix64(900), Fix64(100)};
    stats.OilSoldToCompany = {Fix64(300), Fix64(0)};
    stats.TotalSpendings = Fix64(600);
    stats.SpentOnPipe = {Fix64(100), Fix64(100)};
    stats.SpentOnWagonUpgrade = {Fix64(300)};
    stats.SpentOnRefineryConversion = Fix64(100);
    stats.DealWithCompany = {Fix64(0), Fix64(300)};
    const LevelReport report(&stats, nullptr, true, 1000);
    CHECK(report.GetResult().Caption == "Out of your purse");
    CHECK(report.GetResult().Amount == "¥300");
    CHECK(report.GetRemark() == "Before repaying the loan, this year earned you ¥700.");
    CHECK(LevelReport(&stats, nullptr, true, 0, 600).GetRemark() == "The land cost ¥600. All in all you earned ¥100.");
    CHECK(LevelReport(&stats, nullptr, true, 0, 800).GetRemark() == "The land cost ¥800. All in all you lost ¥100!");
    CHECK(LevelReport(&stats, nullptr, true).GetRemark() == "");  // free land
    std::string captions;
    for (const auto& line : report.GetSummary()) captions += line.Caption + " " + line.Amount + "; ";
    CHECK(captions == "Earned from sales ¥1'000; Spent -¥600; Loan repaid -¥1'000; Deal with Lucian ¥300; ");
    CHECK(report.GetSale(LevelReport::Buyer::Left, false).Price() == 3);
    CHECK(report.GetSale(LevelReport::Buyer::Right, false).Price() == 0);
    stats.OilSoldToCompany = {Fix64(13.4), Fix64(7103.4)};
    CHECK(LevelReport(&stats, nullptr, true, 1000).GetBarrels(LevelReport::Buyer::Both, false) == 13 + 7103);
    std::string spendings;
    for (const auto& one : report.GetExpenses()) spendings += one.Name + "; ";
    CHECK(spendings == "Wagons, size 2; Refineries; Pipes, size 2; Pipes; ");
}

TEST_CASE("Only players who reach the goal get a deep level's reward") {
    ClientGame game;
    LevelConfig rules;
    rules.LevelHeight = Fix32(300);
    rules.DeepModeCheckpointDist = Fix32(100);
    DeepModeLevelStats stats(rules);
    stats.DepthTarget = Fix64(185);
    for (const auto& [depth, said] : {std::pair(178, "Goal missed: 185 m"), {185, "Goal reached: 185 m"}}) {
        stats.DepthReached = Fix32(depth);
        CHECK(LevelReport(nullptr, &stats, true).GetSummary()[0].Caption == said);
    }
}

TEST_CASE("Every expense has a slice in the report") {
    ClientGame game;
    LevelStats stats;
    LevelExpenses::Fields(stats, [](const char*, auto& spent) {
        if constexpr (std::is_same_v<decltype(spent), Fix64&>)
            spent = Fix64(10);
        else
            spent = {Fix64(10), Fix64(10)};
    });
    stats.CalcSpendings();
    double shown = 0;
    for (const auto& slice : LevelReport(&stats, nullptr).GetExpenses()) shown += slice.Amount;
    CHECK(shown == stats.TotalSpendings.Double());
}

TEST_CASE("Every bonus has a line in the report") {
    ClientGame game;
    LevelStats stats;
    int paid = 0;
    LevelBonuses::Fields(stats, [&](const char*, Fix64& bonus) { bonus = Fix64(paid = 2 * paid + 1); });
    REQUIRE(stats.CalcMoneyEarned() > paid);
    double shown = 0;
    for (const ShownBonus& bonus : ListBonuses(stats)) shown += bonus.Amount;
    CHECK(shown == stats.CalcMoneyEarned());
}

TEST_CASE("Returned land is shown as a refund and unlocks no achievement") {
    ClientGame game;
    struct Case {
        double Sales;
        const char *Caption, *Achievement;
    };
    for (const Case& one : {Case{0, "Money back", ""}, Case{500, "Profit and refund", ""},
                            Case{11000, "Profit and refund", "ach_level_profit_10000"}}) {
        LevelStats stats;
        stats.EarnedFromOilCompany = {Fix64(one.Sales)};
        stats.LandLeasePayback = Fix64(19250);
        const LevelReport report(&stats, nullptr, true);
        CHECK(report.GetResult().Caption == one.Caption);
        CHECK(report.GetResult().Amount == FormatMoney(19250 + one.Sales));
        const auto earned = report.GetAchievements();
        CHECK((earned.empty() ? "" : earned.front()) == one.Achievement);
    }
}

TEST_CASE("All pages of the report add up, although they show no decimals") {
    ClientGame game;
    LevelStats stats;
    stats.EarnedFromOilCompany = {Fix64(0), Fix64(5061.25)};
    stats.EarnedFromPetrolCompany = {Fix64(10.5), Fix64(0.5)};
    stats.SpentOnPipe = {Fix64(1200.25), Fix64(700.25)};
    stats.SpentOnWagon = Fix64(586.75);
    stats.LandLeasePayback = Fix64(250.5);
    stats.SpillageFine = Fix64(200.25);
    stats.CalcSpendings();
    const LevelReport report(&stats, nullptr);
    std::string amounts;
    for (const auto& line : report.GetSummary()) amounts += line.Amount + " ";
    CHECK(amounts == "¥5'073 -¥2'487 ¥250 -¥201 ");  // the refund is rounded down and the fine up, as in the level
    CHECK(report.GetResult().Amount == "¥2'635");
    using enum LevelReport::Buyer;
    CHECK(report.GetEarned(Left, false) == 0);
    CHECK(report.GetEarned(Both, false) + report.GetEarned(Both, true) == 5073);
    int spent = 0;
    for (const auto& slice : report.GetExpenses()) spent += slice.Amount;
    CHECK(spent == 2487);
    CHECK(report.GetExpenses().at(1).Amount == 701);  // wider pipes: rounded up, as in the level
}

TEST_CASE("A deep level's reward is shown once, less the rivals' shares") {
    ClientGame game;
    DeepModeLevelStats stats{LevelConfig()};
    stats.DepthTarget = Fix64(185);
    stats.TotalProfit = stats.DeepModeEndReachedBonus = Fix64(3000);
    const LevelReport report(nullptr, &stats, true, 2000);
    std::string captions;
    for (const auto& line : report.GetSummary()) captions += line.Caption + " " + line.Amount + "; ";
    CHECK(captions == "Goal reached: 185 m ¥3'000; Your rivals’ share -¥2'000; ");
    CHECK(report.GetResult().Amount == "¥1'000");
}

TEST_CASE("Outside campaigns the result of a deep level is the depth, until the bottom is reached") {
    ClientGame game;
    DeepModeLevelStats stats{LevelConfig()};
    stats.DepthTarget = Fix64(1000);
    stats.DepthReached = Fix32(95.5);
    CHECK(LevelReport(nullptr, &stats).GetResult().Amount == "95 m");
    stats.DepthReached = Fix32(1000);
    stats.TotalProfit = Fix64(700);
    CHECK(LevelReport(nullptr, &stats).GetResult().Amount == "¥700");
}

TEST_CASE("A graph's axis contains zero and has round steps, for any amount") {
    struct Case {
        std::vector<double> Values;
        bool IsPrice;
        double Step, LargeStep, Bottom, Top;
    };
    for (const Case& one : {Case{{0, 37000}, false, 5000, 20000, -5000, 40000}, Case{{2, 9}, true, 2, 10, 0, 10},
                            Case{{0, 1999999}, false, 200000, 1000000, -200000, 2000000},
                            Case{{0, 2e9}, false, 5e8, 2e9, -5e8, 2.5e9}, Case{{0, 0}, false, 0.1, 0.5, -0.1, 0.1}}) {
        const GraphAxis axis = GraphAxis::For({&one.Values}, one.IsPrice);
        CAPTURE(one.Values);
        CHECK(axis.Step == doctest::Approx(one.Step));
        CHECK(axis.LargeStep == doctest::Approx(one.LargeStep));
        CHECK(axis.Bottom == doctest::Approx(one.Bottom));
        CHECK(axis.Top == doctest::Approx(one.Top));
    }
}

TEST_CASE("In a campaign the report subtracts debts, also in town, but not in the campaign's total") {
    ClientGame game;
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign(CampaignManager::GUSHMERE), 7, "");
    campaigns.CampaignSave->LastOccasionDebt = 500;
    scenes.HandOver.Kind = {GameType::Campaign};
    LevelStats stats;
    stats.EarnedFromOilCompany = {Fix64(900), Fix64(100)};
    scenes.LevelStats = campaigns.CampaignData()->TotalCampaignStats = stats;
    const auto amount = [&] {
        game.Hand.Step(3);
        return game.Hand.Find("resultAmount").Require<Engine::Label>().Text;
    };
    scenes.HandOver.EstateCost = 3000;
    scenes.LoadExcerpt(false);
    CHECK(amount() == "¥500");
    CHECK(game.Hand.Find("landRemark").Require<Engine::Label>().Text ==
          "Before repaying the loan, this year lost you ¥2'000.");
    scenes.HandOver.Watch({}, Level::LATEST_REPLAY_VERSION);
    scenes.LoadExcerpt(false);
    CHECK(amount() == "¥1'000");
    CHECK(game.Hand.Find("replayButton").IsActive());
    scenes.HandOver.StartMode = LevelStartMode::Begin;
    scenes.LoadExcerpt(true);
    CHECK(amount() == "¥1'000");
    game.Hand.Click("graphsTab");
    game.Hand.Step(2);
    CHECK(game.Hand.Find("noGraphText").IsActive());
}

TEST_CASE("A report in town closes to the town") {
    ClientGame game;
    SceneSwitcher::Instance()->LevelStats.emplace();
    Engine::Scene& street = SceneSwitcher::Instance()->LoadLevel();
    game.Hand.Step(2);
    street.GetRoot().AddTemplate<LevelExcerpt>("Prefabs/LevelExcerpt");
    game.Hand.Step(2);
    CHECK(game.Hand.Find("leaveButton/label").Require<Engine::Label>().Text == "Back");
    game.Hand.Click("leaveButton");
    game.Hand.Step(2);
    CHECK_FALSE(LevelExcerpt::instance);
    CHECK(game.App.FindScene("level") == &street);
}
