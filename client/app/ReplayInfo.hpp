#pragma once
#include <chrono>
#include <string>

#include "client/app/GameKind.hpp"

namespace Gushmere::Client {

enum class ReplayType { CHALLENGE, MULTIPLAYER_CAMPAIGN, MULTIPLAYER_SINGLE_LEVEL };

// Describes the recording that is being shown: who played, and in which game.
struct ReplayInfo {
    using Time = std::chrono::system_clock::time_point;

    ReplayType replayType = ReplayType::CHALLENGE;
    std::string userName;
    Time challengeStartTime, challengeEndTime;
    int multiplayerOccasion = 0;

    static ReplayInfo CreateChallengeInfo(std::string userName, Time start, Time end);
    static ReplayInfo CreateMultiplayerInfo(std::string userName, int multiplayerOccasion);
    static ReplayInfo CreateMPSingleLevelInfo(std::string userName);
    GameKind GetKind() const;
    static std::string FormatDay(Time time);  // returns a short date, such as "21 Dec"
    // Whether the challenge lasts a single day.
    bool LastsOneDay() const { return challengeEndTime - challengeStartTime < std::chrono::hours(25); }
    std::string GetLastDay() const;  // the short date of the challenge's last day
    std::string GetText() const;     // returns the challenge's date or the year; empty for single online levels
};

}  // namespace Gushmere::Client
