#pragma once
#include <map>
#include <string>
#include <utility>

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

// The list of all online games of the player. LobbyGames determines its content.
class LobbyMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, notes), (Engine::Child<Engine::Node>, noGames),
                     (Engine::Child<Engine::Label>, noGamesText), (Engine::Child<Engine::Toggle>, readyFilter),
                     (Engine::Child<Engine::Toggle>, waitingFilter), (Engine::Child<Engine::Toggle>, finishedFilter),
                     // While deleteToggle is on, a click on an entry leaves the game. Holding an entry always does so.
                     (Engine::Child<Engine::Toggle>, deleteToggle),
                     (Engine::Child<Engine::Button>, playLevel),     // joins a public game of one level
                     (Engine::Child<Engine::Button>, playCampaign),  // joins a public campaign
                     (Engine::Child<Engine::Button>, inviteToGame),  // opens the page for private games
                     (Engine::Child<Engine::Node>, loadingIndicator), (Engine::Child<GameInfo>, gameInfo),
                     (Engine::Child<InvitePopup>, invitePopup), (Engine::Child<MatchResult>, matchResult))

    void GetAndShowGamesList();  // requests the list after an action of the player, which it may have changed
    void FindNewSingleGame();
    void FindNewCampaign();  // joins a public campaign; if the player already has one with free seats, opens that one
    void SetFilter(LobbyFilter filter);
    void ToggleShowExpiredGamesOnly(bool value);  // for other editions
    const LobbyGames& GetGames() const { return games; }
    void Refresh();                         // requests the list again, unless this would cost too much
    Base::Event<LobbyMenu, int> Refreshed;  // raised with the number of games that are waiting for the player
    Base::Event<LobbyMenu, LobbyNote::Invite> InviteAgain;

    void Created() override;
    void Enabled() override;
    void Update() override;

private:
    template <class Request, class Answer>
    void RequestAnswer(const Multiplayer::Endpoint<Request, Answer>& endpoint, Answer& answer);
    static void Note(Models::RoomInvitesResponse& invites);
    static void Note(std::vector<Models::ActiveCampaign>& campaigns);
    void Note(std::vector<Models::SingleGameInfo>& singleGames);
    bool IsDue() const;
    void Forget();
    void HandleAnswers();
    void ShowAwaitedResult();
    void ShowNotes();
    void ShowNotesSoon();
    void ShowEmptyBoard(bool isAllListed);
    void FillNote(Engine::ListRow& row, const LobbyNote& note);
    void ShowRank(Engine::ListRow& row, int rank) const;
    void ShowSeats(Engine::ListRow& row, const LobbyNote& note) const;
    void ShowTime(Engine::ListRow& row, const LobbyNote& note) const;
    void Press(const LobbyNote& note);
    bool IsLeftByNextClick(const LobbyNote& note) const;  // whether the next click leaves this game
    void LeaveGame(const Models::ActiveCampaign& game);
    void ShowGameInfo(Engine::Node& button, const LobbyNote& note);
    void AskToDiscardNote(const LobbyNote& note);
    void DiscardNote(const LobbyNote& note);
    void AnswerInvite(const LobbyNote& note, bool accepts);

    // Shows a waiting indicator until the action has finished, then updates the list. If the player leaves the list
    // first, the action ends and opens nothing.
    void Follow(Engine::Routine action) { StartRoutine(Wait(std::move(action))); }
    void Follow(Engine::Promise<> request) { Follow(Await(std::move(request))); }
    Engine::Routine Wait(Engine::Routine action);
    static Engine::Routine Await(Engine::Promise<> request) { co_await request; }
    static Engine::Routine JoinMatch();
    Engine::Routine JoinCampaign();
    Engine::Routine OpenCampaign(Models::ActiveCampaign game);
    Engine::Routine OpenResult(Models::SingleGameInfo game, bool isKnown = false);

    LobbyGames games;
    struct {
        Models::RoomInvitesResponse Invites;
        std::vector<Models::ActiveCampaign> Campaigns;
        std::vector<Models::SingleGameInfo> SingleGames;
    } answers;
    std::map<std::string_view, std::string> troubles;  // the errors of failed requests, by the request's name
    ListedRules rules;
    std::map<int, Models::MpCampaignSettings> settings;  // the settings of the campaigns that were requested so far
    // heldGame: the id of the game whose entry was held down and now shows a button for leaving, or -1.
    int activeRequests = 0, waiting = 0, heldGame = -1;
    // needsRefresh: whether the player has done something since the list was requested.
    bool needsRefresh = false, isRequestedByPlayer = false, hasAnswers = false, isOutdated = false;
    double refreshed = 0;
    double leftBefore = 0, cost = 0;  // the server's allowance before the last request of the list, and what it cost
    float noteWidth = 0;
    int64_t shownSecond = 0;
};

}  // namespace Gushmere::Client
