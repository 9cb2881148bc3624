#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

// Components that show the server and the current user.
namespace Gushmere::Client {

// For testers: pressing Left Ctrl, Left Alt and U shows the current user and server, without any secrets.
// Administrators can then press A to switch their tools on and off.
class DebugUser : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, panel), (Engine::Child<Engine::Label>, display))

    void Created() override { panel->SetActive(false); }
    void Update() override;
};

// Hides its node unless the user is an administrator of the server.
class EnableIfAdmin : public Engine::Component {
public:
    void Created() override;

private:
    void Refresh();
};

}  // namespace Gushmere::Client
