#pragma once
#include <string>
#include <vector>

#include "client/menus/hub/LobbyGames.hpp"
#include "core/multiplayer/AccountMessages.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// All texts for the list of online games, its cards and questions.
namespace Gushmere::Client {

std::string GetHeadline(const LobbyNote& note);
std::string GetDetails(const LobbyNote& note);     // the player's position; empty if there is none yet
std::string GetActionText(const LobbyNote& note);  // the next action; empty if the player is waiting for others

const char* GetPinPicture(const LobbyNote& note);  // for a campaign, a level or a private game
const char* GetSeatPicture(LobbyNote::SeatState state);
std::string GetSeatTip(const LobbyNote& note, LobbyNote::SeatState state);  // the key of a text
std::string GetSeatName(const LobbyNote::Seat& seat);
std::string GetMachineName(const std::string& name);  // in the player's language

std::string NameCampaign(const std::string& name);  // includes the number of years
std::string FormatInvite(const LobbyNote::Invite& invite);

// A line of the card with the settings of a game.
struct GameFact {
    const char* Picture;
    std::string Text;
    bool operator==(const GameFact& other) const { return Text == other.Text; }
};
std::vector<GameFact> DescribeCampaign(const Models::MpCampaignSettings& settings);
std::vector<GameFact> DescribeLand(const Models::MakePrivateSingleGame& land);
std::vector<GameFact> DescribeInvite(const LobbyNote::Invite& invite);
std::vector<GameFact> DescribeLand(const Models::SingleGameLevelInfo& land);

// Describes the penalty after leaving a game; empty if there is none.
std::string DescribeLeavePenalty(const Models::GetAmountOfGamesLeft& left, DateTime now);
// Some servers temporarily exclude players who have left too many games. Returns an empty text if the answer has
// another meaning.
std::string DescribeBan(const std::string& answer, DateTime now);

}  // namespace Gushmere::Client
