#pragma once
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/screens/TownScreen.hpp"

namespace Gushmere::Client {

// Base class for all share auctions.
class StockRoom : public TownScreen {
public:
    std::string_view GetTune() const override { return "music/going_once"; }

protected:
    // Returns the seed for the rivals' bids. It depends only on the year, so restarting the game doesn't change them.
    int GetSeed() const;
    void UpdateFriendStatus();  // tells the player's friends that the player is at a share auction
    void BeginSale();           // starts the auction, which pauses while the player uses another program
    void RecordSale();          // records the result before it is shown, so that a crash causes no loss
    void AnimateWinner(const Campaign::TenantData& winner, float soundDelay = 0);
    // Shows the exit after a short delay. It appears where the player has just clicked to bid, so they could press it
    // by mistake.
    Engine::Routine ShowExit(std::vector<Engine::Handle<Engine::Node>> ways);

private:
    TimeManager::Pause away;
};

}  // namespace Gushmere::Client
