#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

// What the people of an online town tell of its game. All of it follows from the server's last two answers and from
// what the save says has been told.
struct TownNews {
    BuildingType Speaker{};
    std::string Text;
    std::optional<Due> Then{};  // where he leads the player who has heard him
    // By which the save knows that it was heard: whom it is about, or its topic. What leads up to it has none.
    std::optional<int> Leaver{}, Bankrupt{};
    std::string Topic{};
};

// Whether both answers speak of the same seats and year. If not, the year's data is to be asked for again first.
bool AreInStep(const MultiplayerCampaign& online);
// Everybody whom the news may name, too, if he has left.
bool AreNamesKnown(const MultiplayerCampaign& online);

// What the player hasn't heard yet of a game that goes on, or of one in which he was there until its end.
std::vector<TownNews> CollectNews(const OnlineTown& town);
// He has heard it to the end, and isn't told again.
void KeepHeard(const OnlineTown& town, const TownNews& news);
// How it ended: for whoever comes to a town that is won.
TownNews TellEnd(const OnlineTown& town);

}  // namespace Gushmere::Client
