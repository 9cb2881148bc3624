/*
 * Starts a campaign partway through and makes its data look as if the earlier years had been
 * played. GetCampaignStarts offers ready-made starts built from a fixed table, and
 * DebugStartCampaign carries one out. It lets CampaignManager create a fresh campaign, then edits
 * that CampaignData in place: lands, shares, rival depths, money, upgrades and artefacts, in an
 * order where later steps build on or override earlier ones. The town scene is loaded last.
 * Separate functions overwrite the progress kept across campaigns and empty the user folder.
 */
#include "client/devtools/campaigns/CampaignStarter.hpp"

#include <algorithm>
#include <filesystem>
#include <numeric>
#include <random>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/app/LevelOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/rivals/SimulatedCampaign.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log StarterLog("CampaignStarter");

struct CampaignLine {
    const char *Title, *Name, *Save;
    bool HasEnd = true;  // whether the tool can also start the campaign's end game
};
// A campaign and its expert variant share one Save, so starting "gushmere_expert" replaces a saved
// "gushmere" campaign too. GetCampaignStarts and GetStartableCampaigns keep the order of this
// table.
constexpr CampaignLine CampaignLines[] = {{"Gushmere", "gushmere", "gushmere"},
                                          {"Gushmere, expert", "gushmere_expert", "gushmere"},
                                          {"Vantrel", "vantrel", "vantrel"},
                                          {"Vantrel, expert", "vantrel_expert", "vantrel"},
                                          {"Underground", "underground", "underground"},
                                          {"Underground, expert", "underground_expert", "underground", false}};

// Returns null for an unknown name. Names are compared as string views, because comparing char
// pointers would test addresses, not text.
const CampaignLine* FindLine(const std::string& campaign) {
    const auto line = std::ranges::find(CampaignLines, std::string_view(campaign),
                                        [](const CampaignLine& one) { return std::string_view(one.Name); });
    return line == std::end(CampaignLines) ? nullptr : line;
}

// Here occasion is the number of a year, counted from 1, so a caller with a number of finished
// years adds 1. If the rules give no area for it, the last area is used.
int FindArea(const Campaign::Campaign& rules, int occasion) {
    const int area = rules.GetAreaIndex(occasion);
    return area < 0 ? rules.ProvinceAmount() - 1 : area;
}

// Counts the lands in areas before this one. Divided by the number of tenants, this gives the
// finished years, at one land per tenant and year: 12 lands and 4 tenants make 3 years.
int CountEarlierLands(const Campaign::CampaignData& data, int area) {
    return static_cast<int>(
        std::ranges::count_if(data.Estates, [&](const Campaign::Estate& land) { return land.AreaIndex < area; }));
}

// Marks the lands that the tenants have leased in the finished years, so that they aren't for sale again.
void UseUpLands(Campaign::CampaignData& data, int area, int occasion) {
    // Lands of earlier areas are marked in full, and the rest come from the current area in list
    // order. With 4 tenants, 5 finished years and 12 earlier lands, rest is 5 * 4 - 12 = 8, so the
    // first 8 lands here are marked. Zero or less marks none.
    int rest = occasion * static_cast<int>(data.Tenants.size()) - CountEarlierLands(data, area);
    for (Campaign::Estate& land : data.Estates) {
        if (land.AreaIndex < area || (land.AreaIndex == area && rest-- > 0)) land.Occasion = 1;
    }
}

// Distributes the shares of the finished years among all tenants at random.
void DistributeStocks(Campaign::CampaignData& data, int occasion) {
    const auto countStocks = [&] { return std::accumulate(data.LevelStocks.begin(), data.LevelStocks.end(), 0); };
    StarterLog.Info("Total stocks: {}", countStocks());
    std::mt19937_64 random(DrawSeed());
    const auto sold = data.LevelStocks.begin() + std::min<long>(occasion, std::ssize(data.LevelStocks));
    // Each share is drawn separately, so tenants can end up with different amounts. With stocks of
    // 10, 10 and 5 and two finished years, 20 shares are handed out and the last 5 stay for sale.
    for (int share = std::accumulate(data.LevelStocks.begin(), sold, 0); share > 0; --share) {
        ++data.Tenants[random() % data.Tenants.size()].Stocks;
    }
    std::fill(data.LevelStocks.begin(), sold, 0);
    int distributed = 0;
    for (const Campaign::TenantData& tenant : data.Tenants) distributed += tenant.Stocks;
    StarterLog.Info("Distributed stocks: {}", distributed);
    StarterLog.Info("Stocks left: {}", countStocks());
    StarterLog.Info("Occasions with stocks: {}",
                    std::ranges::count_if(data.LevelStocks, [](int stocks) { return stocks > 0; }));
}

// Gives the rivals the upgrades that they usually own in this year.
void GiveInventions(Campaign::CampaignData& data, int occasion) {
    Engine::Random random(DrawSeed());
    const SimulatedCampaignData played = SimulateCampaign(data.Campaign, random);
    if (played.OccasionDatas.empty()) return;
    // If the simulation ended before the wanted year, its last year is used.
    const size_t year = std::min(static_cast<size_t>(occasion), played.OccasionDatas.size() - 1);
    const auto& tenants = played.OccasionDatas[year].TenantDatas;
    // Replaces the upgrades of each tenant, the player's included. Tenants are matched by index,
    // and at() throws if the simulation has fewer of them.
    for (size_t i = 0; i < data.Tenants.size(); ++i) data.Tenants[i].OwnedUpgrades = tenants.at(i).Inventions;
}

// Gives the rivals the minimum depths that they must have reached by this year, and the shares that they earn with
// them.
void SetRivalDepths(Campaign::CampaignData& data, int occasion) {
    const Campaign::Campaign& rules = *data.Campaign;
    const size_t levels = std::min(rules.DeepmodeOccassions.size(), rules.DeepModeTargets.size());
    // Stops at the first deep level that lies after the finished years, so the list must be in
    // ascending order. With levels at 10 and 15 and 12 finished years, the first alone counts.
    for (size_t i = 0; i < levels && occasion >= rules.DeepmodeOccassions[i]; ++i) {
        const Campaign::DeepModeTarget& target = rules.DeepModeTargets[i];
        // Tenant 0 is left out, and the ranges start with the first rival, hence rival - 1.
        for (size_t rival = 1; rival < data.Tenants.size() && rival <= target.AIDepthRanges.size(); ++rival) {
            Campaign::TenantData& tenant = data.Tenants[rival];
            // A later level overwrites the depth, while the shares add up over the levels.
            tenant.MaxDepthReached = Fix32(target.AIDepthRanges[rival - 1].minDepth);
            if (Fix64(tenant.MaxDepthReached) >= target.PrimaryDepthTarget) tenant.Stocks += target.PrimaryStockReward;
        }
    }
}

void SetProgress(bool hasWon, int highestArea) {
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    progress.HasWonVantrel = progress.HasWonUnderground = progress.HasWonGushmere = hasWon;
    progress.HighestGushmereArea = progress.HighestVantrelArea = progress.HighestUndergroundArea =
        progress.HighestMPArea = highestArea;
    SavefileHelper::Instance()->SaveProgress();
}

}  // namespace

std::vector<NamedCampaignStart> GetCampaignStarts() {
    std::vector<NamedCampaignStart> starts;
    for (const CampaignLine& line : CampaignLines) {
        const auto rules = CampaignManager::Instance()->FindCampaign(line.Name);
        if (!rules) continue;
        // No Occasion is given here, so it stays -1 and DebugStartCampaign derives it from the
        // area.
        for (int area = 0; area < rules->ProvinceAmount(); ++area) {
            starts.push_back({std::string(line.Title) + ": " + rules->ProvinceOrdered(area), {line.Name, area}});
        }
        if (!line.HasEnd) continue;
        const CampaignStart end{line.Name, rules->ProvinceAmount() - 1, rules->GetMaxOccasions() - 1};
        starts.push_back({std::string(line.Title) + ": end game", end});
        if (line.Name != std::string_view("gushmere")) continue;
        starts.push_back({std::string(line.Title) + ": end game, tied", {end.Campaign, end.Area, end.Occasion, true}});
    }
    return starts;
}

std::vector<std::string> GetStartableCampaigns() {
    std::vector<std::string> names;
    for (const CampaignLine& line : CampaignLines) {
        if (CampaignManager::Instance()->FindCampaign(line.Name)) names.emplace_back(line.Name);
    }
    return names;
}

bool ReplacesCampaign(const CampaignStart& start) {
    const CampaignLine* line = FindLine(start.Campaign);
    return start.IsSaved && line && SavefileHelper::Instance()->CampaignSaveExists(line->Save);
}

void DebugStartCampaign(const CampaignStart& start) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    const auto rules = campaigns.FindCampaign(start.Campaign);
    const CampaignLine* line = FindLine(start.Campaign);
    if (!rules || !line) {
        throw std::invalid_argument("Could not start debug campaign: campaign name '" + start.Campaign +
                                    "' not found. Does it exist in data/rules/Configs/campaign?");
    }
    campaigns.StartCampaign(rules, start.Seed.value_or(DrawSeed()), start.Character);
    campaigns.CurrentSaveName = start.IsSaved ? line->Save : "";
    const int area = start.Area >= 0 ? start.Area : FindArea(*rules, start.Occasion + 1);
    if (area > 0 || start.Occasion > 0 || start.SkipsTutorial)
        campaigns.CampaignSave->TutorialData.IsInitialTutorial = false;

    Campaign::CampaignData& data = *campaigns.CampaignData();
    StarterLog.Info("Starting area: {}", area);
    const int occasion =
        start.Occasion == -1 ? CountEarlierLands(data, area) / static_cast<int>(data.Tenants.size()) : start.Occasion;
    // Occasion counts from 1, so 3 finished years make it year 4.
    data.Occasion = occasion + 1;
    StarterLog.Info("Starting occasion: {}", occasion);
    UseUpLands(data, area, occasion);
    DistributeStocks(data, occasion);
    if (!rules->DeepmodeOccassions.empty()) SetRivalDepths(data, occasion);
    // Comes before the upgrades, because the rivals may spend this money on them. Without a chosen
    // amount, tenants keep what they have.
    for (Campaign::TenantData& tenant : data.Tenants) tenant.SetMoney(start.Money.value_or(tenant.Money()));
    // In a campaign that isn't saved, the rivals buy upgrades with the money that the developer has chosen.
    if (start.HasInventions) start.IsSaved ? GiveInventions(data, occasion) : data.RivalAIBuyUpgrades();
    // Overrides the shares given out above, depth rewards included. With four tenants, 25 each
    // makes 100.
    if (start.IsTied) {
        for (Campaign::TenantData& tenant : data.Tenants) tenant.Stocks = 25;
        std::ranges::fill(data.LevelStocks, 0);
    }
    if (start.HasArtifacts) {
        for (const auto& artifact : rules->Artifacts) ++data.ActivePlayer().Artifacts[artifact.Name];
    }
    if (!start.IsSaved && occasion > 0) {  // begins the year as after a level, with new offers
        data.Occasion = occasion;
        data.DebugNextOccasion();
    }
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.HandOver.Town.HasPlayed = occasion > 0;
    scenes.LoadCampaign();
}

void DebugGrantProgress() { SetProgress(true, 999); }
void DebugRemoveProgress() { SetProgress(false, 0); }

void DebugClearCache() {
    SavefileHelper::Instance()->FinishWriting();  // no file may be written while its folder is deleted
    const std::filesystem::path folder = GetRunningApp().Options.UserFolder;
    std::error_code error;
    if (!std::filesystem::exists(folder, error)) return StarterLog.Info("No persistent data to delete");
    // The entries are collected first, because deleting from a folder while iterating over it
    // leaves open what the iterator still finds.
    std::vector<std::filesystem::path> folders, files;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        (entry.is_directory(error) ? folders : files).push_back(entry.path());
    }
    for (const auto* list : {&folders, &files}) {
        for (const std::filesystem::path& path : *list) {
            // With an error code, remove_all doesn't throw, so an entry that can't be deleted is
            // logged and the loop goes on to the others.
            std::filesystem::remove_all(path, error);
            if (error) StarterLog.Error("{} can't be deleted: {}", path.string(), error.message());
        }
    }
    StarterLog.Info("Deleted all persistent data");
}

}  // namespace Gushmere::Client
