#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/DateTime.hpp"

// What client and servers tell each other about accounts, friends, versions and penalties. The member names are the
// protocol. Times travel as ticks; the lower-case answers show them as dates and don't travel.
namespace Gushmere::Multiplayer::Models {

// A user's statistics over all games, by the labels of UserStatLabels.
struct GetUserStats {
    struct Stat {
        GUSHMERE_MEMBERS((std::string, Label), (double, Value))
    };
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, DisplayName), (std::vector<Stat>, Stats))
};

// How often the user may still leave a game. The warning names BannedLeftCount while LeaverQueueLeftCount is below
// AmountOfGamesLeft, and LeaverQueueLeftCount otherwise.
struct GetAmountOfGamesLeft {
    GUSHMERE_MEMBERS((int32_t, AmountOfGamesLeft), (int32_t, LeaverQueueLeftCount), (int32_t, BannedLeftCount),
                     (int64_t, UnbanTime), (int64_t, NormalQueueTime))
    DateTime unbanTime() const { return {UnbanTime}; }
    DateTime normalQueueTime() const { return {NormalQueueTime}; }
};

// ---- Logging in

struct AuthToken {
    GUSHMERE_MEMBERS((std::string, Token))
};

enum class SteamAuthErrorCode : int32_t { SUCCESS = 0, STEAM_API_NOT_ENABLED = 1, COULD_NO_AUTH = 2, OTHER = 3 };
enum class AuthErrorCode : int32_t { SUCCESS = 0, COULD_NOT_AUTH = 1, OTHER = 2 };

// The publisher's accounts: its user id, login token, game code and distribution channel.
struct PostHalvaneUser {
    GUSHMERE_MEMBERS((std::string, UserId), (std::string, Token), (std::string, Game), (std::string, ChannelNo))
};

struct HalvaneAuthUserRequest {
    GUSHMERE_MEMBERS((std::string, UserId), (std::string, Token), (std::string, Game), (std::string, ChannelNo))
};

struct HalvaneAuthUserResponse {
    GUSHMERE_MEMBERS((std::string, AuthToken), (std::string, UserName), (int32_t, UserID), (bool, Blocked),
                     (std::string, FriendCode), (bool, UserCreated))
};

// Who has no publisher's account proves by a key who he is, and so does the server, by which it is known whatever its
// address. Both sign the question, and what it is for: see Sites.hpp.
struct LoginQuestion {
    GUSHMERE_MEMBERS((std::string, Server), (std::string, Question), (std::string, Signature))
};
struct KeyLogin {
    GUSHMERE_MEMBERS((std::string, Key), (std::string, Question), (std::string, Signature))
};

struct RequestHalvaneUser {
    GUSHMERE_MEMBERS((bool, UserCreated))
};

struct RequestUsernameRequest {
    GUSHMERE_MEMBERS((std::string, Username), (int32_t, OS), (std::string, ChannelNo))
};

// ---- Friends

struct FindUserID {
    GUSHMERE_MEMBERS((uint64_t, SteamID), (int32_t, UserID))
};

struct FindUser {
    GUSHMERE_MEMBERS((uint64_t, SteamID), (std::string, FriendCode), (std::string, DisplayName), (bool, Blocked))
};

struct Friend {
    GUSHMERE_MEMBERS((std::string, Username), (int32_t, UserID), (uint64_t, SteamID), (std::string, FriendCode))
};

struct FriendRequest {
    GUSHMERE_MEMBERS((std::string, UserName), (int32_t, UserID), (int64_t, CreatedOn), (std::string, FriendCode))
    DateTime createdOn() const { return {CreatedOn}; }
};

struct SearchFriendResults {
    struct SearchMatch {
        GUSHMERE_MEMBERS((std::string, UserName), (int32_t, UserID), (std::string, FriendCode))
    };
    // TotalMatches counts those not returned, too.
    GUSHMERE_MEMBERS((std::vector<SearchMatch>, Matches), (int32_t, TotalMatches))
};

// ---- Versions, notices, saves, devices

struct GameVersion {
    GUSHMERE_MEMBERS((int32_t, MajorVersion), (int32_t, PlatformVersion), (int32_t, ServerID),
                     (std::string, ServerName))
};

struct GameUpdate {
    GUSHMERE_MEMBERS((bool, HasUpdate), (int64_t, UpdateTime), (int32_t, UpdateVersion))
    DateTime updateTime() const { return {UpdateTime}; }
};

struct MotdItem {
    GUSHMERE_MEMBERS((std::string, Message), (int64_t, VisibleFrom), (int64_t, VisibleUntil))
    DateTime visibleFrom() const { return {VisibleFrom}; }
    DateTime visibleUntil() const { return {VisibleUntil}; }
};

struct GetLatestMotd {
    GUSHMERE_MEMBERS((std::vector<MotdItem>, MotdItems))
};

// The save is Base64 of its gzip-compressed bytes. It is replaced only by who says which one he knows.
struct GetCloudSave {
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, UserID), (std::string, SaveDataBase64), (int64_t, SavedAt))
    DateTime savedAt() const { return {SavedAt}; }
};

struct EquippedCosmetics {
    GUSHMERE_MEMBERS((std::vector<int32_t>, CosmeticIDs))
};

// ---- Penalties

struct AFKNotice {
    GUSHMERE_MEMBERS((bool, HasAFKNotice), (int32_t, AmountOfGamesLeft), (int32_t, LeaverQueueLeftCount),
                     (int32_t, BannedLeftCount), (int64_t, UnbanTime), (int64_t, NormalQueueTime))
    DateTime unbanTime() const { return {UnbanTime}; }
    DateTime normalQueueTime() const { return {NormalQueueTime}; }
};

struct FindRoomBanned {
    GUSHMERE_MEMBERS((std::string, Message), (int64_t, RemainingTime))
    DateTime remainingTime() const { return {RemainingTime}; }
};

struct LeaveGameResponse {
    GUSHMERE_MEMBERS((bool, ReceivedPenalty))
};

}  // namespace Gushmere::Multiplayer::Models
