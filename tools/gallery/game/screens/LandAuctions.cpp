/*
 * Photographs the land auction in several campaigns and years, then an auction that was
 * interrupted, and the auction after a won campaign. The state is prepared by functions handed to
 * OpenTown, which change the campaign data. MarkEstatesPlayed is the base of them all: it gives
 * the earlier years a plausible past, and the others build on it. ShowAuction then clicks its way
 * through a running auction, with a shorter path for the first year.
 */
#include <algorithm>
#include <string>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere;

namespace {

// Marks the estates of all earlier years as played, by each tenant in turn.
void MarkEstatesPlayed(Campaign::CampaignData& data) {
    // Four estates for each earlier year, one per tenant. In the first year this is 0, and no
    // estate is marked.
    int left = 4 * (data.Occasion - 1);
    for (const Campaign::CampaignArea& area : data.Campaign->Areas) {
        for (Campaign::Estate& estate : data.Estates) {
            if (estate.Province != area.Province || left <= 0) continue;
            // The years come out in rising order. In year 10, `left` starts at 36: the first
            // estate gets 9 - 35 / 4 = 1 and the last 9 - 0 / 4 = 9. As later years overwrite
            // earlier ones, LastEstateID ends up as the tenant's most recent estate.
            estate.Occasion = data.Occasion - 1 - --left / 4;
            data.Tenants[static_cast<size_t>(left % 4)].LastEstateID = estate.ID;
        }
    }
    for (Campaign::TenantData& tenant : data.Tenants) tenant.SetMoney(40000);
}

void WinCampaign(Campaign::CampaignData& data) {
    MarkEstatesPlayed(data);
    // Compares addresses, not contents, so everyone except the active player's own entry is away.
    for (Campaign::TenantData& tenant : data.Tenants) tenant.Away = &tenant != &data.ActivePlayer();
    data.ActivePlayer().Stocks = 60;
}

void ShowAuction(Gallery::Stage& stage, const std::string& campaign, int occasion) {
    const std::string name = campaign + "-" + std::to_string(occasion);
    if (!stage.IsWanted(name)) return;
    // Without the confirmation, there would be no popup for the "question" picture and no
    // "noButton" to click.
    Client::Settings::LandAuctionConfirmation.Set(true);
    const auto& screen = dynamic_cast<Client::LandAuction&>(
        Gallery::OpenTown(stage, campaign, occasion, MarkEstatesPlayed).OpenScreen("screens/land_auction"));
    stage.Hand.Wait(3);
    stage.Save(name + "-welcome");
    stage.Hand.Click("startButton");
    stage.Hand.Wait(3);
    stage.Save(name + (occasion == 1 ? "-rival" : "-bids"));
    // The first year takes a path of its own: the three rivals' panels are confirmed one after
    // another, and the player gets an estate without choosing on the map.
    if (occasion == 1) {
        for (int rivals = 3; rivals > 0; --rivals) {
            stage.Hand.Click("guyPanel/okButton");
            stage.Hand.Wait(1);
        }
        stage.Hand.Wait(2);
        stage.Hand.Click("continueButton");
        stage.Hand.Wait(5);
        return stage.Save(name + "-given");
    }
    stage.Hand.Click("scroll/tab");
    stage.Hand.Wait(1);
    stage.Hand.Click("nextButton");
    stage.Hand.Wait(1);
    stage.Save(name + "-help");
    stage.Hand.Click("scroll/tab");
    stage.Hand.Wait(1);
    const auto& land = screen.map->GetEstates();
    // The first estate nobody has played. The campaign and year passed in must leave at least one.
    const auto free = std::ranges::find_if(land, [](const auto& one) { return !one->GetEstate()->Played(); });
    stage.Hand.Click((*free)->GetNode().GetPixelPosition());
    stage.Hand.Wait(1);
    stage.Save(name + "-question");
    // Declining keeps the estate free, so the same spot can be clicked again. Its price is then
    // raised to 60000, above the 40000 that MarkEstatesPlayed gave the player.
    stage.Hand.Click("confirmationPopup/noButton");
    stage.Hand.Wait(1);
    (*free)->GetEstate()->Price = 60000;
    stage.Hand.Click((*free)->GetNode().GetPixelPosition());
    stage.Hand.Wait(1);
    stage.Save(name + "-no_money");
}

// Creates an interrupted auction: two tenants have bid, and the player has left.
void InterruptAuction(Campaign::CampaignData& data) {
    MarkEstatesPlayed(data);
    Client::LandBidding bidding{.Occasion = data.Occasion};
    for (const Campaign::Estate& estate : data.Estates) {
        // Takes the first two estates of the current province that are still free.
        // MarkEstatesPlayed must have run before, or estates of past years would be taken.
        if (estate.Played() || estate.Province != data.CurrentProvince() || bidding.Estates.size() == 2) continue;
        bidding.Estates.push_back(estate.ID);
    }
    // The bids belong to the save and not to the campaign data, so a campaign must already be
    // running when this is called.
    Client::CampaignManager::Instance()->CampaignSave->LandBidding = bidding;
}

// Creates an interrupted auction in which a rival has outbid the player.
void AddLostBid(Campaign::CampaignData& data) {
    InterruptAuction(data);
    data.ActivePlayer().SetMoney(39000);
    auto& estates = Client::CampaignManager::Instance()->CampaignSave->LandBidding->Estates;
    // Turns the bids [a, b] into [a, b, a]: a second bid on the first estate beats the earlier
    // one. The standard allows push_back of a vector's own element even if the vector has to grow.
    estates.push_back(estates.front());
}

}  // namespace

PICTURES(land_auction) {
    ShowAuction(stage, "gushmere", 1);
    ShowAuction(stage, "gushmere", 10);
    ShowAuction(stage, "gushmere", 26);
    ShowAuction(stage, "vantrel", 24);
    ShowAuction(stage, "underground", 12);
    if (stage.IsWanted("back")) {
        Gallery::OpenTown(stage, "gushmere", 10, InterruptAuction);
        stage.Hand.Wait(2);
        stage.Save("back");
    }
    if (stage.IsWanted("outbid")) {
        auto& town = Gallery::OpenTown(stage, "gushmere", 10, AddLostBid);
        stage.Hand.Wait(6);
        stage.Save("outbid");
        // This time the auction is not opened by a call. The town is expected to have resumed it
        // during the wait.
        const auto& screen = dynamic_cast<Client::LandAuction&>(*town.GetOpenScreen());
        const auto& land = screen.map->GetEstates();
        // The front of the list is the estate with two bids, so this is the one the player lost.
        const int32_t lost = Client::CampaignManager::Instance()->CampaignSave->LandBidding->Estates.front();
        const auto spot = std::ranges::find_if(land, [&](const auto& one) { return one->GetEstate()->ID == lost; });
        stage.Hand.Click((*spot)->GetNode().GetPixelPosition());
        stage.Hand.Wait(2);
        stage.Save("outbid-question");
    }
    if (!stage.IsWanted("island")) return;
    Gallery::OpenTown(stage, "gushmere", 30, WinCampaign).OpenScreen("screens/land_auction");
    stage.Hand.Wait(1);
    stage.Hand.Click("startButton");
    stage.Hand.Wait(3);
    stage.Save("island");
}
