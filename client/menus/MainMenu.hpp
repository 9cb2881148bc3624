#pragma once
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Where all games begin, and where levels and towns lead back to.
class MainMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, menu),
                     (Engine::Child<Engine::Button>, campaign),  // the one played last
                     (Engine::Child<Engine::Button>, level),     // a single one that was left
                     (Engine::Child<Engine::Button>, online),
                     (Engine::Child<Engine::Button>, server),  // which one is asked
                     (Engine::Child<Engine::Button>, quit), (Engine::Child<MultiplayerMenu>, multiplayerMenu))

    void Created() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

private:
    Engine::VoiceId music{};
    void OpenOnline();
    void EnterOnline();
    void ShowOnline(bool isShown);
    void AskForNews();
    void ShowNews();

    LobbyGames games;
    KeptResults kept;
    Models::RoomInvitesResponse invites;
    std::vector<Models::SingleGameInfo> singleGames;
    float sinceNews = 0;
};

}  // namespace Gushmere::Client
