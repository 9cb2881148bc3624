#pragma once
#include "core/multiplayer/AccountMessages.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/PlayMessages.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// The list of all messages between client and server. Each new message needs an entry here for its JSON functions, and
// an example in the tests.
// clang-format off
#define GUSHMERE_MESSAGES(F) \
    /* AccountMessages */ \
    F(GetUserStats) F(GetAmountOfGamesLeft) F(AuthToken) \
    F(PostHalvaneUser) F(HalvaneAuthUserRequest) F(HalvaneAuthUserResponse) F(LoginQuestion) F(KeyLogin) \
    F(RequestHalvaneUser) F(RequestUsernameRequest) F(FindUserID) F(FindUser) F(Friend) \
    F(FriendRequest) F(SearchFriendResults) F(GameVersion) F(GameUpdate) F(MotdItem) F(GetLatestMotd) \
    F(GetCloudSave) F(EquippedCosmetics) F(AFKNotice) F(FindRoomBanned) F(LeaveGameResponse) \
    /* MatchMessages */ \
    F(MakePrivateRoom) F(MpCampaignSettings) F(MakePrivateSingleGame) F(RoomInvitesResponse) \
    F(RoomBegin) F(GameServer) F(CampaignInfo) F(PlayerStatus) F(CampaignStatus) \
    F(ActiveCampaign) F(GetCampaignDefinition) F(GetLevelConfig) \
    F(CampaignStat) F(EndGamePlayerStats) F(EndGameStats) \
    /* PlayMessages */ \
    F(SaloonOffer) F(SaloonNamePrice) F(TakenSaloonOffers) F(BuyUpgrade) \
    F(PlayerInfo) \
    F(AuctionedEstate) F(OccasionData) F(LandAuctionData) F(LandAuctionBid) \
    F(CampaignLandAuctionOffer) F(LandAuctionOffers) F(StockBid) F(StockAuctionOfferBody) \
    F(StockAuctionOffer) F(StockAuctionInfo) \
    F(LevelInputConfig) F(SubmitGameModel) F(EstateReplay) F(PlayerRecap) F(OccasionRecap) \
    /* SingleGameInfo */ \
    F(SingleGameInfo) \
    /* SingleGameMessages */ \
    F(SingleGameLevelInfo) F(SubmitSingleLevelModel) F(SingleGameResult) F(PlayerScore) F(MyNearHighscore) \
    F(RowCount) F(GetChallenge) F(GetChallengeScore) F(GetChallengeInfo) F(GetChallengeLevelInput) \
    F(GetChallengeReplay) F(RankedChallengeScore) F(UserRankedChallengeScores) F(PostChallengeScore)
// clang-format on
