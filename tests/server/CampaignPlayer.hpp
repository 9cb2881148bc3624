#pragma once
#include <optional>

#include "core/multiplayer/MpCampaign.hpp"
#include "tests/server/TestServer.hpp"

namespace Gushmere::Testing {

// Plays an online campaign like a client, using only the information in the server's messages.
class CampaignPlayer {
public:
    explicit CampaignPlayer(const Player& player) : CampaignPlayer(player, player.Ask(Endpoints::FindRoom).GameID) {}
    CampaignPlayer(const Player& player, int game) : Player(player), Game({{"game", std::to_string(game)}}) {}

    // Performs the player's next action. Returns false if there is none, because other players aren't ready or the game
    // is over.
    bool Act();

    // Plays the player's current level. Returns nothing if there is no level to play yet.
    std::optional<Models::SubmitGameModel> PlayLevel(std::string_view style = "sound");
    std::vector<Campaign::DesiredBid> ChooseLand(int bid = 2000);
    Multiplayer::Parameters With(std::string name, int value) const;

    std::string_view Style = "sound";

    Testing::Player Player;
    const Multiplayer::Parameters Game;

private:
    Campaign::CampaignPtr GetDefinition();
    Campaign::CampaignPtr definition;
};

// Reads a campaign's record directly from the database.
Multiplayer::MpCampaign ReadCampaign(const TestServer& server, int game);
void CheckBooks(const Multiplayer::MpCampaign& campaign);

}  // namespace Gushmere::Testing
