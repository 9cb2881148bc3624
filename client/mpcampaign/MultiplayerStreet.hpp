#pragma once
#include <optional>

#include "client/town/street/MainStreet.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

struct TownNews;

// The news of an online town, and its end: when somebody has won, all is told, the train leaves, and the farewell
// leads the player home. News wait until nobody else has the player's attention.
class MultiplayerStreet : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, departFadeDelay, 2),  // seconds from the train's departure
                     (float, patience, 20))        // seconds for the final ranks; he goes home without them, too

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

    bool isNewsDue = false, isOver = false;
    bool isTold = false;  // something, in this visit
    float calm = 0;       // seconds
    std::optional<Multiplayer::Models::EndGameStats> endGameStats;
};

}  // namespace Gushmere::Client
