#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "core/multiplayer/EndpointTexts.hpp"

// Checks the size of a server's answer before it is read, so that a faulty or malicious server can't fill the game's
// memory or freeze it.
namespace Gushmere::Multiplayer {

struct AnswerLimits {
    size_t Entries = 2'000;    // the number of all entries in lists and objects, however they are nested
    size_t TextBytes = 2'000;  // the size of each text
};

// The limits for each type of answer: several times the size of a usual answer.
template <class Answer>
inline constexpr AnswerLimits LimitsOf{};

// Lists of games. A host can allow more games than usual.
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::ActiveCampaign>>{50'000};
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::SingleGameInfo>>{50'000};
template <>
inline constexpr AnswerLimits LimitsOf<Models::RoomInvitesResponse>{20'000};

// People
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::Friend>>{20'000};
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::FriendRequest>>{20'000};

// Answers with rules, recordings or saves, which are texts within the JSON
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetCampaignDefinition>{200, 256 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetLevelConfig>{200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::LevelInputConfig>{200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::SingleGameLevelInfo>{200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetChallengeLevelInput>{200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::EstateReplay>{2'000, 1 << 20};
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetChallengeReplay>{2'000, 1 << 20};
template <>
inline constexpr AnswerLimits LimitsOf<std::optional<Models::GetCloudSave>>{200, 4 << 20};

// The state of a campaign
template <>
inline constexpr AnswerLimits LimitsOf<Models::OccasionData>{5'000};
template <>
inline constexpr AnswerLimits LimitsOf<Models::OccasionRecap>{5'000, 100};

// Throws JsonError if the answer exceeds the limits.
void RequireWithin(const AnswerLimits& limits, const std::string& answer);

template <class Answer>
Answer ReadAnswer(const std::string& text) {
    RequireWithin(LimitsOf<Answer>, text);
    return EndpointText<Answer>::Read(text);
}

}  // namespace Gushmere::Multiplayer
