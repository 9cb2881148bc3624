#pragma once
#include <optional>
#include <vector>

#include "client/app/MenuState.hpp"
#include "client/menus/people/PlayerProfile.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The leaderboard: all challenges, the latest first, with the scores for each. After watching a recording, the player
// returns to the same page.
class WeeklyHighscoreMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, entryContainer),
                     (Engine::Child<Engine::Label>, noScoreText),  // a message that is shown in place of the rows
                     (Engine::Child<Engine::Button>, leftButtonChallenge),  // shows the previous challenge
                     (Engine::Child<Engine::Button>, rightButtonChallenge),
                     (Engine::Child<Engine::Button>, leftButtonHighscore),
                     (Engine::Child<Engine::Button>, rightButtonHighscore), (Engine::Child<Engine::Label>, titleLabel),
                     // the area's pictures: one for long challenges, two for single days
                     (Engine::Child<Engine::Image>, areaImage), (Engine::Child<Engine::Image>, areaImageLeft),
                     (Engine::Child<Engine::Image>, areaImageRight), (Engine::Child<Engine::Label>, pageText),
                     (Engine::Child<Engine::Node>, loadingOverlay), (Engine::Child<Engine::Toggle>, friendsTab),
                     (Engine::Child<Engine::Toggle>, myScoreTab), (Engine::Child<Engine::Toggle>, topTab),
                     (Engine::Child<Engine::Toggle>, showBanButtons),
                     (Engine::Child<Engine::Toggle>, showBannedScoresOnly), (Engine::Child<Engine::Button>, back),
                     (Engine::Child<Engine::Node>, profileMenu), (Engine::Child<Engine::Button>, closeProfile),
                     (Engine::Child<PlayerProfile>, profilePage))

    static constexpr int ENTRIES_PER_PAGE = 10;

    void Created() override;
    void Enabled() override;

    void PrevChallenge() { SetCurrentChallenge(currentChallengeIndex + 1); }
    void NextChallenge() { SetCurrentChallenge(currentChallengeIndex - 1); }
    void NextHighscorePage() { TurnPage(page + 1); }
    void PrevHighscorePage() { TurnPage(page - 1); }

private:
    static constexpr int OwnPage = -1;  // stands for the page that contains the player's own score
    using Page = Models::MyNearHighscore;

    void LoadChallenges(int wanted, const std::optional<PreReplayMenuState>& place);
    void SetCurrentChallenge(int index);
    void ShowTitle(const Models::GetChallenge& challenge);
    void ShowArrows();
    void ShowTab(LeaderBoardTab tab, int wantedPage);
    void TurnPage(int wantedPage);
    void Reload();  // loads the page again; must be called when the scores may have changed

    void RequestScores();
    Engine::Promise<Page> RequestPage() const;
    Engine::Promise<Models::RowCount> RequestRowCount() const;
    void ShowRanks();
    void ShowScores(const Page& answer);
    void ShowFailure(const std::exception& error);
    void ShowPager();

    PreReplayMenuState GetPlace() const;
    void LoadHighscoreReplay(const Models::PlayerScore& score);
    void OpenProfile(int userID, const std::string& name);

    std::vector<Models::GetChallenge> availableChallenges;  // sorted by date, the latest first
    int currentChallengeIndex = -1;
    bool requestActive = false, moreChallengesAvailable = true;
    LeaderBoardTab currentTab = LeaderBoardTab::TOP_SCORE;
    int page = 0;
    int totalAmountOfEntries = -1;  // -1 if unknown
    int openings = 0;               // how often this menu was opened
    int visits = 0;  // counts changes of challenge, tab and page; answers to earlier requests are ignored
};

}  // namespace Gushmere::Client
