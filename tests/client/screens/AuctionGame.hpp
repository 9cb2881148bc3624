#pragma once
#include <algorithm>
#include <string>

#include "client/screens/land/LandAuction.hpp"
#include "tests/client/TownGame.hpp"

// A game that stands before the mayor's map.
struct AuctionGame : TownGame {
    using TownGame::TownGame;
    Gushmere::Client::LandAuction& OpenAuction() {
        OpenTown();
        Screen = dynamic_cast<Gushmere::Client::LandAuction&>(Street().OpenScreen("screens/land_auction"));
        Hand.Wait(1);
        return *Screen;
    }
    bool IsShown(const char* id) {
        const Engine::Node* node = Screen->GetNode().Find(id);
        return node && node->IsActiveInScene();
    }
    void Click(const std::string& id) {
        Hand.Click(id);
        Hand.Wait(1);
    }
    void ClickEstate(const Gushmere::Campaign::Estate& estate) {
        Hand.Click(Screen->map->Find(estate)->GetNode().GetPixelPosition());
        Hand.Step(2);
    }
    // What somebody does who wants any land and doesn't mind the price. Answers how often he bid.
    int BidUntilItEnds() {
        int bids = 0;
        for (int i = 0; i < 200 && !IsShown("scroll/returnButton"); ++i) {
            if (IsShown("confirmationPopup/yesButton")) {
                Click("confirmationPopup/yesButton");
                ++bids;
            } else if (!Player().HasEstate()) {
                const auto free = std::ranges::find_if(Data().Estates, [&](const auto& estate) {
                    return !estate.Played() && estate.Price == 0 && estate.Province == Data().CurrentProvince();
                });
                ClickEstate(*free);
            }
            Hand.Wait(0.5f);
        }
        Hand.Wait(1);  // the scroll rolls down
        return bids;
    }
    Engine::Handle<Gushmere::Client::LandAuction> Screen;
};
