#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

// What a screen shows of the server and of who is logged in there.
namespace Gushmere::Client {

// Writes into the Label beside it which server is asked.
class ConnectionStringDisplay : public Engine::Component {
public:
    void Update() override;
};

// For testers: Left Ctrl, Left Alt and U show who is logged in where. Nothing secret is among it.
class DebugUser : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, panel), (Engine::Child<Engine::Label>, display))

    void Created() override { panel->SetActive(false); }
    void Update() override;
};

// Only for those who look after the server.
class EnableIfAdmin : public Engine::Component {
public:
    void Created() override;

private:
    void Refresh();
};

}  // namespace Gushmere::Client
