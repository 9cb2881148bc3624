#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/PlayMessages.hpp"

namespace Gushmere::Client {

// The open online campaign as its server last described it, and what follows from that. The server decides; we read.
class MultiplayerCampaign : public Singleton<MultiplayerCampaign> {
public:
    using PlayerStatus = Multiplayer::Models::PlayerStatus;
    using PlayerInfo = Multiplayer::Models::PlayerInfo;

    std::optional<Multiplayer::Models::CampaignStatus> LastCampaignStatus;
    std::optional<Multiplayer::Models::OccasionData> LastOccasionData;
    Multiplayer::Models::QueueType QueueType{};

    // The logged-in user's; null before the server has answered.
    const PlayerStatus* CurrentPlayerStatus() const;
    const PlayerInfo* CurrentPlayerInfo() const;
    std::vector<PlayerStatus> ActivePlayers() const;  // those still in

    bool PlayerKnockedOut() const;
    int NumRemainingPlayers() const;
    bool PlayerWon() const;
    bool RivalWon() const;
    bool PlayerLost() const { return PlayerKnockedOut() || RivalWon(); }
    bool AnyoneHoldsMajority() const;

    // The occasion that the town shows. Who is out watches the others.
    int DisplayOccasion() const;
    bool IsEndgame() const;
    bool OfferedLand() const;         // for the current occasion
    bool PlayerMadeStockBid() const;  // the same

    // The latest occasion that all who are still in have finished.
    static int MaxRecapOccasion(const std::vector<PlayerStatus>& players);
};

}  // namespace Gushmere::Client
