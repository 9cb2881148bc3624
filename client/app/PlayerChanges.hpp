#pragma once
#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// After a logout, or a login as somebody else, opens the start screen. What was open is saved for the former player.
class PlayerChanges : public Singleton<PlayerChanges> {
public:
    PlayerChanges();

private:
    static void Leave();
    Base::Subscription playerLeaving, loggedOut;
};

}  // namespace Gushmere::Client
