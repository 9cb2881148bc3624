#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "client/saves/SaveRecords.hpp"
#include "core/multiplayer/MatchMessages.hpp"

// The model for the list of a player's online games, the most urgent first. Doesn't depend on any widgets.
namespace Gushmere::Client {

namespace Models = Multiplayer::Models;

struct LobbyNote {
    // The kinds of entries, in the order in which the list shows them.
    enum class Priority {
        GameInvite,
        GameWithAction,
        SingleGameWithAction,
        IdleGame,
        SingleIdleGame,
        AcceptedInvite,
        AbortedPrivateGame,
        FinishedGame,
        SingleFinishedGame
    };
    enum class SeatState { Open, Playing, Bidding, Done, Bot, Declined };
    struct Seat {
        std::string Name;
        SeatState State = SeatState::Open;
        int Rank = 0;  // the player's rank from 1; only set if they have already seen the result
        bool IsPlayedByBot = false;
        std::string LeftBy{};  // the name of the player whom an AI has replaced
        bool operator==(const Seat&) const = default;
    };
    using Invite = Models::RoomInvitesResponse::LobbyInfo;

    Priority Urgency{};
    DateTime Time{};         // among equally urgent entries, the latest comes first
    std::string Province{};  // determines the entry's picture
    DateTime Deadline{DateTime::MaxTicks};
    DateTime SeatsFilled{};  // when AIs take the free seats, if the server has said so
    bool IsPrivate = false;
    int OwnRank = 0, Turn = 0, Money = 0, Stocks = 0;
    bool HasPlayed = false, HasLost = false;
    bool IsOwnInvite = false, HasAccepted = false;  // only set for invitations
    bool IsNotSentYet = false;                      // whether the result hasn't reached the server yet
    bool IsDamaged = false;                         // whether the server can't read the game; the host may repair it
    std::vector<Seat> Others{};
    std::variant<Invite, Models::ActiveCampaign, Models::SingleGameInfo> Game{};

    bool NeedsPlayer() const { return Urgency <= Priority::SingleGameWithAction; }
    bool IsFinished() const;
    bool IsSingleGame() const { return std::holds_alternative<Models::SingleGameInfo>(Game); }
    bool IsCampaign() const { return std::holds_alternative<Models::ActiveCampaign>(Game); }
    bool IsInvite() const { return std::holds_alternative<Invite>(Game); }
};

// Returns the province in the invitation's picture. It is the same for host and guest.
std::string GetProvince(const LobbyNote::Invite& invite);

struct LobbyFilter {
    bool Ready = false, Waiting = false, Finished = false;  // filters for the list; if none is set, all games are shown
    bool IsOn() const { return Ready || Waiting || Finished; }
};

class LobbyGames {
public:
    static constexpr int HideAfterDays = 7;
    // Additional data about a campaign, which the server's list of campaigns doesn't contain.
    struct CampaignFacts {
        int MaxOccasions = 0;
        std::string Province;  // the province of the current year
    };

    int UserID = 0;
    std::string UserName;
    DateTime Now;
    LobbyFilter Filter;
    // The layout for phones leaves out campaigns that are older than HideAfterDays, or shows only them.
    bool isPcMenu = true, showExpiredGamesOnly = false;  // isPcMenu is false in other editions
    // Returns data about a campaign. If it throws, the campaign isn't listed.
    std::function<CampaignFacts(const Models::ActiveCampaign&)> FindFacts;
    // Earnings from matches and campaign years that haven't been sent to their server yet.
    std::map<int, int> UnsentResults{}, UnsentYears{};

    // Fills the list with the player's invitations and games.
    void Show(const Models::RoomInvitesResponse& invites, const std::vector<Models::ActiveCampaign>& campaigns,
              const std::vector<Models::SingleGameInfo>& singleGames, const GlobalProgress& seen);

    std::vector<LobbyNote> Notes;
    int NumReady = 0, NumWaiting = 0, NumFinished = 0;

private:
    std::string lastTrouble;  // why a campaign was missing from the last list
    void AddInvite(const LobbyNote::Invite& invite, const std::set<int32_t>& hidden);
    void AddCampaign(const Models::ActiveCampaign& game, const GlobalProgress& seen);
    void AddSingleGame(const Models::SingleGameInfo& game, const GlobalProgress& seen);
    void Add(LobbyNote note, bool needsPlayer, bool isFinished, bool wasSeen);
};

// If `seen` contains many results, removes those of games that no longer exist.
void RemoveOldResults(GlobalProgress& seen, const std::vector<Models::ActiveCampaign>& all);
void RemoveOldResults(GlobalProgress& seen, const std::vector<Models::SingleGameInfo>& all);

}  // namespace Gushmere::Client
