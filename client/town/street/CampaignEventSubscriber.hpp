#pragma once
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Applies the player's actions in town to a single-player campaign, saves it, and announces its end.
class CampaignEventSubscriber : public Engine::Component {
public:
    void Start() override;
    void Update() override;

private:
    static Campaign::CampaignData& Data();
    static Campaign::TenantData& Player() { return Data().ActivePlayer(); }
    void ChangeLoan(int units);
    void BuyUpgrade(const Campaign::CampaignUpgrade& upgrade);
    void TradeArtifact(Campaign::ArtifactMarketOffer& offer, bool buys);
    void OnTownInitialized();
    void OnTownEntered();
    void WarnOfBankruptcy();
    void AnnounceNextEndGameEvent();  // shows the next unread announcement from the save, unless one is open
    void Announce(const Campaign::EndGameEvent& event);
    void EndNotice();
    void RecordVictory();
    void Finish();  // updates all views and saves the campaign

    // Subscribes a handler that changes the campaign. After each call, the campaign is saved.
    template <class Args, class Handler>
    void Apply(TownEvents::Channel<Args>& channel, Handler handler) {
        Listen(channel, [this, handler](TownEvents&, const Args& args) {
            handler(args);
            Finish();
        });
    }

    bool isOwnCampaign = false;
    int lastBankruptcyDisplayOccasion = -1;
    bool isAnnouncing = false;  // an announcement about the end of the campaign is being shown
};

}  // namespace Gushmere::Client
