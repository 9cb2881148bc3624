#pragma once
#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Opens the start screen after a logout or a login with another account. Open games are saved for the former player.
class PlayerChanges : public Singleton<PlayerChanges> {
public:
    PlayerChanges();

private:
    static void Leave();
    Base::Subscription playerLeaving, loggedOut;
};

}  // namespace Gushmere::Client
