#include "client/app/ReplayInfo.hpp"

#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"

namespace Gushmere::Client {

ReplayInfo ReplayInfo::CreateChallengeInfo(std::string userName, Time start, Time end) {
    return {ReplayType::CHALLENGE, std::move(userName), start, end, 0};
}

ReplayInfo ReplayInfo::CreateMultiplayerInfo(std::string userName, int multiplayerOccasion) {
    return {ReplayType::MULTIPLAYER_CAMPAIGN, std::move(userName), {}, {}, multiplayerOccasion};
}

ReplayInfo ReplayInfo::CreateMPSingleLevelInfo(std::string userName) {
    return {ReplayType::MULTIPLAYER_SINGLE_LEVEL, std::move(userName), {}, {}, 0};
}

GameKind ReplayInfo::GetKind() const {
    return {replayType == ReplayType::CHALLENGE              ? GameType::Challenge
            : replayType == ReplayType::MULTIPLAYER_CAMPAIGN ? GameType::OnlineCampaign
                                                             : GameType::OnlineGame};
}

std::string ReplayInfo::FormatDay(Time time) {
    const std::chrono::year_month_day day{std::chrono::floor<std::chrono::days>(time)};
    return Localization::FormatDate(static_cast<int>(static_cast<unsigned>(day.month())),
                                    static_cast<int>(static_cast<unsigned>(day.day())));
}

// A challenge that ends at midnight belongs to the previous day.
std::string ReplayInfo::GetLastDay() const { return FormatDay(challengeEndTime - std::chrono::seconds(1)); }

std::string ReplayInfo::GetText() const {
    if (replayType == ReplayType::MULTIPLAYER_SINGLE_LEVEL) return "";
    if (replayType == ReplayType::MULTIPLAYER_CAMPAIGN) {
        return Localization::GetString("replay_info_multiplayer", {"year", FormatYear(multiplayerOccasion)});
    }
    const std::string first = FormatDay(challengeStartTime);
    if (LastsOneDay()) return Localization::GetString("replay_info_challenge_daily", {"date", first});
    return Localization::GetString("replay_info_challenge_weekly", {"from", first, "to", GetLastDay()});
}

}  // namespace Gushmere::Client
