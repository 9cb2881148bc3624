#pragma once
#include <optional>

#include "client/town/street/MainStreet.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

struct TownNews;

// Announces news in an online town, and handles its end: after the last news the train departs, and the farewell
// follows. News wait until the player isn't busy with anything else.
class MultiplayerStreet : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, departFadeDelay, 2),  // seconds after the train's departure
                     (float, patience, 20))        // how many seconds to wait for the final ranks, which are optional

    void Created() override;
    void Start() override;
    void Update() override;

    void ShowProfileMenu(int userID, const std::string& name);

private:
    void ListenToCards();
    void OpenProfile(size_t seat);
    void ReturnFromReplay();
    void Greet();
    void EnterTown();
    void Tell();
    void Say(const TownNews& news);
    Engine::Routine Watch();
    Engine::Routine EndGameSequence();
    Engine::Routine AskForStats();
    void UpdateGameResults();
    void CallTrain();
    void SendOff();
    void GoHome();

    bool hasUnseenChanges = false, isOver = false;
    bool isTold = false;  // whether any news was announced during this visit
    float calm = 0;       // in seconds
    std::optional<Multiplayer::Models::EndGameStats> endGameStats;
};

}  // namespace Gushmere::Client
