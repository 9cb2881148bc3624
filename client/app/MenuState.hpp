#pragma once
#include <cstdint>
#include <string>
#include <utility>

namespace Gushmere::Client {

// The pages of the main menu.
enum class MenuState : int32_t { START, LOGIN, MULTIPLAYER, CHALLENGE };

enum class MenuReplayState : int32_t { CHALLENGE_MENU, LEADERBOARD, PROFILE_MENU, SINGLE_GAME_RECAP };
enum class ProfileMenuOpenedFrom : int32_t { MP_TOWN, LEADERBOARD, MP_MENU };
enum class LeaderBoardTab : int32_t { MY_SCORE, TOP_SCORE, FRIENDS_SCORE };

// The menu page to return to after a recording. Each page uses the fields that it needs.
struct PreReplayMenuState {
    MenuReplayState type = MenuReplayState::CHALLENGE_MENU;
    LeaderBoardTab leaderBoardTab = LeaderBoardTab::MY_SCORE;
    int leaderBoardPage = 0, leaderBoardChallengeIndex = 0;
    int profileUserID = 0;
    std::string profileUserName{};
    ProfileMenuOpenedFrom profileMenuOpenedFrom = ProfileMenuOpenedFrom::MP_TOWN;
    int singleGameMatchID = 0;

    // Returns whether the recording was chosen on the leaderboard, or in a profile that was opened there.
    bool IsFromLeaderboard() const {
        const bool isProfile = type == MenuReplayState::PROFILE_MENU;
        return type == MenuReplayState::LEADERBOARD ||
               (isProfile && profileMenuOpenedFrom == ProfileMenuOpenedFrom::LEADERBOARD);
    }

    static PreReplayMenuState ChallengeMenuState() { return {}; }
    static PreReplayMenuState LeaderBoardMenuState(LeaderBoardTab tab, int page, int challengeIndex) {
        return {.type = MenuReplayState::LEADERBOARD,
                .leaderBoardTab = tab,
                .leaderBoardPage = page,
                .leaderBoardChallengeIndex = challengeIndex};
    }
    static PreReplayMenuState ProfileMenuState(int userID, std::string userName, ProfileMenuOpenedFrom openedFrom) {
        return {.type = MenuReplayState::PROFILE_MENU,
                .profileUserID = userID,
                .profileUserName = std::move(userName),
                .profileMenuOpenedFrom = openedFrom};
    }
    static PreReplayMenuState SingleGameMatchRecap(int matchID) {
        return {.type = MenuReplayState::SINGLE_GAME_RECAP, .singleGameMatchID = matchID};
    }
};

}  // namespace Gushmere::Client
