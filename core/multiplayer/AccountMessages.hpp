#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/DateTime.hpp"

// Messages between client and server about accounts, friends, versions and penalties. The member names are part of the
// protocol. Times are sent as ticks; the methods with lower-case names return them as dates.
namespace Gushmere::Multiplayer::Models {

// A user's statistics over all games, identified by the labels in UserStatLabels.
struct GetUserStats {
    struct Stat {
        GUSHMERE_MEMBERS((std::string, Label), (double, Value))
    };
    GUSHMERE_MEMBERS((int32_t, UserID), (std::string, DisplayName), (std::vector<Stat>, Stats))
};

// Contains how many games the user has left early. Above LeaverQueueLeftCount, the server finds new games for other
// players first. Above BannedLeftCount, the user can't join any game.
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

// COULD_NO_AUTH is part of the protocol.
enum class SteamAuthErrorCode : int32_t { SUCCESS = 0, STEAM_API_NOT_ENABLED = 1, COULD_NO_AUTH = 2, OTHER = 3 };
enum class AuthErrorCode : int32_t { SUCCESS = 0, COULD_NOT_AUTH = 1, OTHER = 2 };

// The publisher's login data: user id, login token, game code and distribution channel.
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

// A login by key, for players without a publisher's account. Player and server both prove their identity by signing a
// challenge (the question) together with the purpose of the login: see Sites.hpp. The game recognises a server by its
// key, whatever its address.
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
    // TotalMatches also includes matches that aren't in the list.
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

// The server's copy of a save: the Base64 text of its gzip-compressed bytes, or an empty text if the client already has
// it. To prevent accidental overwriting, the server replaces a save only if the client names the one that it expects to
// replace.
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
