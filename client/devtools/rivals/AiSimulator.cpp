#include "client/devtools/rivals/AiSimulator.hpp"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <functional>
#include <stdexcept>
#include <utility>

#include "base/LogScope.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/RivalOverrides.hpp"

namespace Gushmere::Client {

static double ReadMilliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}
static double GetTime() { return ReadMilliseconds(CLOCK_MONOTONIC); }
static double GetThreadTime() { return ReadMilliseconds(CLOCK_THREAD_CPUTIME_ID); }

void AiSimulator::Simulate(const std::string& campaignName, int numberOfGames) {
    const auto definition = CampaignManager::Instance()->FindCampaign(campaignName);
    if (!definition) {
        throw std::runtime_error("Could not start debug campaign: campaign name '" + campaignName +
                                 "' not found. Does it exist in data/rules/Configs/campaign?");
    }
    RivalOverrides overrides = ReadRivalOverrides(*definition);
    rules = CampaignManager::PrepareRules(definition, "", overrides.Text);
    hasChanges = !overrides.Text.empty();
    problems = std::move(overrides.Problems);
    this->numberOfGames = numberOfGames;
    gamesPlayed = 0;
    landPrices.clear();
    auctions = 0;
    profiles.clear();
    for (const auto& profile : rules->AIUpgradeProfiles) profiles.emplace_back().Name = profile.Name;
    if (profiles.empty()) profiles.emplace_back().Name = "everybody";
    const auto years = static_cast<size_t>(rules->GetMaxOccasions()) + 1;
    for (Profile& profile : profiles) {
        profile.occasionProfits.resize(years);
        profile.occasionDeepModeDepths.resize(years);
    }
}

void AiSimulator::RunCampaigns(double milliseconds) {
    // The time limit applies to the processor time of this thread, which other programs don't affect. `latest` also
    // limits the real time.
    const double begun = GetThreadTime(), latest = GetTime() + 4 * milliseconds;
    const Base::OnlyWarnings quiet;
    for (int played = 1; IsRunning(); ++played) {
        Count(SimulateCampaign(rules, random));
        ++gamesPlayed;
        const double used = GetThreadTime() - begun;
        // Stops if simulating another campaign would exceed the time limit.
        if (used + used / played > milliseconds || GetTime() > latest) return;
    }
}

void AiSimulator::Count(const SimulatedCampaignData& played) {
    const auto profileOf = [this](const SimulatedTenantOccasionData& tenant) -> Profile& {
        return profiles[static_cast<size_t>(std::max(0, tenant.TenantProfileIndex))];
    };
    if (played.OccasionDatas.empty()) return;
    const auto& tenants = played.OccasionDatas.front().TenantDatas;
    for (const auto& tenant : tenants) ++profileOf(tenant).TimesTracked;
    for (const SimulatedOccasionData& year : played.OccasionDatas) {
        const auto index = static_cast<size_t>(year.Occasion) - 1;
        for (const SimulatedTenantOccasionData& tenant : year.TenantDatas) {
            Profile& profile = profileOf(tenant);
            if (index >= profile.occasionProfits.size()) continue;
            profile.occasionProfits[index] += static_cast<double>(tenant.Profit);
            profile.occasionDeepModeDepths[index] += static_cast<double>(tenant.DepthReached);
        }
        CountLand(year);
    }
}

void AiSimulator::CountLand(const SimulatedOccasionData& year) {
    std::vector<SimulatedTenantOccasionData> buyers = year.TenantDatas;
    std::erase_if(buyers, [](const auto& tenant) { return tenant.LandPrice <= 0; });
    if (buyers.empty()) return;
    std::ranges::stable_sort(buyers, std::greater(), &SimulatedTenantOccasionData::LandOil);
    landPrices.resize(std::max(landPrices.size(), buyers.size()));
    for (size_t i = 0; i < buyers.size(); ++i) landPrices[i] += buyers[i].LandPrice;
    ++auctions;
}

std::vector<int> AiSimulator::GetLandPrices() const {
    std::vector<int> prices;
    for (const int64_t sum : landPrices) prices.push_back(static_cast<int>(sum / auctions));
    return prices;
}

std::string AiSimulator::GetButtonText() const {
    if (!IsRunning()) return "Go!";
    return "Simulating... (" + std::to_string(gamesPlayed) + "/" + std::to_string(numberOfGames) + ")";
}

// Rounds up to a multiple of ProfitStep. Limits the result, because extreme rules can lead to huge profits.
static int RoundUp(double value) {
    constexpr double Most = 2'000'000'000;
    return static_cast<int>(std::ceil(std::min(value, Most) / AiSimulator::ProfitStep) * AiSimulator::ProfitStep);
}

int AiSimulator::GetGridStep() const {
    constexpr int MostLines = 100;
    const double range = 1.0 * GetTopValue() - GetBottomValue();
    int step = ProfitStep;
    while (range / step > MostLines) step *= 10;
    return step;
}

int AiSimulator::GetBottomValue() const {
    double bottom = 0;
    for (const Profile& profile : profiles) {
        if (profile.TimesTracked == 0) continue;
        bottom = std::min(bottom, std::ranges::min(profile.occasionProfits) / profile.TimesTracked);
    }
    return -RoundUp(-bottom);
}

int AiSimulator::GetTopValue() const {
    constexpr double Least = 20000;
    double top = Least;
    for (const Profile& profile : profiles) {
        if (profile.TimesTracked == 0) continue;
        top = std::max(top, std::ranges::max(profile.occasionProfits) / profile.TimesTracked);
    }
    return RoundUp(top);
}

}  // namespace Gushmere::Client
