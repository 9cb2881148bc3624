#pragma once
#include <functional>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownEvents.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Forwards what the player does in an online town to the campaign's server, and keeps the town in step with it.
//
// The server decides. What changes the game is sent one after another, in the player's order, and a level only starts
// when all is answered: so both sides play it by the same rules. Loans and offers show at once; if one is refused, or
// its answer is lost, the town looks at how things stand instead of sending it again.
class MultiplayerCampaignSubscriber : public Engine::Component {
public:
#define MULTIPLAYER_CAMPAIGN_SUBSCRIBER_FIELDS(F) \
    F(float, pollSeconds, 8)                      \
    F(float, patience, 60) /* seconds without an answer, then back to the menu */
    GUSHMERE_FIELDS(MULTIPLAYER_CAMPAIGN_SUBSCRIBER_FIELDS)
#undef MULTIPLAYER_CAMPAIGN_SUBSCRIBER_FIELDS

    void Created() override;
    void Start() override;

    // Sends it once all before it are answered.
    void Send(std::function<Engine::Promise<>()> action);

private:
    void ListenToTown();
    void ChangeLoan(int units);
    void Show();  // the campaign isn't what it was
    Engine::Promise<> FetchYear();
    Engine::Promise<> LookAnew();  // the same; if it fails, it is due again
    void StartLevel();
    Engine::Routine Poll();
    Engine::Routine FollowMove();
    Engine::Promise<> UpdateCampaignStatus();

    Engine::Promise<> actions = Engine::Promise<>::Resolved();
    Engine::Promise<> update = Engine::Promise<>::Resolved();
    int decisions = 0;   // of the player, answered or not
    int seenRecap = -1;  // the latest when the year's data was asked for; -1: it has to be asked for
    float silence = 0;   // seconds since the server's last answer
};

}  // namespace Gushmere::Client
