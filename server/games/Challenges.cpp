#include "server/games/Challenges.hpp"

#include <algorithm>

#include "core/records/Json.hpp"
#include "server/games/Matches.hpp"

namespace Gushmere::Server {
namespace {

constexpr int64_t Day = 24 * 3600 * DateTime::TicksPerSecond;
enum Weekday { Monday, Saturday = 5, Sunday = 6 };

int64_t DayOf(DateTime time) { return time.Ticks / Day; }
int WeekdayOf(int64_t day) { return static_cast<int>(day % 7); }  // day 0, the first day of year 1, is a Monday

std::string DrawChallengeLevel(Call& call, const Area& area) {
    // The records of single games and challenges have the same names for the same values.
    auto level = FromJson<Models::GetChallengeLevelInput>(ToJson(DescribeLevel(call, area)));
    level.Dynamites = area.startingDynamite;
    level.DeepMode = area.IsDeepMode;
    if (area.IsDeepMode) {
        const auto campaign = call.Server.Rules.GetCampaign(area.campaignConfig);
        level.LevelConfig = call.Server.Rules.Text("Configs/level/" + campaign->DeepModeLevelConfigName);
        level.RockSupplyPerCheckpoint = Draw(area.rockSupplyValue);
        level.WaterSupplyPerCheckpoint = Draw(area.waterSupplyValue);
        return ToJson(level);
    }
    level.OilSupply = Draw(area.oilSupplyValue);
    level.GasSupply = Draw(area.gasSupplyValue);
    level.WaterSupply = Draw(area.waterSupplyValue);
    level.RockAmount = Draw(area.rockSupplyValue);
    level.HardRockAmount = Draw(area.hardRockSupplyValue);
    level.LavaAmount = Draw(area.magmaSupplyValue);
    return ToJson(level);
}

// Returns the land for a day's challenge. Every second weekend has a deep level; on all other days, the lands take
// turns.
const Area& ChooseArea(const Call& call, int64_t day) {
    const bool isDeep = WeekdayOf(day) == Saturday && day / 7 % 2 == 0;
    std::vector<const Area*> fitting;
    for (const Area& area : call.Server.Rules.Areas()) {
        if (area.IsDeepMode == isDeep && !area.isBonusIsland) fitting.push_back(&area);
    }
    return *fitting[static_cast<size_t>(day) % fitting.size()];
}

void Plan(Call& call, int64_t day) {
    if (call.Db.Find<Challenge>("WHERE StartDate = ?", day * Day)) return;
    const Area& area = ChooseArea(call, day);
    const int64_t days = WeekdayOf(day) == Saturday ? 2 : 1;
    // Deletes records about challenges that nobody can play any more.
    const int64_t since = call.InHours(-24.0 * std::max(1, call.Server.Settings.KeptDays)).Ticks;
    call.Db.Do("DELETE FROM challengeplays WHERE ChallengeID IN (SELECT ID FROM challenges WHERE EndDate < ?)", since);
    // If another process has already created the same challenge, this insertion has no effect.
    call.Db.Insert(Challenge{RandomID(), day * Day, (day + days) * Day, area.provinceName, area.campaignConfig,
                             DrawChallengeLevel(call, area)});
}

}  // namespace

bool PlanChallenges(Call& call) {
    const int64_t today = DayOf(call.Now);
    for (int64_t day = today - 1; day <= today + 2; ++day) {
        const bool isToday = day == today || (WeekdayOf(today) == Sunday && day == today - 1);
        if ((isToday || day > today) && WeekdayOf(day) != Sunday) Plan(call, day);
    }
    return false;
}

std::optional<Challenge> FindCurrentChallenge(Call& call) {
    return call.Db.Find<Challenge>("WHERE StartDate <= ? AND EndDate > ? ORDER BY StartDate DESC", call.Now.Ticks,
                                   call.Now.Ticks);
}

void DeleteChallengeResults(Call& call, int32_t user) {
    call.Db.Do(
        "DELETE FROM recordings WHERE (GameID, PlayerID) IN (SELECT ChallengeID, ID FROM challengescores WHERE UserID "
        "= ?)",
        user);
    call.Db.Do("DELETE FROM challengescores WHERE UserID = ?", user);
}

}  // namespace Gushmere::Server
