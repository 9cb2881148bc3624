#pragma once
#include <string>

#include "client/screens/land/LandAuction.hpp"
#include "core/campaign/CampaignData.hpp"

// Checks that the town's announcements stay true: a tenant who was knocked out doesn't return, and a player who paid
// with a diamond for advice gets it.
struct Word {
    // Checks rules that every town must follow, for example that nobody can return after a bankruptcy. Must be called
    // whenever the town is visible. Returns a description of the broken rule, or an empty text.
    std::string Look(const Gushmere::Campaign::CampaignData& data, Gushmere::Client::TownScreen* screen) {
        const auto& player = data.Tenants.front();
        if (data.Occasion < year) *this = {};  // forgets everything if another campaign or an older save was opened
        std::string broken;
        if (isOut && player.Stocks > shares) broken = "a player who was knocked out bought shares";
        if (isOut && !data.PlayerLost()) broken = "a player who was knocked out is back in the game";
        isOut = data.PlayerLost();

        // If a diamond disappears without a payment, the player has spent it on advice about the best land.
        if (player.Diamonds < diamonds && player.Money() == money && year == data.Occasion) givenIn = year;
        if (player.Diamonds > diamonds && year == data.Occasion) givenIn = 0;
        auto* auction = dynamic_cast<Gushmere::Client::LandAuction*>(screen);
        const bool isMapLaid = auction && !auction->map->GetEstates().empty();
        if (givenIn > 0 && isMapLaid && !player.HasEstate() && !data.IsEndGame()) {
            if (!auction->BestLandIndicator->IsActive())
                broken = "the player paid a diamond for advice, but the best land isn't marked";
            givenIn = 0;
        }
        year = data.Occasion;
        shares = player.Stocks;
        diamonds = player.Diamonds;
        money = player.Money();
        return broken;
    }

    // Forgets that the player was knocked out. Must be called after the game was killed, because the last year may not
    // have been saved.
    void ForgetKnockout() { isOut = false; }

private:
    int year = 0, shares = 0, diamonds = 0, money = 0, givenIn = 0;
    bool isOut = false;
};
