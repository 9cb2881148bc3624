#pragma once
#include "client/foundation/running/Singleton.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The gate before everything that is played online.
//
//   LoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool isLoggedIn) { if (isLoggedIn) Enter(); });
class LoginManager : public Singleton<LoginManager> {
public:
    bool LoggedIn() const;
    // Logs the player in if he isn't. False: that failed, and he was told.
    Engine::Promise<bool> CheckLoginThenLogin();
};

}  // namespace Gushmere::Client
