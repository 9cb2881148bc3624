#pragma once
#include <algorithm>
#include <string>

#include "client/saves/SavefileHelper.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "tests/client/TownGame.hpp"

// A game in which the land auction is open.
struct AuctionGame : TownGame {
    using TownGame::TownGame;
    Gushmere::Client::LandAuction& OpenAuction() {
        OpenTown();
        Screen = dynamic_cast<Gushmere::Client::LandAuction&>(Street().OpenScreen("screens/land_auction"));
        Hand.Wait(1);
        return *Screen;
    }
    // Begins a later year in which every tenant has `money`.
    void BeginYear(int occasion, int money) {
        Data().Occasion = occasion;
        for (auto& tenant : Data().Tenants) tenant.SetMoney(money);
    }
    bool IsShown(const char* id) {
        const Engine::Node* node = Screen ? Screen->GetNode().Find(id) : nullptr;
        return node && node->IsActiveInScene();
    }
    void Click(const std::string& id) {
        Hand.Click(id);
        Hand.Wait(1);
    }
    // Waits until the mayor has finished, and returns to town.
    void Return() {
        for (int i = 0; i < 20 && !IsShown("scroll/returnButton"); ++i) Hand.Wait(0.5f);
        Hand.Wait(1);
        Click("returnButton");
    }
    void ClickEstate(const Gushmere::Campaign::Estate& estate) {
        Hand.Click(Screen->map->Find(estate)->GetNode().GetPixelPosition());
        Hand.Step(2);
    }
    Gushmere::Campaign::Estate& FindFreeEstate() {
        return *std::ranges::find_if(Data().Estates, [&](const auto& estate) {
            return !estate.Played() && estate.Price == 0 && estate.Province == Data().CurrentProvince();
        });
    }
    // Bids for any available land at any price until the auction ends. Returns the number of bids.
    int BidUntilItEnds() {
        int bids = 0;
        for (int i = 0; i < 200 && !IsShown("scroll/returnButton"); ++i) {
            if (IsShown("confirmationPopup/yesButton")) {
                Click("confirmationPopup/yesButton");
                ++bids;
            } else if (!Player().HasEstate()) {
                ClickEstate(FindFreeEstate());
            }
            Hand.Wait(0.5f);
        }
        Hand.Wait(1);  // waits until the scroll has opened
        return bids;
    }
    Engine::Handle<Gushmere::Client::LandAuction> Screen;
};
