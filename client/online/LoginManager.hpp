#pragma once
#include "client/foundation/running/Singleton.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Ensures that the player is logged in before anything is played online.
//
//   LoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool isLoggedIn) { if (isLoggedIn) Enter(); });
class LoginManager : public Singleton<LoginManager> {
public:
    bool LoggedIn() const;
    // Logs the player in if necessary. If this fails, shows the reason and returns false.
    Engine::Promise<bool> CheckLoginThenLogin();
};

}  // namespace Gushmere::Client
