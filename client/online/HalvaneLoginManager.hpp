#pragma once
#include <functional>

#include "client/foundation/running/Singleton.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Ensures that the player is logged in before anything is played online.
//
//   HalvaneLoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool isLoggedIn) {
//       if (isLoggedIn) Enter();
//   });
class HalvaneLoginManager : public Singleton<HalvaneLoginManager> {
public:
    HalvaneLoginManager();
    virtual ~HalvaneLoginManager() = default;

    bool LoggedIn() const;
    // Asks whether the server lets players choose their names. If it doesn't, it provides a number as the name. Must be
    // called after each login. Never fails.
    static Engine::Promise<> CheckUsername();
    // Logs the player in if necessary. If this fails, shows the reason and returns false.
    virtual Engine::Promise<bool> CheckLoginThenLogin();
    // Only tells the player that a login is necessary, and returns whether they are logged in.
    Engine::Promise<bool> CheckLoginThenPrompt(const std::string& message);  // for other editions
};

// Logs the player in with a form, for servers with user names and passwords. In this edition the publisher handles
// logins.
class DefaultLoginManager : public HalvaneLoginManager {
public:
    // `openLoginMenu` shows the form. Its promise contains whether the player has logged in or closed the form.
    explicit DefaultLoginManager(std::function<Engine::Promise<bool>()> openLoginMenu)
        : openLoginMenu(std::move(openLoginMenu)) {}
    Engine::Promise<bool> CheckLoginThenLogin() override;

private:
    std::function<Engine::Promise<bool>()> openLoginMenu;
};

}  // namespace Gushmere::Client
