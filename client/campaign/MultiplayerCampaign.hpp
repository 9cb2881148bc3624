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
#include "engine/text/Label.hpp"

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
    std::map<int, std::string> UserNameMap;  // the users' names, by user id
    std::string CampaignServerUrl;           // address of the server that runs the campaign
    bool HasAnnouncedLostSeat = false;       // whether the player already knows that an AI has taken their seat

    // Returns a player's name for use in any text: the name of the user, or of the character that an AI plays. If a
    // user's name isn't known yet, requests it and returns "..." until NameLoaded is raised.
    std::string GetUserName(const PlayerInfo& info) const;
    Engine::Promise<std::string> FindUserNameForUser(int userID);
    Base::Event<MultiplayerCampaign, int> NameLoaded;  // raised with the user's id when the name has arrived

    // Returns the text with this key, which tells players that AIs will take the free seats. If the server has said
    // when, returns the text with the ending "_minutes".
    static std::string DescribeFreeSeats(const std::string& key, DateTime filled);

    // Returns the status of the user who is logged in, or null if the server hasn't answered yet.
    const PlayerStatus* CurrentPlayerStatus() const;
    const PlayerInfo* CurrentPlayerInfo() const;
    std::vector<PlayerStatus> ActivePlayers() const;  // returns the players who weren't knocked out and haven't left
    bool HasFreeSeat() const;                         // whether another user or an AI can take a seat

    bool PlayerKnockedOut() const;
    int NumRemainingPlayers() const;
    // Returns the winner, or null while the game is running. The last remaining player wins, however few shares they
    // own.
    const PlayerInfo* FindWinner() const;
    bool PlayerWon() const;
    bool RivalWon() const;
    bool PlayerLost() const { return PlayerKnockedOut() || RivalWon(); }

    // Returns the year that the town shows. For players who were knocked out, it follows the progress of the others.
    int DisplayOccasion() const;
    bool IsEndgame() const;
    // Return whether the player has bid in this year's auctions for land and shares.
    bool OfferedLand() const { return HasBid(&PlayerStatus::LatestLandOccasion); }
    bool PlayerMadeStockBid() const { return HasBid(&PlayerStatus::LatestStockOccasion); }
    // Returns whether an auction is over for the player. `latest` is the field of PlayerStatus with the last year in
    // which the player took part in this kind of auction.
    bool IsAuctionOver(int occasion, int32_t PlayerStatus::*latest) const;

    // Returns the latest year that all remaining players have finished.
    static int MaxRecapOccasion(const std::vector<PlayerStatus>& players);
    int GetEndgameStockAuctionRecapOccasion() const;  // the latest year whose recap consists only of a share auction
    int GetRecapOccasion() const;                     // returns the latest year with a recap, in the end game as well

    // Returns the server's data about a finished year, or null if it hasn't arrived yet.
    const Multiplayer::Models::OccasionRecap* FindRecap(int occasion) const;
    // Returns the players who took part until the end of the year, including its auctions.
    std::vector<PlayerInfo> GetPlayersOfRecap(int occasion) const;

    // Updates the town's campaign data with the server's latest answer.
    void UpdateOccasionData(Campaign::CampaignData& data) const;
    void UpdateRivalTenants(Campaign::CampaignData& data) const;
    // Requests the state of all players, and the recaps that are missing in the save.
    Engine::Promise<> UpdateOccasionRecaps();

    // Sends a sealed bid for the shares that are auctioned in this year. The bid never counts for a later auction. Once
    // the server has accepted it, the amount is reserved from the player's money.
    Engine::Promise<> SendStockBid(int occasion, int offer);
    // Sends sealed bids for land to the server. Only the highest bid is reserved from the player's money.
    Engine::Promise<> SendLandBids(int occasion, std::vector<Campaign::DesiredBid> bids);

    // --- Requests to the server that plays the open campaign. If a request fails and the caller doesn't handle it, the
    // player returns to the online menu.
    template <class T = void>
    using Answer = Engine::Promise<T>;
    Answer<Multiplayer::Models::CampaignStatus> GetCampaignStatus();  // stores the answer in LastCampaignStatus
    // Requests the data of the current year and stores it in LastOccasionData, with the player first. Tests can replace
    // the members that are a std::function.
    std::function<Answer<Multiplayer::Models::OccasionData>()> GetOccasionData;
    Answer<Multiplayer::Models::OccasionRecap> GetOccasionRecap(int campaignID, int occasion);
    // Requests the land that the player plays next.
    Answer<Multiplayer::Models::LevelInputConfig> GetCurrentEstateLevelConfig();
    static LevelConfig GetRules(const Multiplayer::Models::LevelInputConfig& land);  // returns the rules for that land
    Answer<Multiplayer::Models::EstateReplay> GetEstateReplay(int campaignID, int campaignPlayerID, int occasion);
    Answer<Multiplayer::Models::EndGameStats> GetEndgameStats(int campaignGameID);
    Answer<Multiplayer::Models::GetLevelConfig> GetLevelConfig(int id);  // for other editions
    Answer<Multiplayer::Models::GetLevelConfig> GetLevelConfig(const std::string& name, int version);

    // Gives up the player's seat in any of their games, even one that isn't open.
    Answer<Multiplayer::Models::LeaveGameResponse> LeaveGame(int campaignGameID, const std::string& server);
    Answer<> BuyUpgrade(const std::string& upgrade);
    Answer<> LoanMoney(int loanAmount);
    Answer<> PaybackLoan(int loanAmount);
    Answer<> TakeSaloonOffer(int offerID);

    Answer<Multiplayer::Models::LandAuctionData> GetLandAuctionState();                // for other editions
    Answer<Multiplayer::Models::LandAuctionOffers> GetLandAuctionOffer(int occasion);  // for other editions
    std::function<Answer<>(int occasion, const Multiplayer::Models::LandAuctionBid&)> OfferOnEstates;
    Answer<Multiplayer::Models::StockAuctionInfo> GetStockAuctionInfo();  // for other editions
    std::function<Answer<>(int occasion, int offer)> StockAuctionOffer;

    // Raised with the game's id when a request has failed and the caller hasn't handled the error.
    Base::Event<MultiplayerCampaign, int> RequestFailed;
    // Raised when the player has made a bid or finished a year, because other players may have been waiting for that.
    Base::Event<MultiplayerCampaign, int> Moved;
    // Raised if a bid is invalid because the displayed state was outdated.
    Base::Event<MultiplayerCampaign, int> BidRefused;

    // Returns the address of the server that plays the game. Called when the former server reports that the game has
    // moved, and when the player returns to the game.
    Engine::Promise<std::string> FindServer(int campaignGameID);
    // Sends a finished level once; client/app/WaitingResults.hpp repeats failed attempts.
    Engine::Promise<> SendLevel(int campaignGameID, const LevelProgressData& level, const std::string& server);

    // Opens one of the player's games, in town or in an unfinished level. `userNameMap` contains the names of its
    // players, by id. The function is set by client/mpcampaign.
    std::function<Answer<>(int campaignID, const std::string& campaignServerUrl,
                           Multiplayer::Models::QueueType queueType, const std::map<int, std::string>& userNameMap)>
        LoadCampaign;

    MultiplayerCampaign();

private:
    // Ignores outdated answers: if answers arrive in a different order than their requests, the answer to the latest
    // request is kept.
    struct AnswerFilter {
        int Asked = 0, Newest = 0;
        template <class Kept, class Answer>
        void Keep(Kept& last, int question, const Answer& answer) {
            if (question < Newest) return;
            Newest = question;
            last = answer;
        }
    };
    AnswerFilter statusFilter, occasionFilter;
    bool HasBid(int32_t PlayerStatus::*latest) const;
    void RequestName(int userID);
    void UpdateLooks(const Multiplayer::Models::CampaignStatus& status);
    // The requests for names by user id. Failed ones are kept for a while.
    std::map<int, Engine::Promise<std::string>> nameRequests;
    // Reserves the money for a bid when the server has accepted it. Does nothing if another game was opened in the
    // meantime.
    Engine::Promise<> Book(const Engine::Promise<>& sent, int occasion, int money, int32_t PlayerStatus::*latest);
};

// Shows a player's name in the label, also if the name only arrives later.
void FollowName(Engine::Component& owner, const MultiplayerCampaign::PlayerInfo& info, Engine::Label& label);

}  // namespace Gushmere::Client
