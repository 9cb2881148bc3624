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

// The open online campaign as its server last described it, and what follows from that. The server decides; we read.
class MultiplayerCampaign : public Singleton<MultiplayerCampaign> {
public:
    using PlayerStatus = Multiplayer::Models::PlayerStatus;
    using PlayerInfo = Multiplayer::Models::PlayerInfo;

    std::optional<Multiplayer::Models::CampaignStatus> LastCampaignStatus;
    std::optional<Multiplayer::Models::OccasionData> LastOccasionData;
    Multiplayer::Models::QueueType QueueType{};
    std::map<int, std::string> UserNameMap;  // by their IDs
    std::string CampaignServerUrl;           // that plays the game
    bool HasToldOfLostSeat = false;          // the board needn't say it again

    // To be shown in any text: as the player wrote it, or the name of the tenant that the game plays. One that isn't
    // known yet is asked for, and is "..." until NamesCame.
    std::string GetUserName(const PlayerInfo& info) const;
    Engine::Promise<std::string> FindUserNameForUser(int userID);
    Base::Event<MultiplayerCampaign, int> NamesCame;  // whose

    // The logged-in user's; null before the server has answered.
    const PlayerStatus* CurrentPlayerStatus() const;
    const PlayerInfo* CurrentPlayerInfo() const;
    std::vector<PlayerStatus> ActivePlayers() const;  // those still in
    bool HasFreeSeat() const;                         // that somebody may take, or else a machine

    bool PlayerKnockedOut() const;
    int NumRemainingPlayers() const;
    // Null while the game goes on. Its last player has won, however little he owns.
    const PlayerInfo* FindWinner() const;
    bool PlayerWon() const;
    bool RivalWon() const;
    bool PlayerLost() const { return PlayerKnockedOut() || RivalWon(); }

    // The occasion that the town shows. Who is out watches the others.
    int DisplayOccasion() const;
    bool IsEndgame() const;
    bool OfferedLand() const;         // for the current occasion
    bool PlayerMadeStockBid() const;  // the same
    // Of that occasion, by the status' field that counts it: time ran out, and somebody has bid for him.
    bool IsAuctionOver(int occasion, int32_t PlayerStatus::*latest) const;

    // The latest occasion that all who are still in have finished.
    static int MaxRecapOccasion(const std::vector<PlayerStatus>& players);
    int GetEndgameStockAuctionRecapOccasion() const;  // where only stocks are left to tell of
    int GetRecapOccasion() const;                     // whichever of the two holds now

    // What the server has told of a finished year; null if nothing yet.
    const Multiplayer::Models::OccasionRecap* FindRecap(int occasion) const;
    // Who took part in it to the end, the auctions after it included.
    std::vector<PlayerInfo> GetPlayersOfRecap(int occasion) const;

    // Puts what the server has last said into the campaign that the town shows.
    void UpdateOccasionData(Campaign::CampaignData& data) const;
    void UpdateRivalTenants(Campaign::CampaignData& data) const;  // only these
    // Asks how far all are, and for the recaps that the save of this game lacks.
    Engine::Promise<> UpdateOccasionRecaps();

    // Hands in a sealed offer for the stocks of the occasion that the player sees: the next auction may have begun
    // since, and it isn't for that. It is held back from his money once the server has it.
    Engine::Promise<> OfferForStocks(int occasion, int offer);
    // The same for its land; only the highest is held back.
    Engine::Promise<> OfferForLand(int occasion, std::vector<Campaign::DesiredBid> bids);

    // --- Questions and decisions, to the server that plays the open campaign. One that fails takes the player to the
    // online menu: whoever asks only says what else is to be done.
    template <class T = void>
    using Answer = Engine::Promise<T>;
    Answer<Multiplayer::Models::CampaignStatus> GetCampaignStatus();  // kept as LastCampaignStatus
    // Kept as LastOccasionData, the player first. Tests put answers of their own here, and below.
    std::function<Answer<Multiplayer::Models::OccasionData>()> GetOccasionData;
    Answer<Multiplayer::Models::OccasionRecap> GetOccasionRecap(int campaignID, int occasion);
    Answer<Multiplayer::Models::LevelInputConfig> GetCurrentEstateLevelConfig();     // of the land to be played now
    static LevelConfig GetRules(const Multiplayer::Models::LevelInputConfig& land);  // of that land
    Answer<Multiplayer::Models::EstateReplay> GetEstateReplay(int campaignID, int campaignPlayerID, int occasion);
    Answer<Multiplayer::Models::EndGameStats> GetEndgameStats(int campaignGameID);
    Answer<Multiplayer::Models::GetLevelConfig> GetLevelConfig(int id);
    Answer<Multiplayer::Models::GetLevelConfig> GetLevelConfig(const std::string& name, int version);

    // Gives up the player's seat in any of his games.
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

    Base::Event<MultiplayerCampaign, int> RequestFailed;  // and nobody has handled it: the game's id
    // The player has bid, or a year of his is booked: others may have waited for it.
    Base::Event<MultiplayerCampaign, int> Moved;
    Base::Event<MultiplayerCampaign, int> BidRefused;  // what he has seen of the year isn't so

    // A game may move to another server: asked when that one says so, and when the player comes back to the game.
    Engine::Promise<std::string> FindServer(int campaignGameID);
    // Sends a finished level, once: client/app/WaitingResults.hpp sees to it that it arrives. Without a server it goes
    // to that of the open game.
    Engine::Promise<> SendLevel(int campaignGameID, const LevelProgressData& level, const std::string& server = "");

    // Opens a game of the player's: his town, or the level that he left. Names are those of its players, by their IDs.
    // client/mpcampaign does it.
    std::function<Answer<>(int campaignID, const std::string& campaignServerUrl,
                           Multiplayer::Models::QueueType queueType, const std::map<int, std::string>& userNameMap)>
        LoadCampaign;

    MultiplayerCampaign();

private:
    // Answers overtake each other: what was asked before the last news tells nothing new.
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
    void WantName(int userID);
    std::map<int, Engine::Promise<std::string>> namesUnderWay;  // by their users
    // Once the server has the offer; nothing if another game was opened meanwhile.
    Engine::Promise<> Book(const Engine::Promise<>& sent, int occasion, int money, int32_t PlayerStatus::*latest);
};

}  // namespace Gushmere::Client
