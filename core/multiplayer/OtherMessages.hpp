#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/PlayMessages.hpp"

// Messages of the protocol that only other clients and servers use. This game never sends them.
namespace Gushmere::Multiplayer::Models {

// ---- Accounts

struct PostUser {
    GUSHMERE_MEMBERS((std::string, Username), (std::string, Password), (std::string, Salt), (std::string, Email))
};

struct UserSaltResponse {
    GUSHMERE_MEMBERS((std::string, Salt))
};

struct UserLoginResponse {
    GUSHMERE_MEMBERS((std::string, AuthToken), (int32_t, UserID), (std::string, Username), (std::string, FriendCode),
                     (bool, Blocked))
};

// PublicKeyURL is chosen by the client, so a server must never fetch it unchecked.
struct GameCenterAuth {
    GUSHMERE_MEMBERS((std::string, UserName), (std::string, PlayerID), (std::string, PublicKeyURL),
                     (std::string, Signature), (std::string, Salt), (uint64_t, Timestamp))
};

struct AddSteamFriendsRequest {
    GUSHMERE_MEMBERS((std::vector<uint64_t>, SteamIDs))
};

struct PostFirebaseToken {
    GUSHMERE_MEMBERS((std::string, Token))
};

// ---- Matchmaking

struct RoomJoined {
    GUSHMERE_MEMBERS((bool, RoomStarted), (int32_t, StartedGameID), (std::string, StartedDefinitionName))
};

struct RoomUserInfo {
    GUSHMERE_MEMBERS((std::string, Username), (bool, IsLeader))
};

struct RoomInfo {
    GUSHMERE_MEMBERS((int32_t, Capacity), (int32_t, NumMembers), (int32_t, ID), (std::string, CampaignName),
                     (bool, StartWhenFull), (bool, EveryoneCanStart), (bool, HasPassword), (std::string, Password),
                     (std::vector<RoomUserInfo>, RoomUsers))
};

struct CampaignDefinitionNames {
    GUSHMERE_MEMBERS((std::vector<std::string>, Names))
};

// The misspelling of IsCampaing is part of the protocol.
struct FindGameBySteamSessionID {
    GUSHMERE_MEMBERS((bool, IsCampaing), (std::optional<Models::ActiveCampaign>, ActiveCampaign),
                     (std::optional<SingleGameInfo>, ActiveSingleGame))
};

// ---- Playing

struct PlayerUpgrades {
    GUSHMERE_MEMBERS((std::vector<MpUpgradePurchase>, Upgrades))
};

struct OwnedArtifact {
    GUSHMERE_MEMBERS((std::string, Name), (int32_t, Amount))
};

struct PlayerArtifact {
    GUSHMERE_MEMBERS((int32_t, PlayerID), (std::string, ArtifactName), (int8_t, Amount))
};

struct GetArtifacts {
    GUSHMERE_MEMBERS((std::vector<PlayerArtifact>, PlayerArtifacts))
};

struct ArtifactOffer {
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name), (Gushmere::Campaign::ArtifactOfferType, OfferType),
                     (int32_t, Price))
};

struct ArtifactOffers {
    GUSHMERE_MEMBERS((std::vector<ArtifactOffer>, Artifacts))
};

struct HigherLowerGame {
    GUSHMERE_MEMBERS((std::vector<uint8_t>, VisibleCards), (int32_t, TotalCards), (bool, Lost), (bool, Won))
};

struct LandAuctionOfferPlayer {
    GUSHMERE_MEMBERS((int32_t, CampaignPlayerID), (int32_t, Money), (int32_t, CurrentEstateBid))
};

struct MpReplayReview {
    GUSHMERE_MEMBERS((int32_t, ID), (std::optional<int32_t>, UserID), (int32_t, CampaignGameID), (int32_t, PlayerID),
                     (int32_t, Occasion), (int32_t, Score), (int32_t, Rating))
};

// A stored recording of a campaign's level.
struct Replay {
    GUSHMERE_MEMBERS((LevelInputConfig, LevelInput), (std::string, ReplayCommandsBase64), (std::string, LevelConfig),
                     (std::string, UserName))
};

}  // namespace Gushmere::Multiplayer::Models

// Lists the types of all messages in this file, as GUSHMERE_MESSAGES does for the other messages.
// clang-format off
#define GUSHMERE_OTHER_MESSAGES(F) \
    F(PostUser) F(UserSaltResponse) F(UserLoginResponse) F(GameCenterAuth) F(AddSteamFriendsRequest) \
    F(PostFirebaseToken) F(RoomJoined) F(RoomUserInfo) F(RoomInfo) F(CampaignDefinitionNames) \
    F(FindGameBySteamSessionID) F(PlayerUpgrades) F(OwnedArtifact) F(PlayerArtifact) F(GetArtifacts) F(ArtifactOffer) \
    F(ArtifactOffers) F(HigherLowerGame) F(LandAuctionOfferPlayer) F(MpReplayReview) F(Replay)
// clang-format on
