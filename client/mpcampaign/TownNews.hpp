#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

// News that people in an online town announce. It is derived from the server's last two answers and from the save,
// which records what was already announced.
struct TownNews {
    BuildingType Speaker{};
    std::string Text;
    std::optional<Due> Then{};  // the screen to open after the message
    // What to record when the message was heard: the player that it is about, or its topic. Empty for messages before
    // the last one of a topic.
    std::optional<int> Leaver{}, Bankrupt{};
    std::string Topic{};
};

// Returns whether both answers describe the same seats and year. Otherwise the year's data must be requested again.
bool DescribeSameYear(const MultiplayerCampaign& online);
// Returns whether the names of all players are known whom the news may mention, including those who have left.
bool AreNamesKnown(const MultiplayerCampaign& online);

// Returns the news that the player hasn't heard yet. After the end of the game, only players who took part until then
// get news.
std::vector<TownNews> CollectNews(const OnlineTown& town);
// Records that the player has heard the message completely.
void RecordAsHeard(const OnlineTown& town, const TownNews& news);
// Returns the result, for a player who enters a town in which somebody has already won.
TownNews TellEnd(const OnlineTown& town);

}  // namespace Gushmere::Client
