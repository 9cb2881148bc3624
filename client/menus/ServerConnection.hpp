#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// What stands between the player and the start button: version, login, saves. Choosing another server begins anew.
// Nobody is kept from his own campaigns by a server that doesn't answer.
class ServerConnection : public Engine::Component {
public:
    // Opens the start screen for another server.
    static void AskForAnotherServer();
    static std::string NameServer();  // the one that is asked, for its button

    bool IsSettled() const { return isSettled; }  // connected, or it does without
    Base::Event<ServerConnection, int> Changed;
    void ChooseServer();

    void Start() override;

private:
    void Connect();
    Engine::Routine ConnectToServer();
    void Settle(bool isDone);
    void TellFailure(const char* textKey);
    void UseInside();
    void AskForServer(GlobalPopupConfig popup);  // with the address as it is, to be corrected
    void UseServer(const GlobalPopupOutput& output);

    bool isSettled = false;
    bool comesFromMenu = false;  // for another server, and hasn't chosen one yet
    Engine::RoutineHandle connecting;
};

}  // namespace Gushmere::Client
