#include "client/menus/ChallengeTexts.hpp"

#include <chrono>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "core/level/LevelQuestions.hpp"

namespace Gushmere::Client {

std::string FormatChallengeScore(const std::string& province, int money, int depth) {
    constexpr int Bottom = 10000;
    return province == DeepProvince && depth < Bottom ? FormatDepth(depth / UnitsPerMetre) : FormatMoney(money);
}

// Returns the player's name. In single-player mode the player may have no name, and is then called "you".
std::string GetScorerName(const Multiplayer::Models::PlayerScore& score) {
    const bool isOwn = score.UserID == MultiplayerManager::Instance()->Session.UserID;
    return score.Username.empty() && isOwn ? Localization::GetString("lobby_you") : score.Username;
}

std::string FormatTimeLeft(int64_t seconds) {
    if (seconds <= 0) return "";
    struct Unit {
        int64_t Seconds, Most;  // Seconds: the unit's length. Most: how many make the next larger unit
        const char *One, *Many;
    };
    constexpr Unit Units[]{{86400, INT64_MAX, "day", "days"},
                           {3600, 24, "hour", "hours"},
                           {60, 60, "minute", "minutes"},
                           {1, 60, "second", "seconds"}};
    std::string text = Localization::GetString("weekly_timeleft");
    int shown = 0;
    for (const Unit& unit : Units) {
        const int64_t count = seconds / unit.Seconds % unit.Most;
        if (count > 0) {
            const std::string name = Localization::GetString(count == 1 ? unit.One : unit.Many);
            text = Localization::Join(text, Localization::Join(std::to_string(count), name));
        }
        if ((count > 0 || shown > 0) && ++shown == 2) break;
    }
    return text;
}

bool LastsSeveralDays(DateTime start, DateTime end) {
    constexpr int64_t TwoDays = 2 * 86400 * DateTime::TicksPerSecond;
    return end.Ticks - start.Ticks >= TwoDays;
}

ReplayInfo DescribeChallenge(const std::string& player, DateTime start, DateTime end) {
    const auto toClock = [](DateTime date) { return ReplayInfo::Time(std::chrono::seconds(date.UnixSeconds())); };
    return ReplayInfo::CreateChallengeInfo(player, toClock(start), toClock(end));
}

}  // namespace Gushmere::Client
