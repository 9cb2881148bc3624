#pragma once
#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// What becomes of the publisher's logins.
//
//   Listen(HalvaneHelper::Instance()->loginEvent, [this](auto&, bool isLoggedIn) { Refresh(); });
class HalvaneHelper : public Singleton<HalvaneHelper> {
public:
    // Once a login: whether the player is in at the game's server. Renewing one that holds isn't a login.
    Base::Event<HalvaneHelper, bool> loginEvent;
    Base::Event<HalvaneHelper, int> logoutEvent;
};

}  // namespace Gushmere::Client
