#pragma once
#include <optional>

#include "client/town/street/MainStreet.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

struct TownNews;

// Announces news in an online town, and shows the end of the campaign: after the last announcement, the train departs
// and the closing credits follow. Announcements wait until the player isn't busy.
class MultiplayerStreet : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, departFadeDelay, 2),  // seconds from the train's departure until the screen fades out
                     (float, patience, 20))        // the maximum wait for the final ranks, in seconds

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
    Engine::Routine RequestEndGameStats();
    void UpdateGameResults();
    void CallTrain();
    void DepartByTrain();
    void OpenFarewellOrMenu();

    bool hasUnseenChanges = false, isOver = false, wasAskedToWait = false;
    float calm = 0;  // the seconds since the player was last busy
    std::optional<Multiplayer::Models::EndGameStats> endGameStats;
};

}  // namespace Gushmere::Client
