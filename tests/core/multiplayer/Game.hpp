#pragma once
#include <functional>

#include "core/level/Level.hpp"
#include "core/multiplayer/MpCampaign.hpp"

// Online campaigns for tests. Their levels are played, not simulated.
namespace Gushmere::Testing {

// Returns the definition that the campaign tests use, with playable level rules.
Multiplayer::CampaignPtr OnlineDefinition();
// Returns one of the campaign definitions that are shipped with the game.
Multiplayer::CampaignPtr ReleasedDefinition(const std::string& name = "gushmere_mpmap");

// Creates a reproducible game with seats 11, 12, ... for the users 101, 102, ... and AIs for the rest.
Multiplayer::MpCampaign NewGame(int users, int seats = 4, Multiplayer::CampaignPtr definition = OnlineDefinition());

// Returns the warnings and errors that were logged since the last call of NewGame.
const std::vector<std::string>& Logged();

// Stores the game's record and reads it again, as a server does after every operation. Throws if anything was lost.
void Store(Multiplayer::MpCampaign& game);

void PlaySensibly(Level& level);

// Plays the level of the user's estate. Returns the message that the client sends afterwards.
Multiplayer::Models::SubmitGameModel PlayLevel(const Multiplayer::MpCampaign& game, int playerID,
                                               const std::function<void(Level&)>& play = PlaySensibly);

// Returns sealed bids for as many of the next year's estates as there are players.
std::vector<Multiplayer::MpEstateBid> BidsForLand(const Multiplayer::MpCampaign& game, int playerID, int bid = 2000);

// Computes a player's money from all recorded earnings, payments and reserved bids.
int64_t ComputeRecordedMoney(const Multiplayer::MpCampaign& game, const Multiplayer::MpPlayer& player);

}  // namespace Gushmere::Testing
