#pragma once
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

class MainStreet;

// Applies what the player does in the town of his own campaign, saves it, and tells how the campaign ends.
class CampaignEventSubscriber {
public:
    CampaignEventSubscriber(Campaign::CampaignData& data, MainStreet& street);

private:
    void ChangeLoan(int units);
    void BuyUpgrade(const Campaign::CampaignUpgrade& upgrade);
    void TradeArtifact(Campaign::ArtifactMarketOffer& offer, bool buys);
    void OnTownInitialized();
    void OnTownEntered();
    void CheckEndgame();
    void Announce(const Campaign::EndGameEvent& event);
    void EndNotice();
    void BookVictory();
    void Finish();  // the deed is done: everybody looks anew, and it is saved

    // Subscribes a handler that changes the campaign.
    template <class Args, class Handler>
    void Apply(TownEvents::Channel<Args>& channel, Handler handler) {
        listening += channel.Subscribe([this, handler](TownEvents&, const Args& args) {
            handler(args);
            Finish();
        });
    }

    Campaign::CampaignData& data;
    MainStreet& street;
    TownEvents& events;
    Base::Subscriptions listening;
    int lastBankruptcyDisplayOccasion = -1;
    bool isAnnouncing = false;  // the first of the end game's notices
};

}  // namespace Gushmere::Client
