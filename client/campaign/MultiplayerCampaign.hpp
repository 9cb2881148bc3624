#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/PlayMessages.hpp"

namespace Gushmere::Campaign {
class CampaignData;
}

namespace Gushmere::Client {

// The open online campaign, as its server last described it, with functions that derive further information. Only the
// server can change the game.
class MultiplayerCampaign : public Singleton<MultiplayerCampaign> {
public:
    using PlayerStatus = Multiplayer::Models::PlayerStatus;
    using PlayerInfo = Multiplayer::Models::PlayerInfo;

    std::optional<Multiplayer::Models::CampaignStatus> LastCampaignStatus;
    std::optional<Multiplayer::Models::OccasionData> LastOccasionData;
    Multiplayer::Models::QueueType QueueType{};
    std::map<int, std::string> UserNameMap;  // by user id
    std::string CampaignServerUrl;           // the server that plays the game
    bool HasAnnouncedLostSeat = false;       // whether the player already knows that an AI has taken their seat

    // Returns a name that can be inserted into any text: the user's name, or that of the character that an AI plays.
    // Unknown names are requested, and "..." is returned until NamesCame is raised.
    std::string GetUserName(const PlayerInfo& info) const;
    Engine::Promise<std::string> FindUserNameForUser(int userID);
    Base::Event<MultiplayerCampaign, int> NamesCame;  // with the user's id

    // Returns the status of the user who is logged in, or null if the server hasn't answered yet.
    const PlayerStatus* CurrentPlayerStatus() const;
    const PlayerInfo* CurrentPlayerInfo() const;
    std::vector<PlayerStatus> ActivePlayers() const;  // without those who were knocked out or have left
    bool HasFreeSeat() const;                         // a seat that another user or an AI can take

    bool PlayerKnockedOut() const;
    int NumRemainingPlayers() const;
    // Returns null while the game is running. The last remaining player wins, however few shares they own.
    const PlayerInfo* FindWinner() const;
    bool PlayerWon() const;
    bool RivalWon() const;
    bool PlayerLost() const { return PlayerKnockedOut() || RivalWon(); }

    // Returns the occasion that the town shows. Players who were knocked out follow the progress of the others.
    int DisplayOccasion() const;
    bool IsEndgame() const;
    bool OfferedLand() const;         // whether the player has bid in the current occasion's land auction
    bool PlayerMadeStockBid() const;  // the same for the shares
    // Returns whether an auction is over for the player. `latest` is the field of the status that counts it. If time
    // has run out, the server has bid for the player.
    bool IsAuctionOver(int occasion, int32_t PlayerStatus::*latest) const;

    // Returns the latest occasion that all remaining players have finished.
    static int MaxRecapOccasion(const std::vector<PlayerStatus>& players);
    int GetEndgameStockAuctionRecapOccasion() const;  // the latest recap that consists only of a share auction
    int GetRecapOccasion() const;                     // whichever of the two holds now

    // Returns the server's data about a finished year, or null if it hasn't arrived yet.
    const Multiplayer::Models::OccasionRecap* FindRecap(int occasion) const;
    // Returns the players who took part until the end of the occasion, including its auctions.
    std::vector<PlayerInfo> GetPlayersOfRecap(int occasion) const;

    // Updates the campaign data that the town shows with the server's latest answer.
    void UpdateOccasionData(Campaign::CampaignData& data) const;
    void UpdateRivalTenants(Campaign::CampaignData& data) const;  // updates only the rivals
    // Requests the state of all players, and the recaps that are missing in the save.
    Engine::Promise<> UpdateOccasionRecaps();

    // Sends a sealed offer for the shares of the occasion that the player sees. If the next auction has begun in the
    // meantime, the offer doesn't count for that one. The amount is reserved from the player's money when the server
    // has accepted the offer.
    Engine::Promise<> OfferForStocks(int occasion, int offer);
    // The same for land. Only the highest bid is reserved.
    Engine::Promise<> OfferForLand(int occasion, std::vector<Campaign::DesiredBid> bids);

    // --- Requests to the server that plays the open campaign. If a request fails and the caller doesn't handle it, the
    // player returns to the online menu.
    template <class T = void>
    using Answer = Engine::Promise<T>;
    Answer<Multiplayer::Models::CampaignStatus> GetCampaignStatus();  // also stored in LastCampaignStatus
    // Also stored in LastOccasionData, with the player first. Tests can replace this function and those below.
    std::function<Answer<Multiplayer::Models::OccasionData>()> GetOccasionData;
    Answer<Multiplayer::Models::OccasionRecap> GetOccasionRecap(int campaignID, int occasion);
    // For the land that the player plays next.
    Answer<Multiplayer::Models::LevelInputConfig> GetCurrentEstateLevelConfig();
    static LevelConfig GetRules(const Multiplayer::Models::LevelInputConfig& land);  // for that land
    Answer<Multiplayer::Models::EstateReplay> GetEstateReplay(int campaignID, int campaignPlayerID, int occasion);
    Answer<Multiplayer::Models::EndGameStats> GetEndgameStats(int campaignGameID);
    Answer<Multiplayer::Models::GetLevelConfig> GetLevelConfig(int id);
    Answer<Multiplayer::Models::GetLevelConfig> GetLevelConfig(const std::string& name, int version);

    // Gives up the player's seat in any of their games.
    Answer<Multiplayer::Models::LeaveGameResponse> LeaveGame(int campaignGameID, const std::string& server);
    Answer<> BuyUpgrade(const std::string& upgrade);
    Answer<> LoanMoney(int loanAmount);
    Answer<> PaybackLoan(int loanAmount);
    Answer<> TakeSaloonOffer(int offerID);

    Answer<Multiplayer::Models::LandAuctionData> GetLandAuctionState();
    Answer<Multiplayer::Models::LandAuctionOffers> GetLandAuctionOffer(int occasion);
    std::function<Answer<>(int occasion, const Multiplayer::Models::LandAuctionBid&)> OfferOnEstates;
    Answer<Multiplayer::Models::StockAuctionInfo> GetStockAuctionInfo();
    std::function<Answer<>(int occasion, int offer)> StockAuctionOffer;

    Base::Event<MultiplayerCampaign, int> RequestFailed;  // a request failed and wasn't handled; with the game's id
    // The player has made a bid or finished a year, for which others may have been waiting.
    Base::Event<MultiplayerCampaign, int> Moved;
    Base::Event<MultiplayerCampaign, int> BidRefused;  // the bid isn't valid, so the displayed state was outdated

    // Returns the server that plays the game. Called when the former server says that the game has moved, and when the
    // player returns to the game.
    Engine::Promise<std::string> FindServer(int campaignGameID);
    // Sends a finished level, once: client/app/WaitingResults.hpp sees to it that it arrives. Without a server it goes
    // to that of the open game.
    Engine::Promise<> SendLevel(int campaignGameID, const LevelProgressData& level, const std::string& server = "");

    // Opens one of the player's games, in town or in an unfinished level. The names are those of its players, by id.
    // Set by client/mpcampaign.
    std::function<Answer<>(int campaignID, const std::string& campaignServerUrl,
                           Multiplayer::Models::QueueType queueType, const std::map<int, std::string>& userNameMap)>
        LoadCampaign;

    MultiplayerCampaign();

private:
    // Detects outdated answers: answers can arrive in a different order, and those to earlier requests must be ignored.
    struct News {
        int Asked = 0, Newest = 0;
        template <class Kept, class Answer>
        void Keep(Kept& last, int question, const Answer& answer) {
            if (question < Newest) return;
            Newest = question;
            last = answer;
        }
    };
    News statusNews, occasionNews;
    void RequestName(int userID);
    std::map<int, Engine::Promise<std::string>> namesUnderWay;  // by user id
    // Reserves the money when the server has accepted the offer, unless another game was opened in the meantime.
    Engine::Promise<> Book(const Engine::Promise<>& sent, int occasion, int money, int32_t PlayerStatus::*latest);
};

}  // namespace Gushmere::Client
