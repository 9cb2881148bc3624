#pragma once
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Multiplayer {

// The amounts that a private campaign can have. Turns are in minutes; 0 means that there is no time limit.
struct RoomLimits {
    static constexpr int32_t LeastMoney = 5'000, MostMoney = 100'000, ShortestTurn = 60, LongestTurn = 14 * 24 * 60;
};

// Returns the settings with which a campaign really begins, whatever its host has wished for.
Models::MpCampaignSettings Limit(Models::MpCampaignSettings settings);

}  // namespace Gushmere::Multiplayer
