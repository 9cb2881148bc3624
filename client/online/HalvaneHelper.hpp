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

// Handles the publisher's logins: the publisher's answer, the login at the game's server, and the copy of the saves
// there.
//
//   Listen(HalvaneHelper::Instance()->loginEvent, [this](auto&, bool isLoggedIn) { Refresh(); });
class HalvaneHelper : public Singleton<HalvaneHelper>, public AccountReports {
public:
    // Raised once for each login, with its success at the game's server. Renewing a valid login doesn't raise it.
    Base::Event<HalvaneHelper, bool> loginEvent;
    Base::Event<HalvaneHelper, int> logoutEvent;
    // Raised when another player takes over from the next frame on. Open games can still be saved for the former
    // player.
    Base::Event<HalvaneHelper, int> playerLeaving;

    Engine::Promise<> ShowLogin();  // a second call returns the same promise
    // Whether the player has logged out; nobody is logged in automatically until they go online again.
    bool HasLoggedOut() const;

    // Receives the SDK's answers, including those without a request.
    void LoginCallback(const std::string& result);
    void LogoutCallback(const std::string& result);
    void QuitCallback(const std::string& result);

private:
    Engine::Promise<> Begin();
    Engine::Promise<> LogIn(const std::string& result);

    Engine::Promise<> login = Engine::Promise<>::Resolved();  // the last one
    std::string server;                                       // the server for that login
    int unanswered = 0;
};

}  // namespace Gushmere::Client
