#include "client/mpcampaign/cinematic/EndGameCredits.hpp"

#include <algorithm>
#include <functional>

#include "base/Log.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "core/level/LevelQuestions.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"

namespace Gushmere::Client {

namespace MpStatKeys = Multiplayer::MpStatKeys;
using Multiplayer::Models::EndGameStats;

constexpr std::string_view Sums[]{
    MpStatKeys::TOTAL_SALOON_SPENDINGS,        MpStatKeys::TOTAL_TOWN_LOANS,  MpStatKeys::TOTAL_LEVEL_PROFIT,
    MpStatKeys::TOTAL_LEVEL_SPENDINGS,         MpStatKeys::TOTAL_LEVEL_LOANS, MpStatKeys::TOTAL_STOCK_SPENDINGS,
    MpStatKeys::TOTAL_UPGRADE_UNLOCK_SPENDINGS};

static const Multiplayer::Models::CampaignStat* FindStat(const EndGamePlayer& player, const std::string& label) {
    const auto found = std::ranges::find(player.CampaignStats, label, &Multiplayer::Models::CampaignStat::Label);
    return found == player.CampaignStats.end() ? nullptr : &*found;
}

static double GetStat(const EndGamePlayer& player, const std::string& label) {
    const auto* stat = FindStat(player, label);
    return stat ? stat->Value : 0;
}

int GetUser(const EndGamePlayer& player) {
    const auto& status = MultiplayerCampaign::Instance()->LastCampaignStatus;
    if (!status) return player.UserID;
    const auto found =
        std::ranges::find(status->PlayerStatuses, player.PlayerID, &Multiplayer::Models::PlayerStatus::PlayerID);
    return found != status->PlayerStatuses.end() && found->IsBot ? -1 : player.UserID;
}

std::string GetPlayerName(const EndGamePlayer& player) {
    const int user = GetUser(player);  // a seat without a user belongs to an AI
    return MultiplayerCampaign::Instance()->GetUserName(
        {.UserID = user, .IsBot = user == -1, .TenantName = player.TenantName});
}

std::vector<EndGamePlayer> GetRanking(const EndGameStats& stats) {
    std::vector<EndGamePlayer> ranking = stats.playerStats;
    std::ranges::stable_sort(ranking, {}, &EndGamePlayer::Rank);
    return ranking;
}

std::string FormatStatValue(double value, std::string_view label) {
    const std::string text = label == MpStatKeys::AVG_OIL_PRICE       ? FormatMoney(value, true)
                             : std::ranges::count(Sums, label)        ? FormatMoney(value)
                             : label == MpStatKeys::TOTAL_PIPE_LENGTH ? FormatAmount(value / UnitsPerMetre)
                                                                      : FormatAmount(value);
    return Localization::GetString("credits_entry_" + std::string(label), {"value", text});
}

std::vector<CreditsRow> MakeCredits(const EndGameStats& stats) {
    std::vector<std::string> labels;
    std::vector<const EndGamePlayer*> players;
    for (const EndGamePlayer& player : stats.playerStats) {
        if (!player.CampaignStats.empty()) players.push_back(&player);
        for (const auto& stat : player.CampaignStats) {
            if (!std::ranges::count(labels, stat.Label)) labels.push_back(stat.Label);
        }
    }
    std::vector<CreditsRow> rows;
    for (const std::string& label : labels) {
        if (!Localization::KeyExists("credits_header_" + label)) continue;
        auto sorted = players;  // players with equal values keep the server's order
        std::ranges::stable_sort(sorted, std::greater{},
                                 [&](const EndGamePlayer* player) { return GetStat(*player, label); });
        CreditsRow& row = rows.emplace_back();
        row.Title = Localization::GetString("credits_header_" + label);
        for (const EndGamePlayer* player : sorted) {
            row.Names.push_back(GetPlayerName(*player));
            const auto* stat = FindStat(*player, label);
            row.Stats.push_back(stat ? FormatStatValue(stat->Value, label) : "–");
            if (!stat && GetUser(*player) != -1) {
                Base::Log("EndGameCinematics")
                    .Info("No stat found for player {}, stat label {}", player->PlayerID, label);
            }
        }
    }
    return rows;
}

}  // namespace Gushmere::Client
