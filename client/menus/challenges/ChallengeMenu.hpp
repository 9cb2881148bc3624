#pragma once
#include "client/online/MultiplayerManager.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// The challenge of the day in the main menu: one land for all players, who have one attempt each. Shows the best
// results and the player's own.
class ChallengeMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, titleLocalizer), (Engine::Child<Engine::Image>, areaImage),
                     (Engine::Child<Engine::Node>, caption), (Engine::Child<Engine::Label>, areaName),
                     (Engine::Child<Engine::Label>, timeLeftLabel), (Engine::Child<Engine::List>, highScoreContainer),
                     (Engine::Child<Engine::Label>, message),  // a message that is shown in place of the scores
                     (Engine::Child<Engine::Label>, yourScoreLabel), (Engine::Child<Engine::Button>, playButton),
                     (Engine::Child<Engine::Button>, leaderboardButton), (int, maxHighscoreEntries, 5))

    static constexpr float INIT_RETRY_SECONDS = 15, REFRESH_SECONDS = 60;

    void Created() override;
    void Start() override { UpdateHighscores(); }
    void Update() override;
    void PlayChallenge();

private:
    struct Standing {
        Models::GetChallengeInfo Challenge;
        std::optional<Models::GetChallengeScore> Own;
    };
    void OnChangeLogin();
    int64_t GetSecondsLeft() const;
    void UpdateHighscores();
    void RequestHighscores();
    Engine::Promise<Standing> RequestOwnScore(const Models::GetChallengeInfo& info);
    void UpdateDisplay(const Standing& standing);
    void DisplayLoggedOutState();
    void DisplayNoConnectionState(const std::exception& error);
    void ShowPlayText(bool isBegun);
    void ShowTitle();
    void ShowMessage(const char* key);
    void GenerateHighscoreEntries(bool haveSubmitted);

    void AskToWatch(const Models::PlayerScore& score);
    void LoadHighscoreReplay(int userID, const std::string& userName);

    void MakeSureLoggedInThenPlayChallenge();
    void LoadChallengeWhenKnown();
    void LoadChallenge();
    void LoadLevel();
    void WarnOfChallengeEnd(const Models::GetChallengeLevelInput& level);
    void BeginLevel(const Models::GetChallengeLevelInput& level);

    bool isKnown = false;  // whether the last request returned a challenge
    Models::GetChallengeInfo challengeInfo;
    int updates = 0;  // number of the latest update; answers to earlier ones are ignored
    float sinceUpdate = 0, retryAfter = INIT_RETRY_SECONDS;
    Engine::Promise<> updateCurrentChallengePromise = Engine::Promise<>::Resolved();
};

}  // namespace Gushmere::Client
