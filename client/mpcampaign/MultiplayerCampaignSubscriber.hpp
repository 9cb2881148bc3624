#pragma once
#include <functional>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownEvents.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Sends the player's actions in an online town to the campaign's server, and updates the town with the server's data.
//
// Actions are sent one after another in the player's order, and a level only starts when all have been answered, so
// that the client and the server use the same rules. Loans and offers are shown at once. If the server refuses an
// action, or the answer gets lost, the town requests the current state instead of repeating the action.
class MultiplayerCampaignSubscriber : public Engine::Component {
public:
#define MULTIPLAYER_CAMPAIGN_SUBSCRIBER_FIELDS(F) \
    F(float, pollSeconds, 8)                      \
    F(float, patience, 60) /* the number of seconds without an answer after which the player returns to the menu */
    GUSHMERE_FIELDS(MULTIPLAYER_CAMPAIGN_SUBSCRIBER_FIELDS)
#undef MULTIPLAYER_CAMPAIGN_SUBSCRIBER_FIELDS

    void Created() override;
    void Start() override;

    // Sends a request as soon as all earlier ones have been answered.
    void Send(std::function<Engine::Promise<>()> action);

private:
    void ListenToTown();
    void ChangeLoan(int units);
    void Show();  // updates the views; must be called when the campaign's data has changed
    Engine::Promise<> FetchYear();
    Engine::Promise<> RefreshCampaign();  // requests and shows new data; a failed request is repeated later
    void StartLevel();
    Engine::Routine Poll();
    Engine::Routine RefreshAfterMove();
    Engine::Promise<> UpdateCampaignStatus();

    Engine::Promise<> actions = Engine::Promise<>::Resolved();
    Engine::Promise<> update = Engine::Promise<>::Resolved();
    int decisions = 0;   // the number of decisions, including those not answered by the server yet
    int seenRecap = -1;  // the latest recap's year when the data was last loaded; -1: reload
    float silence = 0;   // seconds since the server's last answer
};

}  // namespace Gushmere::Client
