#pragma once
#include <vector>

#include "client/town/cards/MainStreetTenant.hpp"

namespace Gushmere::Client {

// The cards along the street's lower edge, one for each tenant, the player's first.
class TenantCards : public Engine::Component {
public:
#define TENANT_CARDS_FIELDS(F)                           \
    F(std::string, playerCard, "town/cards/player_card") \
    F(std::string, rivalCard, "town/cards/rival_card")
    GUSHMERE_FIELDS(TENANT_CARDS_FIELDS)
#undef TENANT_CARDS_FIELDS

    void Start() override;

    Engine::Node& GetPlayerCard() const { return cards.front()->GetNode(); }
    void TakeAlong(int money);  // of the player's, on the way to a level
    void Hide(int tenant);      // who is out of the race
    void HideAllButPlayer();

private:
    std::vector<Engine::Handle<MainStreetTenant>> cards;
};

}  // namespace Gushmere::Client
