#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Prepares the game before the start button is available: checks the version, logs in and reads the saves. Starts again
// when another server is chosen. If the server doesn't answer, the player can still play single-player campaigns.
class ServerConnection : public Engine::Component {
public:
    // Opens the start screen, which asks which server to use.
    static void AskForAnotherServer();
    // Returns the text of the server button: the current server's address, or an invitation to join one.
    static std::string GetServerButtonText();

    bool IsSettled() const { return isSettled; }  // whether the game is connected or continues without a server
    Base::Event<ServerConnection, int> Changed;
    void ChooseServer();
    void Connect();  // begins again, for example with another server

    void Start() override;

private:
    Engine::Routine ConnectToServer();
    Engine::Routine LimitWait();
    void SetSettled(bool isDone);
    void ShowConnectionFailure(const char* textKey);
    void UseInternalServer();
    void AskForServer(GlobalPopupConfig popup);  // opens the popup for choosing a server, with the current address
    void UseServer(const GlobalPopupOutput& output);

    bool isSettled = false;
    bool comesFromMenu = false;  // whether the player came from the menu to choose another server
    Engine::RoutineHandle connecting, waiting;
};

}  // namespace Gushmere::Client
