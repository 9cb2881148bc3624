#pragma once
#include <string>
#include <vector>

#include "client/menus/hub/LobbyGames.hpp"
#include "core/multiplayer/AccountMessages.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// What the lobby's notes, cards and questions say.
namespace Gushmere::Client {

std::string GetHeadline(const LobbyNote& note);
std::string GetDetails(const LobbyNote& note);     // how the player stands; empty if he doesn't yet
std::string GetActionText(const LobbyNote& note);  // what he can do now; empty if he waits for others

const char* GetPinPicture(const LobbyNote& note);  // a campaign's, a level's, or that of a private game
const char* GetSeatPicture(LobbyNote::SeatState state);
std::string GetSeatTip(const LobbyNote& note, LobbyNote::SeatState state);  // a text's key
std::string GetSeatName(const LobbyNote::Seat& seat);
std::string GetMachineName(const std::string& name);  // in the player's language

std::string NameCampaign(const std::string& name);  // with its length
std::string NameInvite(const LobbyNote::Invite& invite);

// What whoever is asked to play wants to know.
struct GameFact {
    const char* Picture;
    std::string Text;
    bool operator==(const GameFact& other) const { return Text == other.Text; }
};
std::vector<GameFact> DescribeCampaign(const Models::MpCampaignSettings& settings);
std::vector<GameFact> DescribeLand(const Models::MakePrivateSingleGame& land);
std::vector<GameFact> DescribeInvite(const LobbyNote::Invite& invite);
std::vector<GameFact> DescribeLand(const Models::SingleGameLevelInfo& land);

// After a game was left; empty where that has no consequences.
std::string DescribeLeavePenalty(const Models::GetAmountOfGamesLeft& left, DateTime now);
// Some servers find no games for a while for who has left too many. Empty if their answer says something else.
std::string DescribeBan(const std::string& answer, DateTime now);

}  // namespace Gushmere::Client
