#pragma once
#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Who logs out, or logs in as somebody else, comes to the start screen. What was open is saved for the one before.
class PlayerChanges : public Singleton<PlayerChanges> {
public:
    PlayerChanges();

private:
    static void Leave();
    Base::Subscription playerLeaving, loggedOut;
};

}  // namespace Gushmere::Client
