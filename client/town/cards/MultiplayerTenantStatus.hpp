#pragma once
#include "client/town/OnlineSeats.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// On a rival's card in an online town: what he still has to do.
class MultiplayerTenantStatus : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, loadingAnim), (Engine::Child<Engine::Node>, landAuctionRequired),
                     (Engine::Child<Engine::Node>, stockAuctionRequired), (Engine::Child<Engine::Node>, playingLevel),
                     (Engine::Child<Engine::Node>, finished), (Engine::Child<Engine::Node>, botIndicator))

    size_t seat = 0;  // his number among the tenants

    void Update() override { UpdateStatusIcons(); }
    void UpdateStatusIcons();

private:
    bool isMissed = false;  // the server forgot the player himself: said once
};

}  // namespace Gushmere::Client
