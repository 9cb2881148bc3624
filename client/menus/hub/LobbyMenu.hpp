#pragma once
#include <map>
#include <string>

#include "client/menus/hub/GameInfo.hpp"
#include "client/menus/hub/ListedRules.hpp"
#include "client/menus/hub/MatchResult.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The board with all of a player's online games. LobbyGames decides what hangs there.
class LobbyMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, notes), (Engine::Child<Engine::Node>, noGames),
                     (Engine::Child<Engine::Label>, noGamesText), (Engine::Child<Engine::Toggle>, readyFilter),
                     (Engine::Child<Engine::Toggle>, waitingFilter), (Engine::Child<Engine::Toggle>, finishedFilter),
                     (Engine::Child<Engine::Toggle>,
                      deleteToggle),  // whose note is pressed then, that game is left; or held, at any time
                     (Engine::Child<Engine::Button>, playLevel),     // with whoever comes
                     (Engine::Child<Engine::Button>, playCampaign),  // the same
                     (Engine::Child<Engine::Button>, inviteToGame),  // the hub sets one up
                     (Engine::Child<Engine::Node>, loadingIndicator), (Engine::Child<GameInfo>, gameInfo),
                     (Engine::Child<InvitePopup>, invitePopup), (Engine::Child<MatchResult>, matchResult))

    void GetAndShowGamesList();  // asks the server; once more if it was asked while it did
    void FindNewSingleGame();
    void FindNewCampaign();  // or the player's own, while others may still join it
    void SetFilter(LobbyFilter filter);
    const LobbyGames& GetGames() const { return games; }
    void Refresh();                         // the same, without a word to the player
    Base::Event<LobbyMenu, int> Refreshed;  // how many games need the player
    Base::Event<LobbyMenu, LobbyNote::Invite> InviteAgain;

    void Created() override;
    void Enabled() override;
    void Update() override;

private:
    template <class Request, class Answer>
    void AskFor(const Multiplayer::Endpoint<Request, Answer>& endpoint, Answer& answer);
    static void Note(const Models::RoomInvitesResponse&) {}
    static void Note(const std::vector<Models::ActiveCampaign>& campaigns);
    void Note(const std::vector<Models::SingleGameInfo>& singleGames);
    void Forget();
    void Arrived();
    void ShowAwaitedResult();
    void ShowNotes();
    void ShowEmptyBoard(bool isAllListed);
    void FillNote(Engine::ListRow& row, const LobbyNote& note);
    void ShowRank(Engine::ListRow& row, int rank) const;
    void ShowSeats(Engine::ListRow& row, const LobbyNote& note) const;
    void ShowTime(Engine::ListRow& row, const LobbyNote& note) const;
    void Press(const LobbyNote& note);
    static Engine::Promise<> OpenCampaign(const Models::ActiveCampaign& game);
    bool IsGivenUp(const LobbyNote& note) const;  // by the next press
    void LeaveGame(const Models::ActiveCampaign& game);
    void SendLeaveGame(const Models::ActiveCampaign& game);
    void OpenResult(const Models::SingleGameInfo& game, bool isKnown = false);
    void ShowGameInfo(Engine::Node& button, const LobbyNote& note);
    void AskToThrowAway(const LobbyNote& note);
    void ThrowAway(const LobbyNote& note);
    void AnswerInvite(const LobbyNote& note, bool accepts);
    void Follow(const Engine::Promise<>& request);  // shows that it waits, then what has changed

    LobbyGames games;
    struct {
        Models::RoomInvitesResponse Invites;
        std::vector<Models::ActiveCampaign> Campaigns;
        std::vector<Models::SingleGameInfo> SingleGames;
    } answers;
    std::map<std::string_view, std::string> troubles;  // why a list hasn't come, by its question
    ListedRules rules;
    std::map<int, Models::MpCampaignSettings> settings;  // of campaigns that were asked about
    int activeRequests = 0, waiting = 0, heldGame = -1;  // held: it can be left
    bool refreshesAgain = false, isAskedByPlayer = false, hasAnswers = false;
    double refreshed = 0;
    float noteWidth = 0;
    int64_t shownSecond = 0;
};

}  // namespace Gushmere::Client
