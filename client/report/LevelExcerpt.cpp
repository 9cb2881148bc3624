#include "client/report/LevelExcerpt.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/input/Input.hpp"
#include "engine/motion/Entrance.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LevelExcerpt);

// Returns the player's price for the land of a year. The recap of the year before contains it, as it ends with the
// auction.
static int GetOnlineLandPrice(int occasion) {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const auto* recap = online.FindRecap(occasion - 1);
    const auto* info = online.CurrentPlayerInfo();
    const auto* own = recap && info ? recap->FindPlayer(info->PlayerID) : nullptr;
    return own ? own->WinningLandAuctionBid : 0;
}

Handle<LevelExcerpt> LevelExcerpt::instance;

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
    instance = this;
    Listen(leaveButton->Clicked, &LevelExcerpt::CloseExcerpt);
    Listen(replayButton->Clicked, [] { SceneSwitcher::Instance()->ReplayReplay(); });
}

void LevelExcerpt::CloseExcerpt() {
    if (IsOverScene()) return GetNode().Destroy();
    SceneSwitcher::Instance()->CloseExcerpt();
}

void LevelExcerpt::Start() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    CampaignManager& campaigns = *CampaignManager::Instance();
    const LevelStats* stats = given.LevelStats ? &*given.LevelStats : nullptr;
    const DeepModeLevelStats* deepModeStats = given.DeepModeLevelStats ? &*given.DeepModeLevelStats : nullptr;
    if (given.isExcerptTotal) {
        const auto* campaign = campaigns.CampaignData();
        stats = campaign && campaign->TotalCampaignStats ? &*campaign->TotalCampaignStats : nullptr;
        deepModeStats = nullptr;
    }
    const LevelReport report(stats, deepModeStats, GameKind::Now().IsCampaign(), GetDeduction(), SumLandPrices());
    if (!given.HasReplay()) {
        for (const std::string& id : report.GetAchievements()) AchievementManager::Instance()->EarnAchievement(id);
    }
    PlaySound(*this, "report/open");
    // Over the street, the report has been seen before, and the street's music continues.
    if (!IsOverScene()) {
        PlaySound(*this, report.IsLoss() ? "report/loss" : "report/profit", {.Delay = 0.6f});
        Audio& audio = GetApp().Audio;
        music = audio.Play(audio.GetSound("music/slow_wagon"), {.Volume = 0.7f, .Delay = 2.2f});
    }
    ShowTitles();
    ShowSummary(report);
    WriteSummary();
    if (given.isExcerptTotal) {
        graphs->SetupGraphs({}, {});
    } else {
        graphs->SetupGraphs(report.GetSeries(), report.GetMarks());
    }
    if (stats) {
        ShowEarnings(report);
        pieGraph->SetupPieGraph(report);
        ShowScreenshot(given.isExcerptTotal ? std::vector<uint8_t>{} : stats->Screenshot);
    }
    for (const auto* tab : {&earningsTab, &spendingsTab, &screenshotTab}) (*tab)->GetNode().SetActive(stats != nullptr);
    // Hides the depth if it is the score, because it is already shown as the result.
    depthReached->SetActive(deepModeStats && !report.ShowsDepthScore());
    if (deepModeStats) ShowDepth();
}

void LevelExcerpt::Disabled() { GetApp().Audio.Stop(music, 1); }

// Lets the lines of the summary appear one after the other, and then stamps the result below them.
void LevelExcerpt::WriteSummary() {
    constexpr float FirstLine = 0.2f, NextLine = 0.07f, BeforeStamp = 0.2f;
    float delay = FirstLine;
    for (Entrance* line : summaryRoot->GetNode().GetAllBelow<Entrance>())
        line->Play(std::exchange(delay, delay + NextLine));
    resultCaption->GetNode().Require<Entrance>().Play(delay);
    resultAmount->GetNode().Require<Entrance>().Play(delay + BeforeStamp);
    isWriting = GetApp().Motions.PlaysEntrances;
}

// Enlarges the titles of the open tab and of the one under the pointer. Any press completes the summary at once.
void LevelExcerpt::Update() {
    const auto isNew = [](const Touch& touch) { return touch.Phase == TouchPhase::Began; };
    if (isWriting && std::ranges::any_of(GetApp().Input.GetTouches(), isNew)) {
        for (Entrance* line : summaryPage->GetAllBelow<Entrance>()) line->Finish();
    }
    if (isWriting && !resultAmount->GetNode().Require<Entrance>().IsPlaying()) {
        isWriting = false;
        PlaySound(*this, "report/stamp");
    }
    for (const auto* tab : {&summaryTab, &graphsTab, &earningsTab, &spendingsTab, &screenshotTab}) {
        const bool isLarge = (*tab)->On || (*tab)->GetState() == Control::State::Hover;
        (*tab)->GetNode().Find("label")->SetScale(isLarge ? 1.1f : 1);
    }
}

// Returns what is subtracted from the result of the player's last level in a campaign: the rivals' part of a deep
// level's reward, or the debt that the bank has collected.
double LevelExcerpt::GetDeduction() const {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    CampaignManager& campaigns = *CampaignManager::Instance();
    const auto* campaign = campaigns.CampaignData();
    if (!GameKind::Now().IsCampaign() || given.isExcerptTotal || given.HasReplay() || !campaign) return 0;
    if (given.DeepModeLevelStats)
        return given.DeepModeLevelStats->TotalProfit.Double() -
               static_cast<double>(campaign->ActivePlayer().LastProfit);
    const bool isYearOver = IsOverScene() || !given.HandOver.Town.WasOnIsland;  // the bank only collects once a year
    return isYearOver ? campaigns.CampaignSave->LastOccasionDebt : 0;
}

// Returns how much the player paid for the land of this report, or for all land if it is about the whole campaign.
int LevelExcerpt::SumLandPrices() const {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    const auto* campaign = CampaignManager::Instance()->CampaignData();
    if (!GameKind::Now().IsCampaign() || given.HasReplay() || !campaign) return 0;
    if (!IsOverScene()) return given.HandOver.EstateCost;
    if (GameKind::Now().IsOnlineCampaign()) return GetOnlineLandPrice(campaign->Occasion - 1);
    int sum = 0, latest = 0, year = 0;
    for (const Campaign::Estate& estate : campaign->Estates) {
        if (!estate.Played() || estate.TenantName != campaign->ActivePlayer().Name) continue;
        sum += estate.Price;
        if (*estate.Occasion > year) latest = estate.Price;
        year = std::max(year, *estate.Occasion);
    }
    return given.isExcerptTotal ? sum : latest;
}

void LevelExcerpt::ShowTitles() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    const bool isDeep = given.DeepModeLevelStats && !given.isExcerptTotal;
    const auto& year = given.LevelStats;
    const bool isEarly = year && (year->LandLeasePayback > 0 || year->EarlyWithdrawalBonus > 0);
    headingText->Text = Localization::GetString(given.isExcerptTotal ? "campaign_finished_header"
                                                : isDeep             ? "research_finished_header"
                                                : isEarly            ? "level_finished_early_header"
                                                                     : "level_finished_header");
    leaveButton->GetNode().Find<Label>("label")->Text =
        Localization::GetString(IsOverScene() ? "back" : "tooltip_pause_continue");
    replayButton->GetNode().SetActive(given.HasReplay());
}

void LevelExcerpt::ShowDepth() {
    const int depth = Fix32::FloorToInt(SceneSwitcher::Instance()->DeepModeLevelStats->DepthReached);
    depthReached->Require<Label>().Text =
        Localization::Join(Localization::GetString("excerpt_depth_reached"),
                           Localization::GetString("show_depth", {"depth", std::to_string(depth)}));
    table->Picture = deepModeBackground;
    summaryPicture->ShowSprite("area/deepmode");
    summaryPicture->KeepsAspect = false;
    summaryPicture->GetNode().SetActive(true);
}

void LevelExcerpt::ShowSummary(const LevelReport& report) {
    summaryRoot->Show(report.GetSummary().size(), [lines = report.GetSummary()](ListRow& row, size_t i) {
        for (const char* id : {"caption", "amount"}) row.Get<Label>(id).Tint = lines[i].Color;
        row.Get<Label>("caption").Text = lines[i].Caption;
        row.Get<Label>("amount").Text = lines[i].Amount;
    });
    constexpr size_t MostAboveEngraving = 4;
    ledgerEngraving->SetActive(report.GetSummary().size() <= MostAboveEngraving);
    // If the list has more lines than this, its text becomes smaller, so that the list keeps its height.
    constexpr float most = 8.6f;
    const float scale = most / std::max(most, static_cast<float>(report.GetSummary().size()));
    Node& ledger = summaryRoot->GetNode();
    const Vec2 margin = ledger.GetSize(), room = ledger.GetRect().Size();
    ledger.SetScale(scale);
    ledger.SetSize({margin.X + room.X / scale - room.X, margin.Y});
    const LevelReport::Line result = report.GetResult();
    resultCaption->Text = result.Caption;
    landRemark->Text = report.GetRemark();
    if (report.GetYearsProfit() < 0) landRemark->Tint = Palettes::Instance()->Get("level", "SummaryLoss");
    resultAmount->Text = result.Amount;
    // In the Drillfest, the medal is shown in place of the unsold oil.
    const int64_t unsold = DrillfestChallengeDefinition::GetCurrentChallenge() ? 0 : report.GetUnsoldBarrels();
    unsoldText->GetNode().SetActive(unsold > 0);
    unsoldText->Text = Localization::GetString("excerpt_unsold", {"amount", FormatAmount(unsold)});
    resultCaption->Tint = resultAmount->Tint = result.Color;
}

void LevelExcerpt::ShowEarnings(const LevelReport& report) {
    const bool hasEarned = report.earnings != 0;
    earningsNothingEarned->GetNode().SetActive(!hasEarned);
    earningsNothingEarned->Text = Localization::GetString("excerpt_earning_no_earnings");
    const auto showSale = [report](ListRow& row, const std::string& cell, LevelReport::Buyer buyer, bool isPetrol,
                                   const char* color) {
        const auto show = [&](const char* id, const char* key, const std::string& amount) {
            Label& label = row.Get<Label>(cell + "/" + id);
            label.Text = Localization::GetString(key, {"amount", amount});
            label.Tint = Palettes::Instance()->Get("level", color);
        };
        show("earned", "excerpt_earning_earned", FormatMoney(report.GetEarned(buyer, isPetrol)));
        show("sold", "excerpt_earning_barrels", FormatAmount(report.GetBarrels(buyer, isPetrol)));
        const double price = report.GetSale(buyer, isPetrol).Price();
        show("price", "excerpt_earning_oilprice", FormatMoney(std::round(price * 100) / 100, true));
    };
    if (report.HasPetrol()) earningsRoot->RowTemplate = "report/earning_row_petrol";
    const size_t shown = report.HasRightBuyer() ? 3 : 1;
    engraving->SetActive(hasEarned && shown == 1);
    earningsRoot->Show(hasEarned ? shown : 0, [hasPetrol = report.HasPetrol(), showSale](ListRow& row, size_t i) {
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
        row.Get<Image>("picture").ShowSprite(one.Picture);
        row.Get<Label>("name").Text = Localization::GetString(one.Name);
        showSale(row, "oil", one.Who, false, one.Oil);
        if (hasPetrol) showSale(row, "petrol", one.Who, true, one.Petrol);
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
            Base::Log("LevelExcerpt").Warn("The level's picture can't be read: {}", error.what());
        }
    }
    levelScreenshot->GetNode().SetActive(photo != nullptr);
    summaryPicture->GetNode().SetActive(photo != nullptr);
    noScreenshotText->GetNode().SetActive(!photo);
    noScreenshotText->Text = Localization::GetString("excerpt_screenshot_no_screenshot");
}

}  // namespace Gushmere::Client
