#pragma once
#include "client/online/PersonPage.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows another player's profile over the town.
class ProfileScreen : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<PersonPage>, profileMenu), (Engine::Child<Engine::Button>, closeButton))

    void Created() override;
};

}  // namespace Gushmere::Client
