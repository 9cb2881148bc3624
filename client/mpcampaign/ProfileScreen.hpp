#pragma once
#include "client/online/PersonPage.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Who somebody on the street is, over the town.
class ProfileScreen : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<PersonPage>, profileMenu), (Engine::Child<Engine::Button>, closeButton))

    void Created() override;
};

}  // namespace Gushmere::Client
