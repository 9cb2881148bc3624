#pragma once
#include "client/town/OnlineSeats.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// On a rival's card in an online town: what he still has to do.
class MultiplayerTenantStatus : public Engine::Component {
public:
#define MULTIPLAYER_TENANT_STATUS_FIELDS(F)                  \
    F(Engine::Child<Engine::Node>, loadingAnim, {})          \
    F(Engine::Child<Engine::Node>, landAuctionRequired, {})  \
    F(Engine::Child<Engine::Node>, stockAuctionRequired, {}) \
    F(Engine::Child<Engine::Node>, playingLevel, {})         \
    F(Engine::Child<Engine::Node>, finished, {})             \
    F(Engine::Child<Engine::Node>, botIndicator, {})
    GUSHMERE_FIELDS(MULTIPLAYER_TENANT_STATUS_FIELDS)
#undef MULTIPLAYER_TENANT_STATUS_FIELDS

    int playerID = -1;

    void Update() override { UpdateStatusIcons(); }
    void UpdateStatusIcons();

private:
    bool isMissed = false;  // the server forgot the player himself: said once
};

}  // namespace Gushmere::Client
