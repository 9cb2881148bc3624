#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

// An announcement in an online town. It is derived from the server's last two answers and from the save, which records
// earlier announcements.
struct TownNews {
    BuildingType Speaker{};
    std::string Text;
    std::optional<Due> Then{};  // the screen to open after the message
    // The subject of the message: a player who left or went bankrupt, or a topic. The save records it once the player
    // has heard the message. If a topic has several messages, only the last one sets these fields.
    std::optional<int> Leaver{}, Bankrupt{};
    std::string Topic{};
};

// Returns whether the server's two latest answers describe the same seats and year. Otherwise the year's data must be
// requested again.
bool AreAnswersOfSameYear(const MultiplayerCampaign& online);
// Waits a moment for missing names of players whom the announcements may mention. This includes players who have left.
Engine::Routine WaitForNames(const Engine::SceneClock& clock);

// Returns the announcements that the player hasn't heard yet. After the end of the game, only players who took part
// until the end get any.
std::vector<TownNews> CollectNews(const OnlineTown& town);
// Records that the player has heard the message completely.
void RecordAsHeard(const OnlineTown& town, const TownNews& news);
// Returns the announcement of the result, for a player who enters a town in which somebody has already won.
TownNews MakeEndNews(const OnlineTown& town);

}  // namespace Gushmere::Client
