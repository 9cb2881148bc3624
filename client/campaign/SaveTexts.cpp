#include "client/campaign/SaveTexts.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>
#include <tuple>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

// Returns the day on which the player left the level. Returns 0 in deep mode, which has no calendar, or if the level's
// rules are unknown.
static int GetDay(const LevelProgressData& level) {
    if (level.Origin.empty() || level.IsDeepMode) return 0;
    const LevelConfig rules = level.ToRecording()->Configuration;
    int days = 0;
    for (int month = 0; month < rules.Calendar.Count(); ++month) days += rules.Calendar[month];
    const double duration = rules.LevelDuration.Double();
    if (days == 0 || duration <= 0) return 0;
    return std::min(days, 1 + static_cast<int>(level.LastTick * rules.TickDelay.Double() * days / duration));
}

static std::string DescribeLand(const CampaignSave& save) {
    const auto& level = save.LevelProgressData;
    if (!level) return save.CampaignData->ActivePlayer().HasEstate() ? Localization::GetString("save_land") : "";
    const auto rigs = std::ranges::count(level->Commands, CommandIDs::BUYRIG, &LevelCommand::CommandID);
    const int day = GetDay(*level);
    if (day == 0) return Localization::GetString("save_digging");
    return Localization::GetString("save_digging_since", {"day", std::to_string(day), "rigs", std::to_string(rigs)});
}

std::string GetCampaignTitle(const std::string& saveName, const CampaignSave& save) {
    for (const std::string& id : {save.CampaignData ? save.CampaignData->ID : "", saveName}) {
        const std::string title = "campaign_title_" + id;
        if (Localization::KeyExists(title)) return Localization::GetString(title);
    }
    return saveName.starts_with(OnlineSavePrefix) ? Localization::GetString("save_online") : saveName;
}

std::string DescribePlay(const CampaignSave& save) {
    if (!save.CampaignData && save.MultiplayerData && save.LevelProgressData) {  // an online campaign
        const std::string year = std::to_string(save.LevelProgressData->Occasion);
        return Localization::GetString("save_told_online", {"year", year}) + DescribeLand(save);
    }
    if (!save.CampaignData || save.CampaignData->Tenants.empty()) return Localization::GetString("save_untold");
    const Campaign::TenantData& player = save.CampaignData->ActivePlayer();
    return Localization::GetString(
               "save_told", {"year", std::to_string(save.CampaignData->Occasion), "money", FormatMoney(player.Money()),
                             "shares", std::to_string(player.Stocks)}) +
           DescribeLand(save);
}

std::string FormatSaveTime(DateTime moment) {
    const std::time_t seconds = moment.UnixSeconds();
    std::tm local{};
    localtime_r(&seconds, &local);
    return Localization::FormatDate(local.tm_mon + 1, local.tm_mday) +
           fmt::format(" {:02}:{:02}", local.tm_hour, local.tm_min);
}

bool HasMoreProgress(const CampaignSave& one, const CampaignSave& other) {
    const auto measure = [](const CampaignSave& save) {
        const auto& data = save.CampaignData;
        const bool hasLand = data && !data->Tenants.empty() && data->ActivePlayer().HasEstate();
        return std::tuple(data ? data->Occasion : 0, save.LevelProgressData ? save.LevelProgressData->LastTick : -1,
                          hasLand, save.Timestamp);
    };
    return measure(one) > measure(other);
}

std::string GetLandTitle(const SingleGameSave& save) {
    const LevelProgressData level = save.LevelProgressData.value_or(LevelProgressData{});
    const std::string province = level.DeepModeLevelGenInput  ? level.DeepModeLevelGenInput->Province
                                 : level.SingleGameLevelInput ? level.SingleGameLevelInput->Province
                                                              : "";
    const std::string key = "province_name_" + province;
    return Localization::GetString(Localization::KeyExists(key) ? key : "save_some_land");
}

}  // namespace Gushmere::Client
