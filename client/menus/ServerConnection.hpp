#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Everything that must happen before the start button is available: checking the version, the login, and reading the
// saves. It starts again when another server is chosen. If the server doesn't answer, the player can still play
// single-player campaigns.
class ServerConnection : public Engine::Component {
public:
    // Opens the start screen with the choice of a server.
    static void AskForAnotherServer();
    static std::string NameServer();  // returns the current server's name, for its button

    bool IsSettled() const { return isSettled; }  // connected, or continuing without a server
    Base::Event<ServerConnection, int> Changed;
    void ChooseServer();

    void Start() override;

private:
    void Connect();
    Engine::Routine ConnectToServer();
    void Settle(bool isDone);
    void TellFailure(const char* textKey);
    void UseInternalServer();
    void AskForServer(GlobalPopupConfig popup);  // opens the popup with the current address
    void UseServer(const GlobalPopupOutput& output);

    bool isSettled = false;
    bool comesFromMenu = false;  // the menu has asked for another server, and none has been chosen yet
    Engine::RoutineHandle connecting;
};

}  // namespace Gushmere::Client
