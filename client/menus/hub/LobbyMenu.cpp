#include "client/menus/hub/LobbyMenu.hpp"

#include <fmt/format.h>
#include <algorithm>

#include "base/Format.hpp"
#include "base/Log.hpp"
#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/DeleteOnHoldInteraction.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LobbyMenu);

using Priority = LobbyNote::Priority;
constexpr float PhotoAngles[]{2, -1.5f, -2, 1, 1.5f};  // slight rotations that make the photos look pinned by hand

static MultiplayerManager& Server() { return *MultiplayerManager::Instance(); }

// Shortens a list that is too long to be shown without a pause.
template <class Game>
static void KeepFirst(std::vector<Game>& games) {
    constexpr size_t MostGames = 1'000;
    if (games.size() > MostGames) games.resize(MostGames);
}

void LobbyMenu::Created() {
    Listen(Server().ChangeLoginEvent, &LobbyMenu::Forget);
    const auto look = [this] {
        if (GetNode().IsActiveInScene()) GetAndShowGamesList();
    };
    Listen(WaitingResults::Instance()->Settled, look);
    Listen(MultiplayerCampaign::Instance()->Moved, look);
    Listen(playLevel->Clicked, &LobbyMenu::FindNewSingleGame);
    Listen(playCampaign->Clicked, &LobbyMenu::FindNewCampaign);
    for (auto [toggle, filter] :
         {std::pair(&*readyFilter, &LobbyFilter::Ready), std::pair(&*waitingFilter, &LobbyFilter::Waiting),
          std::pair(&*finishedFilter, &LobbyFilter::Finished)}) {
        Listen(toggle->Changed, [this, filter = filter](auto&, bool on) {
            games.Filter.*filter = on;
            ShowNotes();
        });
    }
    Listen(deleteToggle->Changed, [this] { ShowNotes(); });
    Listen(Localization::LanguageChanged, [this] { ShowNotes(); });
}

void LobbyMenu::ToggleShowExpiredGamesOnly(bool value) {
    games.showExpiredGamesOnly = value;
    GetAndShowGamesList();
}

void LobbyMenu::SetFilter(LobbyFilter filter) {
    readyFilter->Set(filter.Ready);
    waitingFilter->Set(filter.Waiting);
    finishedFilter->Set(filter.Finished);
}

void LobbyMenu::Enabled() {
    waiting = 0;  // the actions of an earlier visit have ended
    deleteToggle->Set(false);
    gameInfo->GetNode().SetActive(false);
    ShowNotes();
    isRequestedByPlayer = true;
    Refresh();
    isRequestedByPlayer = activeRequests > 0;
    loadingIndicator->SetActive(isRequestedByPlayer);
}

// ---- The list

template <class Request, class Answer>
void LobbyMenu::RequestAnswer(const Multiplayer::Endpoint<Request, Answer>& endpoint, Answer& answer) {
    ++activeRequests;
    Server()
        .Ask(endpoint, {}, {}, {.ShowSpinner = isRequestedByPlayer})
        .Then(this,
              [this, &answer, name = endpoint.Name, user = Server().Session.UserID](const Answer& given) {
                  if (user != Server().Session.UserID) return;
                  answer = given;
                  troubles.erase(name);
                  Note(answer);
              })
        .Catch(this,
               [this, name = endpoint.Name](const std::exception& error) {
                   troubles[name] = ExplainRefusal(error);
                   if (!HasServerAnswered(error)) {
                       if (isRequestedByPlayer) NoConnectionPopup::ShowIfNetworkError(error);
                   } else {
                       Base::Log("LobbyMenu").Warn("A list of games couldn't be loaded: {}", error.what());
                   }
               })
        .Then(this, [this] { HandleAnswers(); });
}

void LobbyMenu::Note(Models::RoomInvitesResponse& invites) {
    KeepFirst(invites.Lobbies);
    KeepFirst(invites.SingleGameLobbies);
}
void LobbyMenu::Note(std::vector<Models::ActiveCampaign>& campaigns) {
    RemoveOldResults(SavefileHelper::Instance()->Progress(), campaigns);
    KeepFirst(campaigns);
}
void LobbyMenu::Note(std::vector<Models::SingleGameInfo>& singleGames) {
    hasAnswers = true;
    RemoveOldResults(SavefileHelper::Instance()->Progress(), singleGames);
    KeepFirst(singleGames);
}

// Removes the previous player's games from the list.
void LobbyMenu::Forget() {
    answers = {};
    troubles.clear();
    rules.Forget();
    settings.clear();
    hasAnswers = false;
    leftBefore = cost = 0;
    SetFilter({});
    ShowNotes();
}

void LobbyMenu::GetAndShowGamesList() {
    loadingIndicator->SetActive(true);
    isRequestedByPlayer = needsRefresh = true;
    Refresh();
}

// Returns whether the list can be requested again. Long lists would otherwise use up the server's allowance, which
// first has to regain what the last list has cost. After an action of the player, enough for two lists will do.
bool LobbyMenu::IsDue() const {
    const double left = Server().GetAllowance();
    return activeRequests == 0 && left >= (needsRefresh ? std::min(2 * cost, leftBefore) : leftBefore);
}

void LobbyMenu::Refresh() {
    if (!IsDue()) return;
    needsRefresh = false;
    leftBefore = Server().GetAllowance();
    RequestAnswer(Endpoints::GetRoomInvites, answers.Invites);
    RequestAnswer(Endpoints::GetActiveCampaigns, answers.Campaigns);
    RequestAnswer(Endpoints::GetActiveSingleGames, answers.SingleGames);
}

void LobbyMenu::HandleAnswers() {
    if (--activeRequests > 0) return;
    refreshed = GetApp().GetWallTime();
    cost = std::max(0.0, leftBefore - Server().GetAllowance());
    // The running requests may have missed the player's latest action, so they are repeated.
    if (needsRefresh && IsDue()) return Refresh();
    isRequestedByPlayer = false;
    loadingIndicator->SetActive(waiting > 0 || needsRefresh);
    games.UnsentResults = WaitingResults::Instance()->SendListed(answers.SingleGames);
    games.UnsentYears = WaitingResults::Instance()->SendListed(answers.Campaigns);
    rules.Fetch(this, answers.Campaigns, [this] { ShowNotesSoon(); });
    ShowNotes();
    if (GetNode().IsActiveInScene()) ShowAwaitedResult();
}

// Updates the list in the next frame, and only once, even if many answers arrive in this frame.
void LobbyMenu::ShowNotesSoon() {
    if (std::exchange(isOutdated, true)) return;
    GetApp().MainThread.Post([menu = Engine::Handle<LobbyMenu>(*this)] {
        if (menu && std::exchange(menu->isOutdated, false)) menu->ShowNotes();
    });
}

// Opens the result of a game that has just ended, or whose recording the player has just watched.
void LobbyMenu::ShowAwaitedResult() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    int match = std::exchange(scenes.SingleGameRecapToDisplay, -1);
    const auto watched = scenes.HandOver.PreReplayMenuState.TakeIf(
        [](const PreReplayMenuState& from) { return from.type == MenuReplayState::SINGLE_GAME_RECAP; });
    if (watched) match = watched->singleGameMatchID;
    for (const auto& game : answers.SingleGames) {
        if (game.MatchID == match && game.Completed) Follow(OpenResult(game, watched.has_value()));
    }
}

void LobbyMenu::ShowNotes() {
    const auto campaigns = rules.FilterKnown(answers.Campaigns);
    games.UserID = Server().Session.UserID;
    games.UserName = Server().Session.Username;
    games.Now = DateTime::Now();
    games.FindFacts = [this](const Models::ActiveCampaign& game) { return rules.FindFacts(game); };
    games.Show(answers.Invites, campaigns, answers.SingleGames, SavefileHelper::Instance()->Progress());
    if (!games.showExpiredGamesOnly) Refreshed.Raise(*this, games.NumReady);
    if (!GetNode().IsActiveInScene()) return;  // other pages only need the number of games
    const bool isKnown = troubles.empty() || !games.Notes.empty();
    const auto count = [isKnown](Engine::Toggle& toggle, const char* key, int number) {
        const std::string name = Localization::GetString(key);
        toggle.GetNode().Find("label")->Require<Engine::Label>().Text =
            isKnown ? Localization::GetString("lobby_filter_count", {"name", name, "count", std::to_string(number)})
                    : name;
    };
    count(*readyFilter, "lobby_filter_ready", games.NumReady);
    count(*waitingFilter, "lobby_filter_waiting", games.NumWaiting);
    count(*finishedFilter, "lobby_filter_finished", games.NumFinished);
    const bool canGiveUp = !std::ranges::all_of(campaigns, &Models::ActiveCampaign::GameFinished);
    deleteToggle->GetNode().SetActive(canGiveUp);
    if (!canGiveUp) deleteToggle->Set(false);
    ShowEmptyBoard(campaigns.size() == answers.Campaigns.size());
    constexpr float LeastWidth = 640, ScrollBar = 28;
    const float room = notes->GetNode().GetRect().Width() - ScrollBar + notes->Gap;
    notes->PerLine = std::max(1, static_cast<int>(room / (LeastWidth + notes->Gap)));
    noteWidth = room / static_cast<float>(notes->PerLine) - notes->Gap;
    notes->Show(games.Notes.size(), [this](Engine::ListRow& row, size_t i) { FillNote(row, games.Notes[i]); });
}

// Shows the reason for an empty list: there are no games, or they can't be loaded.
void LobbyMenu::ShowEmptyBoard(bool isAllListed) {
    const std::string trouble = !troubles.empty() ? troubles.begin()->second : isAllListed ? "" : rules.GetTrouble();
    noGames->SetActive(games.Notes.empty() && (!trouble.empty() || (hasAnswers && isAllListed)));
    noGamesText->Text = !trouble.empty()
                            ? trouble
                            : Localization::GetString(games.Filter.IsOn() ? "lobby_empty_filter" : "lobby_empty");
}

// ---- An entry

void LobbyMenu::FillNote(Engine::ListRow& row, const LobbyNote& note) {
    row.GetNode().SetSize({noteWidth, row.GetNode().GetSize().Y});
    const auto show = [&](const char* part, bool isShown) { row.GetNode().Find(part)->SetActive(isShown); };
    const bool isOver = note.IsFinished() && !note.NeedsPlayer();
    const bool isLeaving = IsLeftByNextClick(note);
    const std::string action = GetActionText(note);
    show("glow", note.NeedsPlayer());
    auto& paper = row.Get<Engine::Button>("paper");
    paper.GetNode().Require<Engine::Image>().ShowSprite(isOver ? "board/note_old" : "board/note");
    paper.Interactable = note.NeedsPlayer() || note.IsFinished() || note.IsCampaign();
    row.Get<Engine::Image>("pin").ShowSprite(GetPinPicture(note));
    row.GetNode().Find("photo")->SetAngle(PhotoAngles[row.Index % std::size(PhotoAngles)]);
    row.Get<Engine::Image>("picture").ShowSprite(GetAreaPicture(note.Province));
    row.Get<Engine::Label>("headline").Text = GetHeadline(note);
    row.Get<Engine::Label>("details").Text = GetDetails(note);
    show("action", !action.empty() && !isLeaving);
    row.Get<Engine::Label>("action/label").Text = action;
    show("leave", isLeaving && !note.IsFinished());
    auto& hold = row.Get<DeleteOnHoldInteraction>("paper");
    hold.SetEnabled(note.IsCampaign() && !note.IsFinished());
    row.Listen(hold.Shown, [this, note](auto&, bool isShown) {
        heldGame = isShown ? std::get<Models::ActiveCampaign>(note.Game).ID : -1;
        ShowNotes();
    });
    ShowRank(row, note.OwnRank);
    const bool isOpenInvite = note.Urgency == Priority::GameInvite;
    show("accept", isOpenInvite);
    show("decline", isOpenInvite);
    const bool isCalledOff = note.Urgency == Priority::AbortedPrivateGame;
    show("declineInviteIcon", isCalledOff);
    show("trash", isLeaving ? note.IsFinished() : isOver || isCalledOff || note.Urgency == Priority::AcceptedInvite);
    const bool decides = note.IsOwnInvite && isCalledOff;
    show("again", decides);
    show("anyway", decides && !std::ranges::all_of(note.Others, [](const LobbyNote::Seat& seat) {
                       return seat.State == LobbyNote::SeatState::Declined;
                   }));
    ShowSeats(row, note);
    const auto listen = [&](const char* button, auto act) { row.Listen(row.Get<Engine::Button>(button).Clicked, act); };
    for (const char* button : {"paper", "ownRank", "action", "leave"}) listen(button, [this, note] { Press(note); });
    listen("accept", [this, note] { AnswerInvite(note, true); });
    listen("again", [this, note] { InviteAgain.Raise(*this, std::get<LobbyNote::Invite>(note.Game)); });
    listen("anyway", [this, note] {
        const int lobby = std::get<LobbyNote::Invite>(note.Game).ID;
        Follow(Server().Ask(Endpoints::StartWithoutDeclined, {{"lobby", std::to_string(lobby)}}));
    });
    listen("decline", [this, note] { AnswerInvite(note, false); });
    listen("trash", [this, note] { AskToDiscardNote(note); });
    listen("info", [this, note, &info = *row.GetNode().Find("info")] { ShowGameInfo(info, note); });
    ShowTime(row, note);
}

void LobbyMenu::ShowRank(Engine::ListRow& row, int rank) const {
    constexpr const char* Medals[]{"board/medal_first", "board/medal_second", "board/medal_third"};
    auto& medal = row.Get<Engine::Image>("ownRank");
    medal.GetNode().SetActive(rank > 0);
    if (rank <= 0) return;
    const bool hasMedal = rank <= 3;
    medal.ShowSprite(hasMedal ? Medals[rank - 1] : "ui/plate_paper");
    row.Get<Engine::Label>("ownRankText").Text = std::to_string(rank);
    medal.GetNode().Require<ButtonTip>().localizationTag = GetRankTip(rank);
}

void LobbyMenu::ShowSeats(Engine::ListRow& row, const LobbyNote& note) const {
    // The width of the row's buttons, which isn't available for the players' names.
    float taken = 30;
    for (const auto& [button, width] :
         {std::pair("action", 196.f), std::pair("leave", 196.f), std::pair("accept", 194.f), std::pair("again", 170.f),
          std::pair("trash", 100.f)}) {
        if (row.GetNode().Find(button)->IsActive()) taken = std::max(taken, width);
    }
    for (size_t i = 0; i < 3; ++i) {
        const std::string seat = fmt::format("seat{}", i);
        Engine::Node& place = *row.GetNode().Find(seat);
        place.SetSize({noteWidth - 276 - taken, place.GetSize().Y});
        row.GetNode().Find(seat)->SetActive(i < note.Others.size());
        if (i >= note.Others.size()) continue;
        const LobbyNote::Seat& other = note.Others[i];
        row.Get<Engine::Label>(seat + "/name").Text = GetSeatName(other);
        auto& rank = row.Get<Engine::Label>(seat + "/rank");
        rank.Text = other.Rank > 0 ? std::to_string(other.Rank) : "";
        rank.GetNode().SetActive(other.Rank > 0);
        rank.GetNode().Require<ButtonTip>().localizationTag = GetRankTip(other.Rank);
        auto& state = row.Get<Engine::Image>(seat + "/state");
        state.GetNode().SetActive(other.Rank == 0);
        state.ShowSprite(GetSeatPicture(other.State));
        state.GetNode().Require<ButtonTip>().localizationTag = GetSeatTip(note, other.State);
    }
}

void LobbyMenu::ShowTime(Engine::ListRow& row, const LobbyNote& note) const {
    constexpr int64_t Ever = DateTime::MaxTicks - 1000 * DateTime::TicksPerSecond;
    const int64_t left = (note.Deadline.Ticks - DateTime::Now().Ticks) / DateTime::TicksPerSecond;
    const bool isShown = note.Deadline.Ticks < Ever && !note.IsFinished();
    row.Get<Engine::Label>("time").Text = !isShown    ? ""
                                          : left <= 0 ? Localization::GetString("lobby_ends_soon")
                                                      : Base::FormatSpan(left);
}

// Updates the list regularly, because other players may have finished their turns.
void LobbyMenu::Update() {
    constexpr float RefreshSeconds = 8;
    if (needsRefresh || GetApp().GetWallTime() - refreshed > RefreshSeconds) Refresh();
    const int64_t second = DateTime::Now().UnixSeconds();
    if (std::exchange(shownSecond, second) == second) return;
    for (size_t i = 0; i < games.Notes.size(); ++i) {
        if (auto* row = notes->GetRow(i)) ShowTime(*row, games.Notes[i]);
    }
}

// ---- Actions

Engine::Routine LobbyMenu::Wait(Engine::Routine action) {
    ++waiting;
    loadingIndicator->SetActive(true);
    try {
        co_await action;
    } catch (const std::exception& error) {
        DisplayRefusal(error);
    }
    --waiting;
    GetAndShowGamesList();
}

void LobbyMenu::FindNewSingleGame() {
    if (waiting == 0) Follow(JoinMatch());
}

void LobbyMenu::FindNewCampaign() {
    if (waiting == 0) Follow(JoinCampaign());
}

Engine::Routine LobbyMenu::JoinMatch() {
    auto found = Server().Ask(Endpoints::FindSingleGame);
    const Models::SingleGameLevelInfo level = co_await found;
    MultiplayerSingleGame::LoadGame(level);
}

Engine::Routine LobbyMenu::JoinCampaign() {
    auto joined = Server().Ask(Endpoints::FindRoom, {{"numbots", "0"}});
    int id = 0;
    try {
        const Models::RoomBegin room = co_await joined;
        id = room.GameID;
    } catch (const Engine::HttpError& refusal) {
        const std::string ban = DescribeBan(refusal.Response.Body, DateTime::Now());
        if (ban.empty()) throw;
        GlobalPopup::Display(ban);
        co_return;
    }
    auto listed = Server().Ask(Endpoints::GetActiveCampaigns);
    const std::vector<Models::ActiveCampaign> campaigns = co_await listed;
    const auto game = std::ranges::find(campaigns, id, &Models::ActiveCampaign::ID);
    if (game == campaigns.end()) throw std::runtime_error("the server has no such campaign any more");
    Engine::Routine opening = OpenCampaign(*game);
    co_await opening;
}

void LobbyMenu::Press(const LobbyNote& note) {
    if (waiting > 0) return;
    if (const auto* game = std::get_if<Models::SingleGameInfo>(&note.Game)) {
        Follow(game->Completed ? OpenResult(*game) : MultiplayerSingleGame::OpenGame(*game));
    } else if (note.IsDamaged && !IsLeftByNextClick(note)) {
        GlobalPopup::Display(Localization::GetString("game_is_damaged"));
    } else if (const auto* campaign = std::get_if<Models::ActiveCampaign>(&note.Game)) {
        IsLeftByNextClick(note) ? AskToDiscardNote(note) : Follow(OpenCampaign(*campaign));
    } else if (note.Urgency == Priority::GameInvite) {
        invitePopup->Show(std::get<LobbyNote::Invite>(note.Game),
                          [this, note](bool accepts) { AnswerInvite(note, accepts); });
    }
}

Engine::Routine LobbyMenu::OpenCampaign(Models::ActiveCampaign game) {
    std::map<int, std::string> names;
    for (size_t i = 0; i < std::min(game.PlayerStatuses.size(), game.PlayerNames.size()); ++i) {
        if (game.PlayerStatuses[i].UserID == -1) continue;
        names[game.PlayerStatuses[i].UserID] = game.PlayerNames[i];
    }
    auto ready = SaveQuestions::Instance().BeforePlay();
    co_await ready;
    auto opened = MultiplayerCampaign::Instance()->LoadCampaign(game.ID, game.CampaignServerUrl, game.QueueType, names);
    co_await opened;
}

bool LobbyMenu::IsLeftByNextClick(const LobbyNote& note) const {
    const auto* game = std::get_if<Models::ActiveCampaign>(&note.Game);
    return game && (deleteToggle->On || game->ID == heldGame);
}

// Leaves a game. Some servers have penalties for leaving often; the player then sees how many times are left.
void LobbyMenu::LeaveGame(const Models::ActiveCampaign& game) {
    const auto tell = [](const Models::GetAmountOfGamesLeft& left) {
        const std::string penalty = DescribeLeavePenalty(left, DateTime::Now());
        if (penalty.empty()) return;
        GlobalPopupConfig popup;
        popup.HeaderText = Localization::GetString("mp_leave_game_header");
        popup.BodyText = penalty;
        popup.HasCloseButton = true;
        GlobalPopup::Display(std::move(popup));
    };
    Follow(MultiplayerCampaign::Instance()
               ->LeaveGame(game.ID, game.CampaignServerUrl)
               .Then(this, [tell](const Models::LeaveGameResponse& answer) {
                   if (!answer.ReceivedPenalty) return Engine::Promise<>::Resolved();
                   return Server()
                       .Ask(Endpoints::GetAmountOfGamesLeft, {{"id", std::to_string(Server().Session.UserID)}})
                       .Then(Engine::NoOwner, tell);
               }));
}

// ---- Information about a game

void LobbyMenu::ShowGameInfo(Engine::Node& button, const LobbyNote& note) {
    const auto fetch = [this](int id, const auto& question, auto describe) {
        question.Then(this, [this, id, describe](const auto& answer) { gameInfo->Tell(id, describe(answer)); })
            .Catch(this, [this, id](const std::exception& error) {
                gameInfo->StopWaiting(id);
                DisplayRefusal(error);
            });
    };
    if (const auto* invite = std::get_if<LobbyNote::Invite>(&note.Game)) {
        gameInfo->ShowAt(button, note, invite->ID);
        gameInfo->Tell(invite->ID, DescribeInvite(*invite));
    } else if (const auto* single = std::get_if<Models::SingleGameInfo>(&note.Game)) {
        gameInfo->ShowAt(button, note, single->MatchID);
        fetch(single->MatchID, Server().Ask(Endpoints::GetSingleGameInfo, {{"match", std::to_string(single->MatchID)}}),
              [](const Models::SingleGameLevelInfo& level) { return DescribeLand(level); });
    } else if (const auto* campaign = std::get_if<Models::ActiveCampaign>(&note.Game)) {
        const int id = campaign->ID;
        gameInfo->ShowAt(button, note, id);
        if (const auto known = settings.find(id); known != settings.end()) {
            return gameInfo->Tell(id, DescribeCampaign(known->second));
        }
        fetch(id,
              Server().Ask(Endpoints::GetCampaignGameSettings, {{"game", std::to_string(id)}}, {},
                           {.Server = campaign->CampaignServerUrl}),
              [this, id](const Models::MpCampaignSettings& answer) {
                  settings[id] = answer;
                  return DescribeCampaign(answer);
              });
    }
}

// ---- Results, answers, and removing entries

Engine::Routine LobbyMenu::OpenResult(Models::SingleGameInfo game, bool isKnown) {
    auto asked = MultiplayerSingleGame::GetMatchResult(game.MatchID, game.ServerAddress);
    const Models::SingleGameResult result = co_await asked;
    matchResult->Show(game, result, isKnown);
}

void LobbyMenu::AnswerInvite(const LobbyNote& note, bool accepts) {
    const auto& invite = std::get<LobbyNote::Invite>(note.Game);
    const Multiplayer::Parameters lobby{{"lobby", std::to_string(invite.ID)}};
    if (invite.SingleGameLevelInfo) {
        Follow(Server().Ask(accepts ? Endpoints::AcceptSingleGameInvite : Endpoints::DeclineSingleGameInvite, lobby));
    } else {
        Follow(Server().Ask(accepts ? Endpoints::AcceptInvite : Endpoints::DeclineInvite, lobby));
    }
}

// Asks whether to give up a game or remove an entry. Entries that can't be played any more are removed without a
// question.
void LobbyMenu::AskToDiscardNote(const LobbyNote& note) {
    if (note.Urgency == Priority::AbortedPrivateGame) return DiscardNote(note);
    const auto ask = [](const char* text, const char* yes = "lobby_trash_agree", const char* no = "button_decline") {
        return GlobalPopupConfig::Question(Localization::GetString(text), yes, no);
    };
    GlobalPopupConfig question =
        note.IsInvite() ? ask(note.IsOwnInvite ? "lobby_trash_own_invite" : "lobby_trash_invite")
        : note.IsFinished()
            ? ask("lobby_trash_result")
            : ask("multiplayer_leave_game_confirmation", "multiplayer_leave_game_yes", "multiplayer_leave_game_no");
    question.PopupClosedCallback = {this, [this] {
                                        heldGame = -1;
                                        ShowNotes();
                                    }};
    GlobalPopup::Ask(std::move(question), {this, [this, note] { DiscardNote(note); }});
}

void LobbyMenu::DiscardNote(const LobbyNote& note) {
    if (const auto* game = std::get_if<Models::SingleGameInfo>(&note.Game)) {
        return Follow(Server().Ask(Endpoints::LeaveSingleGame, {{"match", std::to_string(game->MatchID)}}));
    }
    if (const auto* game = std::get_if<Models::ActiveCampaign>(&note.Game)) return LeaveGame(*game);
    if (note.HasAccepted) return AnswerInvite(note, false);
    const auto& invite = std::get<LobbyNote::Invite>(note.Game);
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    (invite.SingleGameLevelInfo ? progress.HiddenSingleGameInvites : progress.HiddenGameInvites).insert(invite.ID);
    SavefileHelper::Instance()->SaveProgress();
    ShowNotes();
}

}  // namespace Gushmere::Client
