#pragma once
#include <functional>

#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// A login form for servers with user names and passwords. In this edition the publisher handles logins.
class LoginMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::TextField>, usernameInput),
                     (Engine::Child<Engine::TextField>, passwordInput), (Engine::Child<Engine::Label>, responseLabel))
    static LoginMenu& CreateLoginMenu();

    std::function<void()> closeCallback;
    void Created() override;
};

// A form for creating an account on a server with user names and passwords.
class RegisterMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::TextField>, usernameInput),
                     (Engine::Child<Engine::TextField>, passwordInput),
                     (Engine::Child<Engine::TextField>, passwordInput2), (Engine::Child<Engine::TextField>, emailInput),
                     (Engine::Child<Engine::Button>, registerButton), (Engine::Child<Engine::Label>, responseLabel))

    void Created() override { Listen(registerButton->Clicked, &RegisterMenu::Register); }
    void Register();  // shows an error if the two passwords differ; creates no account
    void ShowError(const std::string& message) { responseLabel->Text = message; }
};

}  // namespace Gushmere::Client
