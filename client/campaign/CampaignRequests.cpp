/*
 * Sends the decisions and questions of an online campaign to its server and turns the answers into
 * promises. Requests about the open campaign take its id from CampaignManager, while those with a
 * campaign id as parameter can also concern another one. Answers arrive later, when the player may
 * have opened a different campaign, so callbacks that store something first compare the ids again.
 * The latest occasion data and status are kept through filters that number the requests, and
 * missing yearly reports are added to the campaign's save. An answer that fails a check throws
 * before anything is stored.
 */
#include <algorithm>
#include <initializer_list>
#include <tuple>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/records/Json.hpp"

// The requests to the server in an online campaign.
namespace Gushmere::Client {
namespace {

using CampaignServer = MpCampaignRequestClientWrapper;

// The id is appended after the given parameters: game 12 with {"occasion", "3"} becomes
// occasion=3, game=12. An existing "game" entry isn't replaced, so callers must not pass one.
Multiplayer::Parameters WithGameID(int game, Multiplayer::Parameters more = {}) {
    more.emplace_back("game", std::to_string(game));
    return more;
}
// Returns the parameters for a request about the open campaign: the given ones and the campaign's id.
Multiplayer::Parameters WithGameID(Multiplayer::Parameters more = {}) {
    // The id is read when the request is built, so a request stays bound to the campaign that was
    // open at that moment, even if another is opened before the answer.
    return WithGameID(CampaignManager::Instance()->MultiplayerGameID, std::move(more));
}

// Sends a request without showing that the game is waiting. Used for requests that are repeated every few seconds.
constexpr RequestHelper WithoutSpinner{.ShowSpinner = false};

// False sorts before true, so the user's own entry comes first and the others follow by PlayerID.
// With user 7, the pairs of UserID and PlayerID (9,3), (5,1), (7,2) become 7, 5, 9. If the user
// isn't listed, the order is simply by PlayerID.
void PutFirst(std::vector<Models::PlayerInfo>& players, int user) {
    std::ranges::stable_sort(players, {},
                             [user](const auto& player) { return std::tuple(player.UserID != user, player.PlayerID); });
}

// Throws if the town doesn't know a character, because its people would say whatever the server calls it.
void CheckNames(const std::vector<Models::PlayerInfo>& players) {
    for (const auto& player : players) {
        if (!TenantMapping::Get().Find(player.TenantName)) throw JsonError("the server's answer names no character");
    }
}

// Throws if a server's answer contains impossible years.
void CheckYears(std::initializer_list<int> years) {
    // Both ends are allowed: 0 and 1000 pass, -1 and 1001 throw.
    constexpr int Last = 1000;
    const bool areValid = std::ranges::all_of(years, [](int year) { return year >= 0 && year <= Last; });
    if (!areValid) throw JsonError("the server's answer contains invalid years");
}
// Works for any list whose entries have a UserID. An empty list throws too, because none_of is
// true for it.
template <class List>
void CheckPlayerIsListed(const List& players) {
    const auto isPlayer = [](const auto& one) { return one.UserID == MultiplayerManager::Instance()->Session.UserID; };
    if (std::ranges::none_of(players, isPlayer)) throw JsonError("the server's answer doesn't contain the player");
}
void Check(const Models::CampaignStatus& status) {
    CheckPlayerIsListed(status.PlayerStatuses);
    for (const auto& player : status.PlayerStatuses) {
        CheckYears({player.PlayerOccasion, player.LatestLevelPlayedOccasion, player.LatestLandOccasion,
                    player.LatestStockOccasion});
    }
}

}  // namespace

// The request functions set here are callable members. GetOccasionData captures this, so the
// object must keep its address and outlive requests that are still waiting for an answer.
MultiplayerCampaign::MultiplayerCampaign() {
    GetOccasionData = [this] {
        // Each request takes the next number when it is sent: if Asked is 4, this one carries 5.
        // Requests are repeated every few seconds and answers can overtake each other, so Keep is
        // given the number along with the data.
        return CampaignServer::Ask(Endpoints::GetOccasionData, WithGameID(), {}, WithoutSpinner)
            .Then(Engine::NoOwner, [this, question = ++occasionFilter.Asked](Models::OccasionData data) {
                CheckYears({data.PlayerOccasion});
                CheckPlayerIsListed(data.PlayerInfo);
                CheckNames(data.PlayerInfo);
                // Sorting comes before Keep, so that the stored copy and the returned one list the
                // players in the same order.
                PutFirst(data.PlayerInfo, MultiplayerManager::Instance()->Session.UserID);
                // This answer names its own campaign. If that one is no longer open, the caller
                // still gets the data, but LastOccasionData stays as it is.
                const bool isOpen = data.CampaignGameID == CampaignManager::Instance()->MultiplayerGameID;
                if (isOpen) occasionFilter.Keep(LastOccasionData, question, data);
                return data;
            });
    };
    OfferOnEstates = [](int occasion, const Models::LandAuctionBid& bids) {
        return CampaignServer::Ask(Endpoints::OfferOnEstates, WithGameID({{"occasion", std::to_string(occasion)}}),
                                   bids);
    };
    // The answer is still read as a StockAuctionOffer, then dropped, so callers only learn whether
    // the request succeeded.
    StockAuctionOffer = [](int occasion, int offer) {
        return CampaignServer::Ask(Endpoints::StockAuctionOffer, WithGameID({{"occasion", std::to_string(occasion)}}),
                                   {offer})
            .Then(Engine::NoOwner, [](const Models::StockAuctionOffer&) {});
    };
}

// The campaign's id is captured on sending and compared when the answer arrives, instead of being
// taken from the answer as in GetOccasionData. If Check throws, neither the stored status nor the
// looks change.
Engine::Promise<Models::CampaignStatus> MultiplayerCampaign::GetCampaignStatus() {
    return CampaignServer::Ask(Endpoints::GetCampaignStatus, WithGameID(), {}, WithoutSpinner)
        .Then(Engine::NoOwner,
              [this, question = ++statusFilter.Asked,
               game = CampaignManager::Instance()->MultiplayerGameID](const Models::CampaignStatus& status) {
                  Check(status);
                  const bool isOpen = game == CampaignManager::Instance()->MultiplayerGameID;
                  if (isOpen) statusFilter.Keep(LastCampaignStatus, question, status);
                  UpdateLooks(status);
                  return status;
              });
}

// The year is compared because UpdateOccasionRecaps appends the report to the save as it comes;
// another year's report would otherwise end up there.
Engine::Promise<Models::OccasionRecap> MultiplayerCampaign::GetOccasionRecap(int campaignID, int occasion) {
    return CampaignServer::Ask(Endpoints::GetOccasionRecap,
                               WithGameID(campaignID, {{"occasion", std::to_string(occasion)}}))
        .Then(Engine::NoOwner, [occasion](const Models::OccasionRecap& recap) {
            if (recap.Occasion != occasion) throw JsonError("the server has sent another year's report");
            return recap;
        });
}

Engine::Promise<Models::LevelInputConfig> MultiplayerCampaign::GetCurrentEstateLevelConfig() {
    return CampaignServer::Ask(Endpoints::GetCurrentEstateLevelConfig, WithGameID());
}

// Sends nothing: it reads the rules out of an answer that has already arrived, such as that of
// GetCurrentEstateLevelConfig.
LevelConfig MultiplayerCampaign::GetRules(const Models::LevelInputConfig& land) {
    return ReadLevelRules(land.LevelConfig);
}

Engine::Promise<Models::EstateReplay> MultiplayerCampaign::GetEstateReplay(int campaignID, int campaignPlayerID,
                                                                           int occasion) {
    return CampaignServer::Ask(Endpoints::GetEstateReplay,
                               WithGameID(campaignID, {{"occasion", std::to_string(occasion)},
                                                       {"playerid", std::to_string(campaignPlayerID)}}));
}

Engine::Promise<Models::EndGameStats> MultiplayerCampaign::GetEndgameStats(int campaignGameID) {
    return CampaignServer::Ask(Endpoints::GetEndgameStats, WithGameID(campaignGameID));
}

Engine::Promise<Models::GetLevelConfig> MultiplayerCampaign::GetLevelConfig(int id) {
    return CampaignServer::Ask(Endpoints::GetLevelConfig, {{"id", std::to_string(id)}});
}
Engine::Promise<Models::GetLevelConfig> MultiplayerCampaign::GetLevelConfig(const std::string& name, int version) {
    return CampaignServer::Ask(Endpoints::GetLevelConfigByName, {{"name", name}, {"version", std::to_string(version)}});
}

// ---- Decisions

Engine::Promise<> MultiplayerCampaign::SendLevel(int campaignGameID, const LevelProgressData& level,
                                                 const std::string& server) {
    // The values are matched by position, so their order must follow the fields of
    // SubmitGameModel. The commands are binary and travel as Base64 text, in which three bytes
    // take four characters.
    const Models::SubmitGameModel result{level.Score, ToBase64(level.Commands), level.FoundDiamond, level.FoundArtifact,
                                         level.ReplayVersion};
    // The year is the one stored with the level, not the campaign's present year, because a
    // finished level can wait for some time before its result is sent.
    return CampaignServer::AskAbout({campaignGameID, server, Endpoints::SubmitReplay.Name}, Endpoints::SubmitReplay,
                                    WithGameID(campaignGameID, {{"occasion", std::to_string(level.Occasion)}}), result);
}

// Asks through MultiplayerManager, since the campaign server's address is just what is being
// looked up. The address is remembered only if this campaign is open when the answer arrives, but
// is returned in either case, so that it can be passed on for another campaign.
Engine::Promise<std::string> MultiplayerCampaign::FindServer(int campaignGameID) {
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetGameServer, {{"gameid", std::to_string(campaignGameID)}}, {}, WithoutSpinner)
        .Then(Engine::NoOwner, [this, campaignGameID](const Models::GameServer& found) {
            if (campaignGameID == CampaignManager::Instance()->MultiplayerGameID) {
                CampaignServerUrl = found.ServerAddress;
            }
            return found.ServerAddress;
        });
}

// Fetches the status first, then requests the reports that the save lacks. The status itself is
// ignored here, because GetCampaignStatus has already stored it. If that first request fails, the
// failure reaches the caller.
Engine::Promise<> MultiplayerCampaign::UpdateOccasionRecaps() {
    const int game = CampaignManager::Instance()->MultiplayerGameID;
    return GetCampaignStatus().Then(Engine::NoOwner, [this, game](const Models::CampaignStatus&) {
        const auto* definition = CampaignManager::Instance()->Campaign();
        if (game != CampaignManager::Instance()->MultiplayerGameID || !definition) return Engine::Promise<>::Resolved();
        std::vector<Engine::Promise<>> missing;
        // In the end game, each year knocks out a player.
        const int last = std::min(GetRecapOccasion(), definition->GetMaxOccasions() + definition->NumPlayers);
        // Years count from 1. With 20 regular years and 4 players, no year after 24 is requested,
        // whatever GetRecapOccasion returns; if it returns 0, nothing is requested.
        for (int occasion = 1; occasion <= last; ++occasion) {
            if (FindRecap(occasion)) continue;
            // The requests run side by side, so reports are appended in the order of their
            // arrival. Look them up with FindRecap and don't take the position in the list for the
            // year.
            missing.push_back(
                GetOccasionRecap(game, occasion)
                    .Then(Engine::NoOwner,
                          [this, game, occasion](const Models::OccasionRecap& recap) {
                              // Both conditions are tested again because time has passed. If two
                              // overlapping updates ask for year 3, the second answer finds the
                              // report present and adds no duplicate. The id must be compared
                              // before the save is accessed, which may by now belong to another
                              // campaign.
                              if (game != CampaignManager::Instance()->MultiplayerGameID || FindRecap(occasion)) return;
                              CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecaps.push_back(
                                  recap);
                          })
                    // If a recap can't be loaded, the others are shown without it, and it is requested again later.
                    .Catch(Engine::NoOwner, [occasion](const std::exception& error) {
                        Base::Log("MultiplayerCampaign")
                            .Info("The report of year {} can't be shown yet: {}", occasion, error.what());
                    }));
        }
        // Failed reports have already been caught one by one, so they don't make the combined
        // promise fail.
        return Engine::All(missing);
    });
}

// Takes the campaign and its server from the caller, as SendLevel does, so the campaign to leave
// needn't be the open one.
Engine::Promise<Models::LeaveGameResponse> MultiplayerCampaign::LeaveGame(int campaignGameID,
                                                                          const std::string& server) {
    return CampaignServer::AskAbout({campaignGameID, server, Endpoints::LeaveGame.Name}, Endpoints::LeaveGame,
                                    WithGameID(campaignGameID));
}
// The upgrade travels in the request's body, whereas the loan requests below put their amount into
// the parameter "units".
Engine::Promise<> MultiplayerCampaign::BuyUpgrade(const std::string& upgrade) {
    return CampaignServer::Ask(Endpoints::BuyUpgrade, WithGameID(), {upgrade});
}
Engine::Promise<> MultiplayerCampaign::LoanMoney(int loanAmount) {
    return CampaignServer::Ask(Endpoints::LoanMoney, WithGameID({{"units", std::to_string(loanAmount)}}));
}
Engine::Promise<> MultiplayerCampaign::PaybackLoan(int loanAmount) {
    return CampaignServer::Ask(Endpoints::PaybackLoan, WithGameID({{"units", std::to_string(loanAmount)}}));
}
Engine::Promise<> MultiplayerCampaign::TakeSaloonOffer(int offerID) {
    return CampaignServer::Ask(Endpoints::TakeSaloonOffer, WithGameID({{"offer", std::to_string(offerID)}}));
}

// ---- Auctions

Engine::Promise<Models::LandAuctionData> MultiplayerCampaign::GetLandAuctionState() {
    return CampaignServer::Ask(Endpoints::GetLandAuctionState, WithGameID());
}
// Names the year it asks about, unlike GetLandAuctionState and GetStockAuctionInfo, which send
// only the campaign's id.
Engine::Promise<Models::LandAuctionOffers> MultiplayerCampaign::GetLandAuctionOffer(int occasion) {
    return CampaignServer::Ask(Endpoints::GetLandAuctionOffer, WithGameID({{"occasion", std::to_string(occasion)}}));
}
Engine::Promise<Models::StockAuctionInfo> MultiplayerCampaign::GetStockAuctionInfo() {
    return CampaignServer::Ask(Endpoints::GetStockAuctionInfo, WithGameID());
}

}  // namespace Gushmere::Client
