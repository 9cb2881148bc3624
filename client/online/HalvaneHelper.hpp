#pragma once
#include <stdexcept>
#include <string>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/publisher/reports/AccountReports.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Thrown if the publisher refuses a login. The publisher has told the player the reason.
struct PublisherRefusal : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Handles logins through the publisher: evaluates the publisher's answer, logs in at the game's server, and
// synchronises the saves with it.
//
//   Listen(HalvaneHelper::Instance()->loginEvent, [this](auto&, bool isLoggedIn) { Refresh(); });
class HalvaneHelper : public Singleton<HalvaneHelper>, public AccountReports {
public:
    // Raised once for each login, with true if the login at the game's server has succeeded. Renewing a valid login
    // doesn't raise it.
    Base::Event<HalvaneHelper, bool> loginEvent;
    Base::Event<HalvaneHelper, int> logoutEvent;
    // Raised one frame before a different player is logged in, so that open games can still be saved for the former
    // player.
    Base::Event<HalvaneHelper, int> playerLeaving;

    Engine::Promise<> ShowLogin();  // calls during a login return the same promise
    // Returns whether the player has logged out. Nobody is then logged in automatically until the player goes online
    // again.
    bool HasLoggedOut() const;

    // The SDK calls these functions, sometimes without a preceding request.
    void LoginCallback(const std::string& result);
    void LogoutCallback(const std::string& result);
    void QuitCallback(const std::string& result);

private:
    Engine::Promise<> Begin();
    Engine::Promise<> LogIn(const std::string& result);

    Engine::Promise<> login = Engine::Promise<>::Resolved();  // the current or last login
    std::string server;                                       // the address of the server to which `login` belongs
    int unanswered = 0;                                       // the number of requests that the SDK hasn't answered yet
    int logins = 0;                                           // the number of the SDK's answers so far
};

}  // namespace Gushmere::Client
