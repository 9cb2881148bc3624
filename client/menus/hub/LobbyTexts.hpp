#pragma once
#include <string>
#include <vector>

#include "client/menus/hub/LobbyGames.hpp"
#include "core/multiplayer/AccountMessages.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// All texts for the list of online games, its cards and questions.
namespace Gushmere::Client {

std::string GetHeadline(const LobbyNote& note);
std::string GetDetails(const LobbyNote& note);  // returns the line with details, such as the player's rank and money
// Returns the player's next action; empty if they are waiting for others.
std::string GetActionText(const LobbyNote& note);

const char* GetPinPicture(const LobbyNote& note);  // returns the picture for a campaign, a level or a private game
const char* GetSeatPicture(LobbyNote::SeatState state);
// Returns the text key of a player's tooltip.
std::string GetSeatTip(const LobbyNote& note, LobbyNote::SeatState state);
std::string GetRankTip(int rank);  // returns the key of a tip, such as "The winner"
std::string GetSeatName(const LobbyNote::Seat& seat);
std::string GetBotName(const std::string& name);  // returns an AI's name in the player's language

std::string GetCampaignTitle(const std::string& name);  // returns the campaign's name with its number of years
std::string FormatInvite(const LobbyNote::Invite& invite);

// A line on the card that shows the settings of a game.
struct GameFact {
    const char* Picture;
    std::string Text;
    bool operator==(const GameFact& other) const { return Text == other.Text; }
};
std::vector<GameFact> DescribeCampaign(const Models::MpCampaignSettings& settings,
                                       const char* timerKey = "campaign_info_turn_timer");
std::vector<GameFact> DescribeLand(const Models::MakePrivateSingleGame& land);
std::vector<GameFact> DescribeInvite(const LobbyNote::Invite& invite,
                                     const char* timerKey = "campaign_info_turn_timer");
std::vector<GameFact> DescribeLand(const Models::SingleGameLevelInfo& land);

// Describes the penalty after leaving a game; empty if there is none.
std::string DescribeLeavePenalty(const Models::GetAmountOfGamesLeft& left, DateTime now);
// Returns the message for players who are temporarily excluded because they have left too many games. Returns an empty
// text if the server's answer has another meaning.
std::string DescribeBan(const std::string& answer, DateTime now);

}  // namespace Gushmere::Client
