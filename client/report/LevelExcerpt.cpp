#include "client/report/LevelExcerpt.hpp"

#include <algorithm>
#include <cmath>

#include "base/Format.hpp"
#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/Palettes.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LevelExcerpt);

void LevelExcerpt::Created() {
    const std::pair<Toggle*, Node*> pages[] = {{summaryTab.Get(), summaryPage.Get()},
                                               {graphsTab.Get(), graphsPage.Get()},
                                               {earningsTab.Get(), earningsPage.Get()},
                                               {spendingsTab.Get(), spendingsPage.Get()},
                                               {screenshotTab.Get(), screenshotPage.Get()}};
    for (const auto& [tab, page] : pages) {
        page->SetActive(tab->On);
        Listen(tab->Changed, [page = Handle<Node>(page)](Toggle&, bool on) { page->SetActive(on); });
    }
    Listen(leaveButton->Clicked, [] { SceneSwitcher::Instance()->CloseExcerpt(); });
}

void LevelExcerpt::Start() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    const LevelStats* stats = given.LevelStats ? &*given.LevelStats : nullptr;
    const DeepModeLevelStats* deepModeStats = given.DeepModeLevelStats ? &*given.DeepModeLevelStats : nullptr;
    const LevelReport report(stats, deepModeStats);
    if (!given.HasReplay()) {
        for (const std::string& id : report.GetAchievements()) AchievementManager::Instance()->EarnAchievement(id);
    }
    ShowSummary(report);
    graphs->SetupGraphs(report);
    if (stats) {
        ShowEarnings(report);
        pieGraph->SetupPieGraph(report);
        ShowScreenshot(stats->Screenshot);
    }
    for (const auto* tab : {&earningsTab, &spendingsTab, &screenshotTab}) (*tab)->GetNode().SetActive(stats != nullptr);
    depthReached->SetActive(deepModeStats != nullptr);
    if (deepModeStats) {
        const int depth = static_cast<int>(std::floor(deepModeStats->DepthReached.Double()));
        depthReached->Require<Label>().Text = Localization::GetString("excerpt_depth_reached") + " " +
                                              Localization::GetString("show_depth", {"depth", std::to_string(depth)});
    }
}

void LevelExcerpt::ShowSummary(const LevelReport& report) {
    summaryRoot->Show(report.GetSummary().size(), [lines = report.GetSummary()](ListRow& row, size_t i) {
        for (const char* id : {"caption", "amount"}) row.Get<Label>(id).Tint = lines[i].Color;
        row.Get<Label>("caption").Text = lines[i].Caption;
        row.Get<Label>("amount").Text = lines[i].Amount;
    });
    // Many lines are written smaller.
    constexpr size_t most = 9;
    const auto count = static_cast<float>(std::max(report.GetSummary().size(), most));
    summaryRoot->GetNode().SetScale(most / count);
    const LevelReport::Line result = report.GetResult();
    resultCaption->Text = result.Caption;
    resultAmount->Text = result.Amount;
    resultCaption->Tint = resultAmount->Tint = result.Color;
}

void LevelExcerpt::ShowEarnings(const LevelReport& report) {
    const bool hasEarned = report.earnings != 0;
    earningsNothingEarned->GetNode().SetActive(!hasEarned);
    earningsNothingEarned->Text = Localization::GetString("excerpt_earning_no_earnings");
    const auto showSale = [](ListRow& row, const std::string& cell, const LevelReport::Sale& sale, const char* color) {
        const auto show = [&](const char* id, const char* key, const std::string& amount) {
            Label& label = row.Get<Label>(cell + "/" + id);
            label.Text = Localization::GetString(key, {"amount", amount});
            label.Tint = Palettes::Instance()->Get("level", color);
        };
        show("earned", "excerpt_earning_earned", FormatCurrencyDisplayStringSymbol(sale.Earned));
        show("sold", "excerpt_earning_barrels", Base::FormatNumber(sale.Sold, {.Decimals = 2}));
        show("price", "excerpt_earning_oilprice", FormatCurrencyDisplayStringSymbol(sale.Price(), true));
    };
    if (report.HasPetrol()) earningsRoot->RowTemplate = "report/earning_row_petrol";
    earningsRoot->Show(hasEarned ? 3 : 0, [report, showSale](ListRow& row, size_t i) {
        struct Seller {
            LevelReport::Buyer Who;
            const char *Name, *Picture, *Oil, *Petrol;
        };
        static constexpr Seller sellers[] = {
            {LevelReport::Buyer::Left, "guy_name_short_buyer_left", "portrait/buyer_left", "GraphLeft",
             "GraphLeftPetrol"},
            {LevelReport::Buyer::Right, "guy_name_short_buyer_right", "portrait/buyer_right", "GraphRight",
             "GraphRightPetrol"},
            {LevelReport::Buyer::Both, "excerpt_earning_both", "hud/money", "EarningTotal", "EarningTotalPetrol"}};
        const Seller& one = sellers[i];
        row.Get<Image>("picture").Picture = row.GetApp().Resources.GetSprite(one.Picture);
        row.Get<Label>("name").Text = Localization::GetString(one.Name);
        showSale(row, "oil", report.GetSale(one.Who, false), one.Oil);
        if (report.HasPetrol()) showSale(row, "petrol", report.GetSale(one.Who, true), one.Petrol);
    });
}

void LevelExcerpt::ShowScreenshot(const std::vector<uint8_t>& png) {
    if (!png.empty()) {
        try {
            const auto picture = std::make_shared<const Picture>(Picture::FromPng(png));
            photo = std::make_unique<Texture>(picture->Width, picture->Height, [picture] { return picture; });
            photoSprite.Parts = {{photo.get(), {{0, 0}, {1, 1}}, {{0, 0}, {1, 1}}}};
            photoSprite.Size = {static_cast<float>(picture->Width), static_cast<float>(picture->Height)};
            levelScreenshot->Picture = summaryPicture->Picture = &photoSprite;
        } catch (const std::exception& error) {
            Base::GetLog("LevelExcerpt")->warn("The level's picture can't be read: {}", error.what());
        }
    }
    levelScreenshot->GetNode().SetActive(photo != nullptr);
    summaryPicture->GetNode().SetActive(photo != nullptr);
    noScreenshotText->GetNode().SetActive(!photo);
    noScreenshotText->Text = Localization::GetString("excerpt_screenshot_no_screenshot");
}

}  // namespace Gushmere::Client
