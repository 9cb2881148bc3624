#pragma once
#include "core/multiplayer/AccountMessages.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/PlayMessages.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// Every message of clients and servers. A new one needs its line here to become JSON, and an example in the tests.
// clang-format off
#define GUSHMERE_MESSAGES(F) \
    /* AccountMessages */ \
    F(GetUserStats) F(GetAmountOfGamesLeft) F(PostUser) F(UserSaltResponse) F(UserLoginResponse) F(AuthToken) \
    F(GameCenterAuth) F(PostHalvaneUser) F(HalvaneAuthUserRequest) F(HalvaneAuthUserResponse) \
    F(RequestHalvaneUser) F(RequestUsernameRequest) F(FindUserID) F(FindUser) F(Friend) F(AddSteamFriendsRequest) \
    F(FriendRequest) F(SearchFriendResults) F(GameVersion) F(GameUpdate) F(MotdItem) F(GetLatestMotd) \
    F(GetCloudSave) F(PostFirebaseToken) F(EquippedCosmetics) F(AFKNotice) F(FindRoomBanned) F(LeaveGameResponse) \
    /* MatchMessages */ \
    F(MakePrivateRoom) F(MpCampaignSettings) F(MakePrivateSingleGame) F(RoomInvitesResponse) F(RoomJoined) \
    F(RoomBegin) F(RoomUserInfo) F(RoomInfo) F(GameServer) F(CampaignInfo) F(PlayerStatus) F(CampaignStatus) \
    F(ActiveCampaign) F(GetCampaignDefinition) F(CampaignDefinitionNames) F(GetLevelConfig) \
    F(FindGameBySteamSessionID) F(CampaignStat) F(EndGamePlayerStats) F(EndGameStats) \
    /* PlayMessages */ \
    F(SaloonOffer) F(SaloonNamePrice) F(TakenSaloonOffers) F(BuyUpgrade) F(PlayerUpgrades) F(OwnedArtifact) \
    F(PlayerArtifact) F(GetArtifacts) F(ArtifactOffer) F(ArtifactOffers) F(HigherLowerGame) F(PlayerInfo) \
    F(AuctionedEstate) F(OccasionData) F(LandAuctionData) F(LandAuctionBid) F(LandAuctionOfferPlayer) \
    F(CampaignLandAuctionOffer) F(LandAuctionOffers) F(StockBid) F(StockAuctionOfferBody) \
    F(StockAuctionOffer) F(StockAuctionInfo) \
    F(LevelInputConfig) F(SubmitGameModel) F(EstateReplay) F(MpReplayReview) F(PlayerRecap) F(OccasionRecap) \
    /* SingleGameInfo */ \
    F(SingleGameInfo) \
    /* SingleGameMessages */ \
    F(SingleGameLevelInfo) F(SubmitSingleLevelModel) F(SingleGameResult) F(PlayerScore) F(MyNearHighscore) \
    F(RowCount) F(GetChallenge) F(GetChallengeScore) F(GetChallengeInfo) F(GetChallengeLevelInput) \
    F(GetChallengeReplay) F(Replay) F(RankedChallengeScore) F(UserRankedChallengeScores) F(PostChallengeScore)
// clang-format on
