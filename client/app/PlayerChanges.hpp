#pragma once
#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Opens the menu after a login with another account, and the start screen after a logout. Open games are saved for the
// former player.
class PlayerChanges : public Singleton<PlayerChanges> {
public:
    PlayerChanges();

private:
    Base::Subscription playerLeaving, loggedOut;
};

}  // namespace Gushmere::Client
