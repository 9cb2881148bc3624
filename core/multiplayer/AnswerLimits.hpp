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
    size_t Bytes = 64 << 10;   // the size of the whole answer after unpacking
    size_t Entries = 200;      // the number of entries in each list
    size_t TextBytes = 2'000;  // the size of each text
};

// The limits for each type of answer: several times the size of a usual answer.
template <class Answer>
inline constexpr AnswerLimits LimitsOf{};

// Lists of games. A host can allow more games than usual.
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::ActiveCampaign>>{4 << 20, 1'000};
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::SingleGameInfo>>{2 << 20, 1'000};
template <>
inline constexpr AnswerLimits LimitsOf<Models::RoomInvitesResponse>{512 << 10};

// People
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::Friend>>{512 << 10, 2'000};
template <>
inline constexpr AnswerLimits LimitsOf<std::vector<Models::FriendRequest>>{512 << 10, 2'000};

// Answers with rules, recordings or saves, which are texts within the JSON
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetCampaignDefinition>{2 << 20, 200, 2 << 20};
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetLevelConfig>{256 << 10, 200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::LevelInputConfig>{128 << 10, 200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::SingleGameLevelInfo>{128 << 10, 200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetChallengeLevelInput>{128 << 10, 200, 128 << 10};
template <>
inline constexpr AnswerLimits LimitsOf<Models::EstateReplay>{2 << 20, 200, 1 << 20};
template <>
inline constexpr AnswerLimits LimitsOf<Models::GetChallengeReplay>{2 << 20, 200, 1 << 20};
template <>
inline constexpr AnswerLimits LimitsOf<std::optional<Models::GetCloudSave>>{4 << 20, 200, 4 << 20};

// The state of a campaign
template <>
inline constexpr AnswerLimits LimitsOf<Models::OccasionData>{256 << 10, 1'000};
template <>
inline constexpr AnswerLimits LimitsOf<Models::OccasionRecap>{512 << 10, 5'000};

// Throws JsonError if the answer exceeds the limits.
void RequireWithin(const AnswerLimits& limits, const std::string& answer);

template <class Answer>
Answer ReadAnswer(const std::string& text) {
    RequireWithin(LimitsOf<Answer>, text);
    return EndpointText<Answer>::Read(text);
}

}  // namespace Gushmere::Multiplayer
