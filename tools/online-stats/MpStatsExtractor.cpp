#include "tools/online-stats/MpStatsExtractor.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <ostream>
#include <set>

#include "base/Files.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/Replay.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/records/Json.hpp"

namespace Gushmere::Multiplayer {
namespace {

using Values = MpStatsExtractor::Values;

// Adds an amount to the value of a year, counted from 1. The row is extended if necessary.
void AddAt(Values& row, int occasion, double amount = 1) {
    if (occasion < 1) return;
    const auto index = static_cast<size_t>(occasion) - 1;
    if (row.size() <= index) row.resize(index + 1);
    row[index] += amount;
}

double Hours(DateTime from, DateTime to) {
    return static_cast<double>(to.Ticks - from.Ticks) / static_cast<double>(3600 * DateTime::TicksPerSecond);
}

bool HasLeft(const MpPlayer& player, int maxAfkOccasions) {
    return !player.InGame() && player.AfkOccasions <= maxAfkOccasions;
}

bool TookSaloonOffer(const MpPlayer& player, int occasion) {
    const auto taken = player.TakenSaloonOffers.find(occasion);
    return taken != player.TakenSaloonOffers.end() && !taken->second.empty();
}

int LatestValue(const OccasionValues& values, int occasion) {
    const auto later = values.upper_bound(occasion);
    if (later == values.begin() || std::prev(later)->first < 1) return 0;
    return std::max(0, std::prev(later)->second);
}

Values DifferenceWhenLeaving(MpStatsExtractor::Campaigns campaigns, int maxAfkOccasions,
                             OccasionValues MpPlayer::*values) {
    Values differences;
    for (const MpCampaign& campaign : campaigns) {
        for (const MpPlayer& leaver : campaign.CampaignPlayers) {
            if (!HasLeft(leaver, maxAfkOccasions)) continue;
            int most = 0;
            for (const MpPlayer& player : campaign.CampaignPlayers) {
                most = std::max(most, LatestValue(player.*values, *leaver.KnockoutOccasion));
            }
            differences.push_back(most - LatestValue(leaver.*values, *leaver.KnockoutOccasion));
        }
    }
    return differences;
}

void AddLeavers(MpStatsExtractor::Series& stats, const std::vector<MpPlayer>& players, int maxAfkOccasions) {
    int lastKnockout = 0;
    for (const MpPlayer& player : players) lastKnockout = std::max(lastKnockout, player.KnockoutOccasion.value_or(0));
    Values leavers(static_cast<size_t>(lastKnockout));
    Values kicked(leavers.size());
    Values absent;
    double numLeavers = 0;
    double numKicked = 0;
    for (const MpPlayer& player : players) {
        for (const int occasion : player.AfkOnOccasions) AddAt(absent, occasion);
        if (player.InGame()) continue;
        const int knockout = *player.KnockoutOccasion;
        if (HasLeft(player, maxAfkOccasions)) {
            ++numLeavers;
            AddAt(leavers, knockout);
        } else {
            ++numKicked;
        }
        const bool missedIt = std::ranges::find(player.AfkOnOccasions, knockout) != player.AfkOnOccasions.end();
        if (missedIt && knockout >= 1) kicked[static_cast<size_t>(knockout) - 1] = 1;
    }
    stats.Add("Total games with leavers", numLeavers > 0 ? 1 : 0);
    stats.Add("Leavers per turn number", leavers);
    stats.Add("Total AFK kicks", numKicked);
    stats.Add("AFK kicks per turn number", kicked);
    stats.Add("Total of AFK players per turn", absent);
}

void AddUpgrades(MpStatsExtractor::Series& stats, const MpCampaign& campaign) {
    int lastPurchase = 0;
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        for (const MpUpgradePurchase& purchase : player.OwnedUpgrades) {
            lastPurchase = std::max(lastPurchase, purchase.Occasion);
        }
    }
    for (const CampaignUpgrade& upgrade : campaign.Campaign->Upgrades) {
        Values bought(static_cast<size_t>(lastPurchase));
        Values spent(bought.size());
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            for (const MpUpgradePurchase& purchase : player.OwnedUpgrades) {
                if (purchase.UpgradeName != upgrade.Name) continue;
                AddAt(bought, purchase.Occasion);
                AddAt(spent, purchase.Occasion, upgrade.Price);
            }
        }
        stats.Add("Upgrade '" + upgrade.Name + "' bought per turn", bought);
        stats.Add("Upgrade spendings per turn", spent);
    }
}

void AddBids(MpStatsExtractor::Series& stats, const MpCampaign& campaign) {
    for (const MpEstateBid& bid : campaign.WinningEstateBids) {
        stats.Append(fmt::format("Winning land bids for occasion {}", bid.Occasion), {static_cast<double>(bid.Bid)});
    }
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        for (const auto& [occasion, bid] : player.StockAuctionBids) {
            stats.Append(fmt::format("Stock bids for occasion {}", occasion), {static_cast<double>(bid)});
        }
    }
}

void AddSaloonOffers(MpStatsExtractor::Series& stats, const MpCampaign& campaign) {
    int lastTownVisit = 0;
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        if (!player.TakenSaloonOffers.empty()) {
            lastTownVisit = std::max(lastTownVisit, player.TakenSaloonOffers.rbegin()->first);
        }
    }
    for (const auto& definition : campaign.Campaign->SaloonOffers) {
        Values taken(static_cast<size_t>(lastTownVisit));
        Values spent(taken.size());
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            for (const auto& [occasion, ids] : player.TakenSaloonOffers) {
                for (const SaloonOffer& offer : campaign.GetPlayerSaloonOffers(player.PlayerID, occasion)) {
                    if (offer.DefinitionName != definition.Name) continue;
                    AddAt(taken, occasion);
                    AddAt(spent, occasion, offer.Price);
                }
            }
        }
        stats.Add("Saloon offer '" + definition.Name + "'", taken);
        stats.Add("Saloon spendings per turn", spent);
    }
}

}  // namespace

// ---- Rows

Values& MpStatsExtractor::Series::Row(const std::string& name) {
    const auto row = std::ranges::find(rows, name, &std::pair<std::string, Values>::first);
    return row != rows.end() ? row->second : rows.emplace_back(name, Values()).second;
}

void MpStatsExtractor::Series::Add(const std::string& name, double number) { Add(name, Values{number}); }

void MpStatsExtractor::Series::Add(const std::string& name, const Values& values) {
    Values& row = Row(name);
    if (row.size() < values.size()) row.resize(values.size());
    for (size_t i = 0; i < values.size(); ++i) row[i] += values[i];
}

void MpStatsExtractor::Series::Append(const std::string& name, const Values& values) {
    Values& row = Row(name);
    row.insert(row.end(), values.begin(), values.end());
}

const Values* MpStatsExtractor::Series::Find(const std::string& name) const {
    const auto row = std::ranges::find(rows, name, &std::pair<std::string, Values>::first);
    return row != rows.end() ? &row->second : nullptr;
}

std::string MpStatsExtractor::Series::ToCsv() const {
    std::string text;
    for (const auto& [name, values] : rows) {
        text += name + ',';
        for (size_t i = 0; i < values.size(); ++i) {
            if (i > 0) text += ',';
            text += std::isnan(values[i]) ? "NaN" : fmt::format("{}", values[i]);
        }
        text += '\n';
    }
    return text;
}

// ---- Running the extraction

MpStatsExtractor::MpStatsExtractor(std::string serverBaseURL, TextSource web, std::ostream& console)
    : baseURL(std::move(serverBaseURL)), web(std::move(web)), console(console) {}

void MpStatsExtractor::WriteAllToCsv(const std::string& mpCampaignDir, const std::string& targetPath, bool runReplays) {
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(mpCampaignDir)) {
        if (entry.is_regular_file()) files.insert(entry.path());
    }
    std::vector<MpCampaign> campaigns;
    for (const std::filesystem::path& file : files) {
        try {
            campaigns.push_back(
                MpCampaign::FromStoredText(Base::ReadText(file), [this](int id) { return GetDefinition(id); }));
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ": " + error.what());
        }
    }
    WriteAllToCsv(campaigns, targetPath, runReplays);
}

void MpStatsExtractor::WriteAllToCsv(std::span<const MpCampaign> campaigns, const std::string& targetPath,
                                     bool runReplays) {
    constexpr int MaxAfkOccasions = 3;
    console << "Get all stats\n";
    const Series stats = GetAllStats(campaigns, MaxAfkOccasions, runReplays);
    console << "Building csv\n";
    const std::string text = stats.ToCsv();
    console << "Writing file\n";
    std::ofstream target(targetPath, std::ios::binary);
    target << text;
    target.close();
    if (!target) throw std::runtime_error("Can't write " + targetPath);
    console << "Done\n";
}

CampaignPtr MpStatsExtractor::GetDefinition(int id) {
    CampaignPtr& known = definitions[id];
    if (known) return known;
    console << "Requesting campaign definition ID " << id << '\n';
    const auto definition = FromJson<Models::GetCampaignDefinition>(web(baseURL + "/campaigns/" + std::to_string(id)));
    auto campaign = Gushmere::Campaign::ReadCampaign(definition.CampaignDefinition);
    const auto rules =
        FromJson<Models::GetLevelConfig>(web(baseURL + "/levelconfigs/" + std::to_string(definition.LevelConfigID)));
    campaign.Config = FromJson<LevelConfig>(rules.LevelConfig);
    known = std::make_shared<const Gushmere::Campaign::Campaign>(std::move(campaign));
    return known;
}

MpStatsExtractor::Series MpStatsExtractor::GetAllStats(Campaigns campaigns, int maxAfkOccasions,
                                                       bool runReplays) const {
    Series stats;
    console << "Add misc stats\n";
    stats.Add("Number of matches played", GetNumMatchesPlayed(campaigns));
    stats.Add("Hours until match is filled", GetMatchmakingFillTimes(campaigns));
    stats.Add("Hours until match completes", GetMatchDurations(campaigns));
    stats.Add("Number of AFK per turn", GetNumAFKPerTurn(campaigns));
    stats.Add("Turns with at least one AFK", GetAtLeastOneAFKTurns(campaigns));
    stats.Add("Game ended at turn", GetLastGameTurns(campaigns));
    stats.Add("% of players that used saloon in a match", GetSaloonMatchUsagePercentage(campaigns));
    stats.Add("% of levels where the saloon was used", GetSaloonLevelUsagePercentage(campaigns));
    stats.Add("Stock difference when player left", GetStockDifferenceWhenLeaving(campaigns, maxAfkOccasions));
    stats.Add("Money difference when player left", GetMoneyDifferenceWhenLeaving(campaigns, maxAfkOccasions));
    if (runReplays) {
        console << "Add replay stats\n";
        const int errors = GetReplayStats(stats, campaigns);
        console << "Number of replays with errors: " << errors << '\n';
    }
    console << "Add bulk stats\n";
    for (const MpCampaign& campaign : campaigns) AddStats(stats, campaign, maxAfkOccasions);
    return stats;
}

// ---- Values over all campaigns

Values MpStatsExtractor::GetNumMatchesPlayed(Campaigns campaigns) {
    std::map<int32_t, std::set<const MpCampaign*>> matches;  // the campaigns of each user
    for (const MpCampaign& campaign : campaigns) {
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            if (player.UserID != -1) matches[player.UserID].insert(&campaign);
        }
    }
    Values users{0};
    for (const auto& [user, played] : matches) AddAt(users, static_cast<int>(played.size()) + 1);
    return users;
}

Values MpStatsExtractor::GetMatchmakingFillTimes(Campaigns campaigns) {
    Values hours;
    for (const MpCampaign& campaign : campaigns) hours.push_back(Hours(campaign.CreationDate, campaign.FillDate));
    return hours;
}

Values MpStatsExtractor::GetMatchDurations(Campaigns campaigns) {
    Values hours;
    for (const MpCampaign& campaign : campaigns) hours.push_back(Hours(campaign.CreationDate, campaign.EndDate));
    return hours;
}

Values MpStatsExtractor::GetNumAFKPerTurn(Campaigns campaigns) {
    Values turns;
    for (const MpCampaign& campaign : campaigns) {
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            for (const int occasion : player.AfkOnOccasions) AddAt(turns, occasion);
        }
    }
    return turns;
}

Values MpStatsExtractor::GetAtLeastOneAFKTurns(Campaigns campaigns) {
    Values turns;
    for (const MpCampaign& campaign : campaigns) {
        std::set<int32_t> missed;
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            missed.insert(player.AfkOnOccasions.begin(), player.AfkOnOccasions.end());
        }
        for (const int occasion : missed) AddAt(turns, occasion);
    }
    return turns;
}

Values MpStatsExtractor::GetLastGameTurns(Campaigns campaigns) {
    Values turns;
    for (const MpCampaign& campaign : campaigns) {
        if (const MpPlayer* winner = campaign.GetWinner()) AddAt(turns, winner->Occasion);
    }
    return turns;
}

double MpStatsExtractor::GetSaloonMatchUsagePercentage(Campaigns campaigns) {
    double guests = 0;
    double seats = 0;
    for (const MpCampaign& campaign : campaigns) {
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            ++seats;
            guests +=
                std::ranges::any_of(player.TakenSaloonOffers, [](const auto& taken) { return !taken.second.empty(); });
        }
    }
    return 100 * guests / seats;
}

double MpStatsExtractor::GetSaloonLevelUsagePercentage(Campaigns campaigns) {
    double helped = 0;
    double levels = 0;
    for (const MpCampaign& campaign : campaigns) {
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            for (const auto& [occasion, level] : player.LevelReplays) {
                ++levels;
                helped += TookSaloonOffer(player, occasion);
            }
        }
    }
    return 100 * helped / levels;
}

Values MpStatsExtractor::GetStockDifferenceWhenLeaving(Campaigns campaigns, int maxAfkOccasions) {
    return DifferenceWhenLeaving(campaigns, maxAfkOccasions, &MpPlayer::StocksPerOccasion);
}

Values MpStatsExtractor::GetMoneyDifferenceWhenLeaving(Campaigns campaigns, int maxAfkOccasions) {
    return DifferenceWhenLeaving(campaigns, maxAfkOccasions, &MpPlayer::StartOfOccasionMoney);
}

int MpStatsExtractor::GetReplayStats(Series& stats, Campaigns campaigns) const {
    constexpr int ShortLevelDays = 30;
    constexpr int LongLevelDays = 91;
    // Levels in which the player hardly explored are "potential cheese": players' slang for profits from a trick.
    constexpr int LittleExploring = 300;
    if (campaigns.empty()) return 0;
    size_t length = 1;
    for (const MpCampaign& campaign : campaigns) {
        for (const MpPlayer& player : campaign.CampaignPlayers) {
            if (player.LevelReplays.empty()) continue;
            length = std::max(length, static_cast<size_t>(player.LevelReplays.rbegin()->first) + 1);
        }
    }
    Values shortLevels(length), cheeseLevels(length), cheeseProfit(length);
    int errors = 0;
    const size_t tenth = std::max<size_t>(1, campaigns.size() / 10);
    for (size_t i = 0; i < campaigns.size(); ++i) {
        if (i % tenth == 0) console << "Collecting stats: " << 100 * i / campaigns.size() << "%\n";
        for (const MpPlayer& player : campaigns[i].CampaignPlayers) {
            for (const auto& [occasion, level] : player.LevelReplays) {
                try {
                    const auto replay = campaigns[i].GetReplay(player.PlayerID, occasion);
                    if (!replay) continue;
                    replay->DoTicksUntilLevelDone();
                    const LevelStats& played = *replay->Level().Stats;
                    const auto index = static_cast<size_t>(occasion);
                    const Fix64 exploring = played.SpentOnDowser + played.SpentOnMole + played.SpentOnScanner;
                    if (played.LastDayStatsTracked < ShortLevelDays) {
                        ++shortLevels[index];
                    } else if (played.LastDayStatsTracked >= LongLevelDays && exploring <= Fix64(LittleExploring)) {
                        ++cheeseLevels[index];
                        cheeseProfit[index] += played.CalcMoneyEarned();
                    }
                } catch (const std::exception&) {
                    ++errors;
                }
            }
        }
    }
    for (size_t i = 0; i < length; ++i) cheeseProfit[i] /= cheeseLevels[i];  // 0 / 0 must give NaN
    stats.Append("Short levels per turn", shortLevels);
    stats.Append("Potential cheese levels per turn", cheeseLevels);
    stats.Append("Average profit per cheesed turn", cheeseProfit);
    return errors;
}

// ---- Values of a single campaign

void MpStatsExtractor::AddStats(Series& stats, const MpCampaign& campaign, int maxAfkOccasions) {
    AddLeavers(stats, campaign.CampaignPlayers, maxAfkOccasions);
    AddUpgrades(stats, campaign);
    AddBids(stats, campaign);
    AddSaloonOffers(stats, campaign);
}

}  // namespace Gushmere::Multiplayer
