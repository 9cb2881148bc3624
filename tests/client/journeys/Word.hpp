#pragma once
#include <string>

#include "client/screens/land/LandAuction.hpp"
#include "core/campaign/CampaignData.hpp"

// What was said holds later, too, whatever happens meanwhile: whoever is out stays out, and what was given for
// something that comes later is remembered until it has come.
struct Word {
    // At each look at the town; answers which word is broken.
    std::string Look(const Gushmere::Campaign::CampaignData& data, Gushmere::Client::TownScreen* screen) {
        const auto& player = data.Tenants.front();
        if (data.Occasion < year) *this = {};  // another campaign, or what was never saved
        std::string broken;
        if (isOut && player.Stocks > shares) broken = "who is out buys shares";
        if (isOut && !data.PlayerLost()) broken = "who was out isn't any more";
        isOut = data.PlayerLost();

        // A diamond that isn't sold is given to who will show the best land.
        if (player.Diamonds < diamonds && player.Money() == money && year == data.Occasion) givenIn = year;
        if (player.Diamonds > diamonds && year == data.Occasion) givenIn = 0;
        auto* auction = dynamic_cast<Gushmere::Client::LandAuction*>(screen);
        const bool isMapLaid = auction && !auction->map->GetEstates().empty();
        if (givenIn > 0 && isMapLaid && !player.HasEstate() && !data.IsEndGame()) {
            if (!auction->BestLandIndicator->IsActive())
                broken = "nobody shows him the land that he gave a diamond for";
            givenIn = 0;
        }
        year = data.Occasion;
        shares = player.Stocks;
        diamonds = player.Diamonds;
        money = player.Money();
        return broken;
    }

    // The game was killed: what he saw last may not have come to the disk.
    void Doubt() { isOut = false; }

private:
    int year = 0, shares = 0, diamonds = 0, money = 0, givenIn = 0;
    bool isOut = false;
};
