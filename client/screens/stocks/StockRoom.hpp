#pragma once
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/screens/TownScreen.hpp"

namespace Gushmere::Client {

// What the rooms have in common in which stocks are sold.
class StockRoom : public TownScreen {
public:
    std::string_view GetTune() const override { return "music/going_once"; }

protected:
    // Of the rivals' bids. It belongs to the year: who comes back after the game has ended meets the same.
    int GetSeed() const;
    void TellFriends();  // that he is at it
    void BeginSale();    // the same, and from now on it waits for a player who looks elsewhere
    void SettleSale();   // before anything shows it: a crash costs nobody anything
    void CheerFor(const Campaign::TenantData& winner);
    // The way out lies where the player has just bid: it comes once he has seen who won.
    Engine::Routine OfferWayOut(std::vector<Engine::Handle<Engine::Node>> ways);

private:
    TimeManager::Pause away;
};

}  // namespace Gushmere::Client
