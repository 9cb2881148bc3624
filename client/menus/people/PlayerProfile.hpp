#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/app/MenuState.hpp"
#include "client/menus/people/FriendRows.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/online/PersonPage.hpp"
#include "core/multiplayer/Endpoints.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// A player's profile: their name and look, their victories, and their best challenges with recordings.
class PlayerProfile : public PersonPage {
public:
    using Labels = std::vector<Engine::Handle<Engine::Label>>;
    GUSHMERE_MEMBERS((Engine::Child<FrameCosmeticData>, playerPortrait), (Engine::Child<Engine::Label>, usernameText),
                     (Engine::Child<Engine::Label>, friendCodeText),
                     (Engine::Child<Engine::Button>, copyFriendCodeButton),
                     (Engine::Child<Engine::Button>, sendFriendRequestButton),
                     (Engine::Handle<Engine::Label>, friendRequestText),
                     (Engine::Child<Engine::Node>, nameEditor),  // only visible in the player's own profile
                     (Labels, campaignWinTexts),  // how often the player finished first, second and third
                     (Engine::Child<Engine::Label>, singleGameWinsText),
                     (Engine::Child<Engine::Label>, singleGamesPlayedText),
                     (Engine::Child<Engine::List>, weeklyEntries), (Engine::Child<Engine::Node>, noEntries),
                     (Engine::Child<Engine::Node>, loadingIndicator), (int, EntryCount, 3))

    void ShowPlayer(int userID, const std::string& userName) override;
    std::optional<PreReplayMenuState> Board;  // the leaderboard page that reopens after watching a recording

    void Created() override { Listen(sendFriendRequestButton->Clicked, &PlayerProfile::SendFriendRequest); }

private:
    // Sends a request. Ignores the answer if the page shows another player by then.
    template <class Request, class Answer, class Use>
    void Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters,
             Use use);
    void SetCampaignWins(const Multiplayer::Models::GetUserStats& answer, bool isKnown = true);
    void SetChallengeScores(const std::vector<Multiplayer::Models::RankedChallengeScore>& scores);
    void ShowRelationship(Relationship relationship);
    void SendFriendRequest();
    Engine::Routine OpenReplay(Multiplayer::Models::RankedChallengeScore score);

    int userID = -1, visits = 0, waiting = 0;
    Relationship relationship = Relationship::Stranger;
    std::string userName;
};

}  // namespace Gushmere::Client
