#pragma once
#include <functional>

#include "core/level/Level.hpp"
#include "core/multiplayer/MpCampaign.hpp"

// Online campaigns for tests, with levels that are really played.
namespace Gushmere::Testing {

// The definition of the campaign tests, with the rules that people play.
Multiplayer::CampaignPtr OnlineDefinition();
// What people play online.
Multiplayer::CampaignPtr ReleasedDefinition(const std::string& name = "gushmere_mpmap");

// Seats 11, 12, ... for the users 101, 102, ...; the rest are bots. Reproducible.
Multiplayer::MpCampaign NewGame(int users, int seats = 4, Multiplayer::CampaignPtr definition = OnlineDefinition());

// Warnings and errors since the last new game.
const std::vector<std::string>& Logged();

// Stored and read again, as a server does after every operation. Throws where anything got lost.
void Store(Multiplayer::MpCampaign& game);

void PlaySoundly(Level& level);

// What the client sends after its user has played his estate's level so.
Multiplayer::Models::SubmitGameModel PlayLevel(const Multiplayer::MpCampaign& game, int playerID,
                                               const std::function<void(Level&)>& play = PlaySoundly);

// Sealed bids for as many of the next occasion's estates as there are players.
std::vector<Multiplayer::MpEstateBid> BidsForLand(const Multiplayer::MpCampaign& game, int playerID, int bid = 2000);

// What a player should have by everything that the record says he earned, paid, and has at stake.
int64_t MoneyByTheBooks(const Multiplayer::MpCampaign& game, const Multiplayer::MpPlayer& player);

}  // namespace Gushmere::Testing
