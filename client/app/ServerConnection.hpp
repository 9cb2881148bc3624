#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Connects the game to its server: checks the version, logs in and reads the saves. This belongs to the game and not to
// a screen, so with a slow server it continues behind the menu and behind a running game. Questions and messages wait
// until they don't interrupt a game. If the server doesn't answer, the player can still play single-player campaigns.
//
// A login with another account opens the menu, and a logout opens the start screen. Open games are saved for the former
// player.
class ServerConnection : public Engine::Component {
public:
    static ServerConnection& Instance();  // returns the only instance, which survives changes of scenes
    // Returns the text of the server button: the current server's address, or an invitation to join one.
    static std::string GetServerButtonText();

    void Connect();            // begins again, for example with another server
    void EnterStartScreen();   // connects, unless the player has come to choose another server
    void AskForOtherServer();  // opens the start screen, which asks which server to use
    void ChooseServer();

    // Whether the player needn't wait any more: the game is connected, continues without a server, or the server is
    // slow.
    bool IsSettled() const { return isSettled; }
    Base::Event<ServerConnection, int> Changed;

    void Created() override;

private:
    Engine::Routine ConnectToServer();
    Engine::Routine LogIn();
    Engine::Routine LimitWait();
    void SetSettled(bool isDone);
    static void LeaveGame(const char* nextScene);
    void UseInternalServer();
    void AskForServer(GlobalPopupConfig popup);  // opens the popup for choosing a server, with the current address
    void UseServer(const GlobalPopupOutput& output);

    bool isSettled = false;
    bool asksForServer = false;               // whether the next start screen asks which server to use
    bool comesFromMenu = false;               // whether the player came from the menu to choose another server
    Engine::Handle<GlobalPopup> serverPopup;  // the popup for choosing a server
    Engine::RoutineHandle connecting, waiting;
};

}  // namespace Gushmere::Client
