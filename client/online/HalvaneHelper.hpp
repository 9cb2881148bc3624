#pragma once
#include <stdexcept>
#include <string>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/publisher/reports/AccountReports.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The publisher didn't let the player in, and has told him why.
struct PublisherRefusal : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What becomes of the publisher's logins: his word, the game's server, the copy of the saves there.
//
//   Listen(HalvaneHelper::Instance()->loginEvent, [this](auto&, bool isLoggedIn) { Refresh(); });
class HalvaneHelper : public Singleton<HalvaneHelper>, public AccountReports {
public:
    // Once a login: whether the player is in at the game's server. Renewing one that holds isn't a login.
    Base::Event<HalvaneHelper, bool> loginEvent;
    Base::Event<HalvaneHelper, int> logoutEvent;
    // Another one will play here from the next frame on. What is open still saves for the one before.
    Base::Event<HalvaneHelper, int> playerLeaving;

    Engine::Promise<> ShowLogin();  // a second call joins the first
    bool HasLoggedOut() const;      // the player, by his wish: until he goes online again, nobody logs him in

    // The SDK's answers, also when nobody has asked.
    void LoginCallback(const std::string& result);
    void LogoutCallback(const std::string& result);
    void QuitCallback(const std::string& result);

private:
    Engine::Promise<> Begin();
    Engine::Promise<> LogIn(const std::string& result);

    Engine::Promise<> login = Engine::Promise<>::Resolved();  // the last one
    std::string server;                                       // where it leads
    int unanswered = 0;
};

}  // namespace Gushmere::Client
