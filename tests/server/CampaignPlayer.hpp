#pragma once
#include <optional>

#include "core/multiplayer/MpCampaign.hpp"
#include "tests/server/TestServer.hpp"

namespace Gushmere::Testing {

// Somebody who plays an online campaign as a client does: he knows what the server's messages tell him, and nothing
// else.
class CampaignPlayer {
public:
    explicit CampaignPlayer(const Player& player) : CampaignPlayer(player, player.Ask(Endpoints::FindRoom).GameID) {}
    CampaignPlayer(const Player& player, int game) : Player(player), Game({{"game", std::to_string(game)}}) {}

    // The next thing that this player can do. False while he waits for others or when all is over.
    bool Act();

    std::optional<Models::SubmitGameModel> PlayLevel(std::string_view style = "sound");  // none: nothing to play yet
    std::vector<Campaign::DesiredBid> ChooseLand(int bid = 2000);
    Multiplayer::Parameters With(std::string name, int value) const;

    std::string_view Style = "sound";

    Testing::Player Player;
    const Multiplayer::Parameters Game;

private:
    Campaign::CampaignPtr GetDefinition();
    Campaign::CampaignPtr definition;
};

// The campaign's record, straight from the database, and whether everybody's money agrees with it.
Multiplayer::MpCampaign ReadCampaign(const TestServer& server, int game);
void CheckBooks(const Multiplayer::MpCampaign& campaign);

}  // namespace Gushmere::Testing
