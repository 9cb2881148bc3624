#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/multiplayer/Messages.hpp"

// The table of all requests, shared by client and server. The client builds an address with EndpointAddress; the row's
// types define what is sent and returned. The server defines a function with each row's name; if one is missing,
// linking fails. The misspelling of "Incomming" and "Sumbit" is part of the protocol.
namespace Gushmere::Multiplayer {

enum class Verb { Get, GetOnce, Post, Patch };  // GetOnce has side effects, as Post has
enum class Who { Anyone, User, Administrator };
struct Nothing {};
struct RawBytes {
    std::string Bytes;
};

template <class RequestType, class AnswerType>
struct Endpoint {
    using Request = RequestType;
    // The type of the answer: a record, a list of records, a Boolean, a number, or Nothing for an empty text.
    using Answer = AnswerType;
    std::string_view Name;
    Verb Method;
    std::string_view Path;  // {names} are replaced by values; parameters after the "?" are optional
    Who RequiredRole;
};

// clang-format off
#define GUSHMERE_ACCOUNT_ENDPOINTS(E) \
    E(RequestHalvaneUser,            Post,    "/halvane/createuser",                        Anyone, Models::PostHalvaneUser,        Models::RequestHalvaneUser) \
    E(AuthHalvaneUser,               Post,    "/halvane/authenticate",                      Anyone, Models::HalvaneAuthUserRequest, Models::HalvaneAuthUserResponse) \
    E(GetLoginQuestion,              Get,     "/halvane/authenticate/question",             Anyone, Nothing, Models::LoginQuestion) \
    E(LogInWithKey,                  Post,    "/halvane/authenticate/key",                  Anyone, Models::KeyLogin, Models::HalvaneAuthUserResponse) \
    E(GetAllowedUsername,            Get,     "/halvane/allowedusername",                   User,   Nothing, bool) \
    E(RequestNumericUsername,        GetOnce, "/halvane/requestnumericusername",            User,   Nothing, Nothing) \
    E(RequestHalvaneUsername,        Post,    "/halvane/requestusername",                   User,   Models::RequestUsernameRequest, Models::RequestHalvaneUser) \
    E(UsernameValid,                 Get,     "/halvane/UsernameChangeValid?Username&ChannelNo&OS", User, Nothing, bool) \
    E(PostUsernameChange,            Post,    "/halvane/ChangeUsername",                    User,   Models::RequestUsernameRequest, Nothing) \
    E(ValidateCurrentSession,        Get,     "/users/validatetoken",                       User,   Nothing, Nothing) \
    E(FindUserID,                    Get,     "/users/?displayname",                        User,   Nothing, Models::FindUserID) \
    E(FindUser,                      Get,     "/users/{id}",                                User,   Nothing, Models::FindUser) \
    E(GetUserStats,                  Get,     "/users/{id}/stats",                          User,   Nothing, Models::GetUserStats) \
    E(GetAmountOfGamesLeft,          Get,     "/users/{id}/amountofgamesleft",              User,   Nothing, Models::GetAmountOfGamesLeft) \
    E(GetAFKNotice,                  GetOnce, "/users/{id}/afknotice?seen",                 User,   Nothing, Models::AFKNotice) \
    E(GetTimerAllowsUsernameChange,  Get,     "/users/canchangeusername?userid",            User,   Nothing, bool) \
    E(GetUsernameChangeTimeRemaining, Get,    "/users/usernamechangetimeremaining?userid",  User,   Nothing, double)

#define GUSHMERE_DELETION_ENDPOINTS(E) \
    E(DeleteUserData,                Post,    "/users/deleteuserdata",                      User,   Nothing, Nothing) \
    E(DeleteChallengeData,           Post,    "/users/deletechallengedata",                 User,   Nothing, Nothing) \
    E(BanUser,                       Patch,   "/users/ban?userid",                          Administrator, Nothing, Nothing) \
    E(BanScore,                      Patch,   "/challenge/banscore?scoreid",                Administrator, Nothing, Nothing)

#define GUSHMERE_NEWS_ENDPOINTS(E) \
    E(GetLatestGameVersion,          Get,     "/version?platform",                          Anyone, Nothing, std::optional<Models::GameVersion>) \
    E(GetNextUpdate,                 Get,     "/version/nextUpdate?platform",               Anyone, Nothing, Models::GameUpdate) \
    E(GetLatestMotd,                 Get,     "/motd?language",                             Anyone, Nothing, Models::GetLatestMotd)

#define GUSHMERE_CLOUD_ENDPOINTS(E) \
    E(GetCloudSave,                  Get,     "/cloudsave?known",                           User,   Nothing, std::optional<Models::GetCloudSave>) \
    E(PostCloudSave,                 Post,    "/cloudsave?overwrite",                       User,   RawBytes, Nothing)

#define GUSHMERE_COSMETICS_ENDPOINTS(E) \
    E(GetEquippedCosmetics,          Get,     "/cosmetics/?userID",                         User,   Nothing, Models::EquippedCosmetics) \
    E(SetEquippedCosmetics,          Post,    "/cosmetics",                                 User,   Models::EquippedCosmetics, Models::EquippedCosmetics)

// {friend} is a user's id. When requesting a friendship it may also be a name.
#define GUSHMERE_FRIEND_ENDPOINTS(E) \
    E(GetFriends,                    Get,     "/friends",                                   User,   Nothing, std::vector<Models::Friend>) \
    E(GetOpenIncommingRequests,      Get,     "/friends/incomming/",                        User,   Nothing, std::vector<Models::FriendRequest>) \
    E(GetOpenOutgoingRequests,       Get,     "/friends/outgoing/",                         User,   Nothing, std::vector<Models::FriendRequest>) \
    E(MakeFriendRequest,             Post,    "/friends/{friend}",                          User,   Nothing, Nothing) \
    E(MakeFriendCodeFriendRequest,   Post,    "/friends/friendcode/{code}",                 User,   Nothing, Nothing) \
    E(GetFriendCodeSearchResult,     Get,     "/friends/friendcode/find/{code}",            User,   Nothing, std::optional<Models::SearchFriendResults::SearchMatch>) \
    E(GetFriendSearchResults,        Get,     "/friends/find?name",                         User,   Nothing, Models::SearchFriendResults) \
    E(AcceptFriendRequest,           Post,    "/friends/accept/{friend}",                   User,   Nothing, Nothing) \
    E(DenyFriendRequest,             Post,    "/friends/deny/{friend}",                     User,   Nothing, Nothing) \
    E(CancelRequest,                 Post,    "/friends/cancel/{friend}",                   User,   Nothing, Nothing) \
    E(RemoveFriend,                  Post,    "/friends/remove/{friend}",                   User,   Nothing, Nothing)

#define GUSHMERE_MATCHMAKING_ENDPOINTS(E) \
    E(FindRoom,                      GetOnce, "/matchmaking/findroom?numbots",              User,   Nothing, Models::RoomBegin) \
    E(GetActiveCampaigns,            Get,     "/matchmaking/games",                         User,   Nothing, std::vector<Models::ActiveCampaign>) \
    E(GetActiveGame,                 Get,     "/matchmaking/game?id",                       User,   Nothing, Models::CampaignInfo) \
    E(LeaveGame,                     Post,    "/matchmaking/{game}/leave",                  User,   Nothing, Models::LeaveGameResponse) \
    E(GetGameServer,                 Get,     "/serverselector/gameserver?gameid",          User,   Nothing, Models::GameServer)

#define GUSHMERE_SINGLE_GAME_ENDPOINTS(E) \
    E(FindSingleGame,                GetOnce, "/matchmaking/findsinglegame",                User,   Nothing, Models::SingleGameLevelInfo) \
    E(GetActiveSingleGames,          Get,     "/matchmaking/singlegames",                   User,   Nothing, std::vector<Models::SingleGameInfo>) \
    E(GetSingleGameInfo,             Get,     "/matchmaking/singlegame/{match}",            User,   Nothing, Models::SingleGameLevelInfo) \
    E(LeaveSingleGame,               Post,    "/matchmaking/singlegame/{match}/leave",      User,   Nothing, Nothing) \
    E(GetSingleGameServer,           Get,     "/serverselector/singlegameserver?gameid",    User,   Nothing, Models::GameServer) \
    E(SubmitSingleGame,              Post,    "/singlegame/{match}",                        User,   Models::SubmitSingleLevelModel, Nothing) \
    E(GetMatchResult,                Get,     "/singlegame/{match}",                        User,   Nothing, Models::SingleGameResult) \
    E(GetSingleGameReplay,           Get,     "/singlegame/{match}/replay?playerid",        User,   Nothing, Models::GetChallengeReplay)

// The parameter "replaces" names an earlier lobby of the same host in which somebody declined. Players who accepted
// that invitation needn't accept again.
#define GUSHMERE_PRIVATE_GAME_ENDPOINTS(E) \
    E(MakePrivateRoom,               Post,    "/privategame?replaces",                      User,   Models::MakePrivateRoom, Nothing) \
    E(GetRoomInvites,                Get,     "/privategame",                               User,   Nothing, Models::RoomInvitesResponse) \
    E(AcceptInvite,                  Post,    "/privategame/{lobby}/accept",                User,   Nothing, Nothing) \
    E(DeclineInvite,                 Post,    "/privategame/{lobby}/decline",               User,   Nothing, Nothing) \
    E(StartWithoutDeclined,          Post,    "/privategame/{lobby}/playanyway",            User,   Nothing, Nothing) \
    E(MakePrivateSingleGame,         Post,    "/privategame/single?replaces",               User,   Models::MakePrivateSingleGame, Nothing) \
    E(AcceptSingleGameInvite,        Post,    "/privategame/single/{lobby}/accept",         User,   Nothing, Nothing) \
    E(DeclineSingleGameInvite,       Post,    "/privategame/single/{lobby}/decline",        User,   Nothing, Nothing)

#define GUSHMERE_DEFINITION_ENDPOINTS(E) \
    E(GetCampaignDefinition,         Get,     "/campaigns/{id}",                            Anyone, Nothing, Models::GetCampaignDefinition) \
    E(GetCampaignDefinitionByName,   Get,     "/campaigns?name&version",                    Anyone, Nothing, Models::GetCampaignDefinition) \
    E(GetLevelConfig,                Get,     "/levelconfigs/{id}",                         Anyone, Nothing, Models::GetLevelConfig) \
    E(GetLevelConfigByName,          Get,     "/levelconfigs?name&version",                 Anyone, Nothing, Models::GetLevelConfig)

#define GUSHMERE_CHALLENGE_ENDPOINTS(E) \
    E(GetChallenges,                 Get,     "/challenge/?offset&limit",                   User,   Nothing, std::vector<Models::GetChallenge>) \
    E(GetCurrentChallenge,           Get,     "/challenge/current",                         User,   Nothing, Models::GetChallengeInfo) \
    E(GetChallengeInfo,              Get,     "/challenge/{challenge}",                     User,   Nothing, Models::GetChallengeInfo) \
    E(GetChallengeLevelInput,        Get,     "/challenge/{challenge}/levelinput/",         User,   Nothing, Models::GetChallengeLevelInput) \
    E(GetChallengeScore,             Get,     "/challenge/score?userid&challengeid",        User,   Nothing, Models::GetChallengeScore) \
    E(GetChallengeReplay,            Get,     "/challenge/{challenge}/{user}/",             User,   Nothing, Models::GetChallengeReplay) \
    E(GetChallengeReplayByID,        Get,     "/challenge/ReplayById/{score}/",             User,   Nothing, Models::GetChallengeReplay) \
    E(GetTopScores,                  Get,     "/challenge/{challenge}/top/?offset&limit&banned", User, Nothing, std::vector<Models::PlayerScore>) \
    E(GetTopScoresNumRows,           Get,     "/challenge/{challenge}/top/numrows?banned",  User,   Nothing, Models::RowCount) \
    E(GetFriendScores,               Get,     "/challenge/{challenge}/friends/?offset&limit", User,  Nothing, std::vector<Models::PlayerScore>) \
    E(GetFriendScoresNumRows,        Get,     "/challenge/{challenge}/friends/numrows",     User,   Nothing, Models::RowCount) \
    E(GetMyNearScores,               Get,     "/challenge/{challenge}/my/?offset&limit",    User,   Nothing, Models::MyNearHighscore) \
    E(GetMyScoresNumRows,            Get,     "/challenge/{challenge}/my/numrows",          User,   Nothing, Models::RowCount) \
    E(SumbitChallengeScore,          Post,    "/challenge/",                                User,   Models::PostChallengeScore, Nothing) \
    E(GetTopUserScores,              Get,     "/users/{id}/topchallenges?count",            User,   Nothing, Models::UserRankedChallengeScores)

#define GUSHMERE_CAMPAIGN_ENDPOINTS(E) \
    E(GetCampaignStatus,             Get,     "/campaign/{game}/status",                    User,   Nothing, Models::CampaignStatus) \
    E(GetOccasionData,               Get,     "/campaign/{game}",                           User,   Nothing, Models::OccasionData) \
    E(GetOccasionRecap,              Get,     "/campaign/{game}/{occasion}",                User,   Nothing, Models::OccasionRecap) \
    E(GetCampaignGameSettings,       Get,     "/campaign/{game}/settings",                  User,   Nothing, Models::MpCampaignSettings) \
    E(GetCurrentEstateLevelConfig,   Get,     "/campaign/{game}/estate",                    User,   Nothing, Models::LevelInputConfig) \
    E(GetEstateReplay,               Get,     "/campaign/{game}/replay?occasion&playerid",  User,   Nothing, Models::EstateReplay) \
    E(GetEndgameStats,               Get,     "/campaign/{game}/endgamestats",              User,   Nothing, Models::EndGameStats) \
    E(SubmitReplay,                  Post,    "/campaign/{game}/submitgame?occasion",       User,   Models::SubmitGameModel, Nothing) \
    E(BuyUpgrade,                    Post,    "/campaign/{game}/buyupgrade",                User,   Models::BuyUpgrade, Nothing) \
    E(LoanMoney,                     Post,    "/campaign/{game}/{units}/loanmoney",         User,   Nothing, Nothing) \
    E(PaybackLoan,                   Post,    "/campaign/{game}/{units}/paybackloan",       User,   Nothing, Nothing) \
    E(TakeSaloonOffer,               Post,    "/campaign/{game}/saloon/takeoffer/{offer}",  User,   Nothing, Nothing) \
    E(OfferOnEstates,                Post,    "/landauction/{game}?occasion",               User,   Models::LandAuctionBid, Nothing) \
    E(GetLandAuctionOffer,           Get,     "/landauction/{game}/{occasion}",             User,   Nothing, Models::LandAuctionOffers) \
    E(GetLandAuctionState,           Get,     "/landauction/{game}/state",                  User,   Nothing, Models::LandAuctionData) \
    E(GetStockAuctionInfo,           Get,     "/stockauction/{game}",                       User,   Nothing, Models::StockAuctionInfo) \
    E(StockAuctionOffer,             Post,    "/stockauction/{game}/offer?occasion",        User,   Models::StockAuctionOfferBody, Models::StockAuctionOffer)

#define GUSHMERE_ENDPOINTS(E) \
    GUSHMERE_ACCOUNT_ENDPOINTS(E) GUSHMERE_DELETION_ENDPOINTS(E) GUSHMERE_NEWS_ENDPOINTS(E) GUSHMERE_CLOUD_ENDPOINTS(E) \
    GUSHMERE_COSMETICS_ENDPOINTS(E) GUSHMERE_FRIEND_ENDPOINTS(E) GUSHMERE_MATCHMAKING_ENDPOINTS(E) \
    GUSHMERE_SINGLE_GAME_ENDPOINTS(E) GUSHMERE_PRIVATE_GAME_ENDPOINTS(E) GUSHMERE_DEFINITION_ENDPOINTS(E) \
    GUSHMERE_CHALLENGE_ENDPOINTS(E) GUSHMERE_CAMPAIGN_ENDPOINTS(E)
// clang-format on

namespace Endpoints {
#define GUSHMERE_DECLARE_ENDPOINT(Name, Method, Path, RequiredRole, Request, Answer) \
    inline constexpr Endpoint<Request, Answer> Name{#Name, Verb::Method, Path, Who::RequiredRole};
GUSHMERE_ENDPOINTS(GUSHMERE_DECLARE_ENDPOINT)
#undef GUSHMERE_DECLARE_ENDPOINT
}  // namespace Endpoints

using Parameters = std::vector<std::pair<std::string, std::string>>;

// Returns path and query, to be appended to a server's address: EndpointAddress(Endpoints::FindUser.Path, {{"id",
// "12"}}). Parameters that the path doesn't name become part of the query. Throws std::invalid_argument if a parameter
// of the path is missing.
std::string EndpointAddress(std::string_view path, const Parameters& parameters = {});

std::string EscapeForUrl(std::string_view text);
std::string UnescapeFromUrl(std::string_view text);  // keeps "+" and invalid "%" sequences unchanged

}  // namespace Gushmere::Multiplayer
