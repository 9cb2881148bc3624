#pragma once
#include "client/town/OnlineSeats.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Shows on a rival's card what the rival still has to do in this year of an online campaign.
class MultiplayerTenantStatus : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, loadingAnim), (Engine::Child<Engine::Node>, landAuctionRequired),
                     (Engine::Child<Engine::Node>, stockAuctionRequired), (Engine::Child<Engine::Node>, playingLevel),
                     (Engine::Child<Engine::Node>, finished), (Engine::Child<Engine::Node>, botIndicator))

    size_t seat = 0;  // the tenant's index

    void Update() override { UpdateStatusIcons(); }
    void UpdateStatusIcons();

private:
    bool isMissed = false;  // whether the player's missing status was already logged
};

}  // namespace Gushmere::Client
