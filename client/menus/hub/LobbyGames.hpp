#pragma once
#include <array>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "client/saves/SaveRecords.hpp"
#include "core/multiplayer/MatchMessages.hpp"

// What hangs on the lobby's board: all of a player's online games, the most urgent first. Plain: it knows no widget.
namespace Gushmere::Client {

namespace Models = Multiplayer::Models;

struct LobbyNote {
    // The order on the board.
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
        int Rank = 0;  // from 1, once the player has seen the result
        bool IsMachine = false;
        std::string LeftBy{};  // whose seat the machine has taken
        bool operator==(const Seat&) const = default;
    };
    using Invite = Models::RoomInvitesResponse::LobbyInfo;

    Priority Urgency{};
    DateTime Time{};         // the later, the higher
    std::string Province{};  // whose picture it bears
    DateTime Deadline{DateTime::MaxTicks};
    bool IsPrivate = false;
    int OwnRank = 0, Turn = 0, Money = 0, Stocks = 0;
    bool HasPlayed = false, HasLost = false, IsOwnInvite = false;
    bool IsUnsent = false;   // played, but the server hasn't heard of it
    bool IsDamaged = false;  // on its server, whose host may repair it
    std::vector<Seat> Others{};
    std::variant<Invite, Models::ActiveCampaign, Models::SingleGameInfo> Game{};

    bool NeedsPlayer() const { return Urgency <= Priority::SingleGameWithAction; }
    bool IsFinished() const;
    bool IsSingleGame() const { return std::holds_alternative<Models::SingleGameInfo>(Game); }
    bool IsCampaign() const { return std::holds_alternative<Models::ActiveCampaign>(Game); }
    bool IsInvite() const { return std::holds_alternative<Invite>(Game); }
};

std::string GetProvince(const LobbyNote::Invite& invite);  // as whoever invites has seen it

struct LobbyFilter {
    bool Ready = false, Waiting = false, Finished = false;  // none: all
    bool IsOn() const { return Ready || Waiting || Finished; }
};

class LobbyGames {
public:
    static constexpr int HideAfterDays = 7;
    // What is known of a campaign besides what the server lists.
    struct CampaignFacts {
        int MaxOccasions = 0;
        std::string Province;  // of the current occasion
    };

    int UserID = 0;
    std::string UserName;
    DateTime Now;
    LobbyFilter Filter;
    std::function<CampaignFacts(const Models::ActiveCampaign&)> FindFacts;  // may throw: that game is left out
    // Money earned in matches and campaigns' years whose server has yet to hear of it.
    std::map<int, int> KeptResults{}, KeptYears{};

    // All that is listed anew.
    void Show(const Models::RoomInvitesResponse& invites, const std::vector<Models::ActiveCampaign>& campaigns,
              const std::vector<Models::SingleGameInfo>& singleGames, const GlobalProgress& seen);

    std::vector<LobbyNote> Notes;
    int NumReady = 0, NumWaiting = 0, NumFinished = 0;

private:
    void AddInvite(const LobbyNote::Invite& invite, const std::set<int32_t>& hidden);
    void AddCampaign(const Models::ActiveCampaign& game, const GlobalProgress& seen);
    void AddSingleGame(const Models::SingleGameInfo& game, const GlobalProgress& seen);
    void Add(LobbyNote note, bool needsPlayer, bool isFinished, bool wasSeen);
};

// Results that were seen are forgotten with their games, once there are many.
void ForgetOldResults(GlobalProgress& seen, const std::vector<Models::ActiveCampaign>& all);
void ForgetOldResults(GlobalProgress& seen, const std::vector<Models::SingleGameInfo>& all);

}  // namespace Gushmere::Client
