#include "client/menus/hub/LobbyMenu.hpp"

#include <fmt/format.h>

#include "base/Log.hpp"
#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LobbyMenu);

namespace {

using Priority = LobbyNote::Priority;
using SeatState = LobbyNote::SeatState;

MultiplayerManager& Server() { return *MultiplayerManager::Instance(); }

LobbyGames::CampaignFacts FindCampaignFacts(const Models::ActiveCampaign& game) {
    const auto campaign = CampaignManager::Instance()->FindCampaign(game.DefinitionName);
    if (!campaign) throw std::runtime_error("there is no campaign " + game.DefinitionName);
    return {campaign->GetMaxOccasions(), campaign->GetProvince(game.PlayerOccasion)};
}

std::string GetHeadline(const LobbyNote& note) {
    const auto say = [](const char* key) { return Localization::GetString(key); };
    switch (note.Urgency) {
        case Priority::GameInvite:
            return Localization::GetString(
                "mp_invite_pending_subtitle",
                {"name", Engine::PlainText(std::get<LobbyNote::Invite>(note.Game).CreatorName)});
        case Priority::AcceptedInvite:
            return say("multiplayer_gameinvite_subtile_waiting");
        case Priority::AbortedPrivateGame:
            return say("multiplayer_gameinvite_subtile_declined");
        default:
            break;
    }
    if (note.IsFinished()) return say(note.NeedsPlayer() ? "lobby_result_new" : "multiplayer_game_entry_gameover");
    if (note.HasLost) return say("multiplayer_game_entry_lost");
    if (note.IsSingleGame()) return say(note.HasPlayed ? "lobby_waiting" : "single_game_ready");
    return Localization::GetString(
        note.NeedsPlayer() ? "multiplayer_game_entry_turn_ready" : "multiplayer_game_entry_turn_waiting",
        {"turn", std::to_string(note.Turn)});
}

const char* GetSeatPicture(SeatState state) {
    switch (state) {
        case SeatState::Open:
            return "hud/person";
        case SeatState::Playing:
            return "hud/rig";
        case SeatState::Bidding:
            return "hud/clock";
        case SeatState::Done:
            return "hud/ok";
        case SeatState::Bot:
            return "town/bot";
        case SeatState::Declined:
            return "hud/cancel";
    }
    return "";
}

std::string GetSeatName(const LobbyNote::Seat& seat) {
    if (seat.State == SeatState::Bot) return Localization::GetString("guy_name_short_" + seat.Name);
    if (seat.Name.empty()) return Localization::GetString("multiplayer_waiting_for_player");
    return Engine::PlainText(seat.Name);
}

}  // namespace

void LobbyMenu::Created() {
    games.FindFacts = FindCampaignFacts;
    Listen(Server().SingleGameBooked, [this] {
        if (GetNode().IsActiveInScene()) GetAndShowGamesList();
    });
    Listen(playLevel->Clicked, &LobbyMenu::FindNewSingleGame);
    for (auto [toggle, filter] :
         {std::pair(&*readyFilter, &LobbyFilter::Ready), std::pair(&*waitingFilter, &LobbyFilter::Waiting),
          std::pair(&*finishedFilter, &LobbyFilter::Finished)}) {
        Listen(toggle->Changed, [this, filter = filter](auto&, bool on) {
            games.Filter.*filter = on;
            ShowNotes();
        });
    }
}

// ---- The list

template <class Request, class Answer>
void LobbyMenu::AskFor(const Multiplayer::Endpoint<Request, Answer>& endpoint, Answer& answer) {
    ++activeRequests;
    Server()
        .Ask(endpoint, {}, {}, {.ShowSpinner = false})
        .Then(this, [&answer](const Answer& given) { answer = given; })
        .Catch(this,
               [this](const std::exception& error) {
                   const auto* failure = dynamic_cast<const Engine::HttpError*>(&error);
                   if (failure && failure->IsNetworkError()) {
                       if (isAskedByPlayer) NoConnectionPopup::Display();
                   } else {
                       Base::Log("LobbyMenu").Warn("A list of games doesn't come: {}", error.what());
                   }
               })
        .Then(this, [this] { Arrived(); });
}

void LobbyMenu::GetAndShowGamesList() {
    loadingIndicator->SetActive(true);
    isAskedByPlayer = true;
    Refresh();
}

void LobbyMenu::Refresh() {
    sinceRefresh = 0;
    if (activeRequests > 0) {
        refreshesAgain = true;
        return;
    }
    AskFor(Endpoints::GetRoomInvites, answers.Invites);
    AskFor(Endpoints::GetActiveCampaigns, answers.Campaigns);
    AskFor(Endpoints::GetActiveSingleGames, answers.SingleGames);
}

void LobbyMenu::Arrived() {
    if (--activeRequests > 0) return;
    if (std::exchange(refreshesAgain, false)) return Refresh();
    isAskedByPlayer = false;
    loadingIndicator->SetActive(waiting > 0);
    Server().LastActiveCampaigns = answers.Campaigns;
    ShowNotes();
    const int match = std::exchange(SceneSwitcher::Instance()->SingleGameRecapToDisplay, -1);
    for (const auto& game : answers.SingleGames) {
        if (game.MatchID == match && game.Completed) OpenResult(game);
    }
}

void LobbyMenu::ShowNotes() {
    games.UserID = Server().Session.UserID;
    games.UserName = Server().Session.Username;
    games.Now = DateTime::Now();
    games.Show(answers.Invites, answers.Campaigns, answers.SingleGames, SavefileHelper::Instance()->Progress());
    const auto count = [](Engine::Toggle& toggle, const char* key, int number) {
        toggle.GetNode().Find("label")->Require<Engine::Label>().Text =
            fmt::format("{} ({})", Localization::GetString(key), number);
    };
    count(*readyFilter, "lobby_filter_ready", games.NumReady);
    count(*waitingFilter, "lobby_filter_waiting", games.NumWaiting);
    count(*finishedFilter, "lobby_filter_finished", games.NumFinished);
    noGames->SetActive(games.Notes.empty());
    notes->Show(games.Notes.size(), [this](Engine::ListRow& row, size_t i) { FillNote(row, games.Notes[i]); });
    Refreshed.Raise(*this, games.NumReady);
}

// ---- A note

void LobbyMenu::FillNote(Engine::ListRow& row, const LobbyNote& note) {
    Engine::Resources& resources = GetApp().Resources;
    const auto show = [&](const char* part, bool isShown) { row.GetNode().Find(part)->SetActive(isShown); };
    const bool isOver = note.IsFinished() && !note.NeedsPlayer();
    show("glow", note.NeedsPlayer());
    auto& paper = row.Get<Engine::Button>("paper");
    paper.GetNode().Require<Engine::Image>().Picture = resources.GetSprite(isOver ? "board/note_old" : "board/note");
    paper.Interactable = note.NeedsPlayer() || (note.IsFinished() && note.IsSingleGame());
    row.Get<Engine::Image>("pin").Picture = resources.GetSprite(note.IsPrivate        ? "board/pin_brass"
                                                                : note.IsSingleGame() ? "board/pin_teal"
                                                                                      : "board/pin_red");
    row.Get<Engine::Image>("picture").Picture =
        resources.GetSprite(note.Province.empty() ? "area/fertile" : "area/" + note.Province);
    row.Get<Engine::Label>("headline").Text = GetHeadline(note);
    const bool hasMoney = note.IsSingleGame() ? note.HasPlayed : !note.IsInvite();
    row.Get<Engine::Label>("money").Text = hasMoney ? FormatCurrencyDisplayStringSymbol(note.Money) : "";
    show("ownRank", note.OwnRank > 0);
    row.Get<Engine::Label>("ownRankText").Text = std::to_string(note.OwnRank);
    for (size_t i = 0; i < 3; ++i) {
        const std::string seat = fmt::format("seat{}", i);
        show(seat.c_str(), i < note.Others.size());
        if (i >= note.Others.size()) continue;
        const LobbyNote::Seat& other = note.Others[i];
        row.Get<Engine::Label>(seat + "/name").Text = GetSeatName(other);
        row.Get<Engine::Label>(seat + "/rank").Text = other.Rank > 0 ? std::to_string(other.Rank) : "";
        auto& state = row.Get<Engine::Image>(seat + "/state");
        state.GetNode().SetActive(other.Rank == 0);
        state.Picture = resources.GetSprite(GetSeatPicture(other.State));
    }
    const bool isOpenInvite = note.Urgency == Priority::GameInvite;
    show("accept", isOpenInvite);
    show("decline", isOpenInvite);
    show("trash", isOver || note.Urgency == Priority::AbortedPrivateGame || note.Urgency == Priority::AcceptedInvite);
    row.Listen(paper.Clicked, [this, note] { Press(note); });
    row.Listen(row.Get<Engine::Button>("accept").Clicked, [this, note] { AnswerInvite(note, true); });
    row.Listen(row.Get<Engine::Button>("decline").Clicked, [this, note] { AnswerInvite(note, false); });
    row.Listen(row.Get<Engine::Button>("trash").Clicked, [this, note] { ThrowAway(note); });
    ShowTime(row, note);
}

void LobbyMenu::ShowTime(Engine::ListRow& row, const LobbyNote& note) const {
    constexpr int64_t Ever = DateTime::MaxTicks - 1000 * DateTime::TicksPerSecond;
    const int64_t left = (note.Deadline.Ticks - DateTime::Now().Ticks) / DateTime::TicksPerSecond;
    const bool isShown = note.Deadline.Ticks < Ever && !note.IsFinished();
    row.Get<Engine::Label>("time").Text =
        !isShown    ? ""
        : left <= 0 ? Localization::GetString("lobby_ends_soon")
                    : fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60);
}

// Others play meanwhile, and what they do shows by itself.
void LobbyMenu::Update() {
    constexpr float RefreshSeconds = 8;
    sinceRefresh += GetClock().RealDelta;
    if (sinceRefresh > RefreshSeconds) Refresh();
    const int64_t second = DateTime::Now().UnixSeconds();
    if (std::exchange(shownSecond, second) == second) return;
    for (size_t i = 0; i < games.Notes.size(); ++i) {
        if (auto* row = notes->GetRow(i)) ShowTime(*row, games.Notes[i]);
    }
}

// ---- What can be done with it

void LobbyMenu::Follow(const Engine::Promise<>& request) {
    ++waiting;
    loadingIndicator->SetActive(true);
    request.Catch(this, [](const std::exception& error) { TellRefusal(error); }).Then(this, [this] {
        --waiting;
        GetAndShowGamesList();
    });
}

void LobbyMenu::FindNewSingleGame() {
    if (waiting > 0) return;
    Follow(Server().Ask(Endpoints::FindSingleGame).Then(this, [](const Models::SingleGameLevelInfo& level) {
        MultiplayerSingleGame::LoadGame(level);
    }));
}

void LobbyMenu::Press(const LobbyNote& note) {
    if (waiting > 0) return;
    if (const auto* game = std::get_if<Models::SingleGameInfo>(&note.Game)) {
        game->Completed ? OpenResult(*game) : Follow(MultiplayerSingleGame::OpenGame(*game));
    }
}

void LobbyMenu::OpenResult(const Models::SingleGameInfo& game) {
    Follow(MultiplayerSingleGame::GetMatchResult(game.MatchID, game.ServerAddress)
               .Then(this, [this, match = game.MatchID](const Models::SingleGameResult& result) {
                   matchResult->Show(match, result);
               }));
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

void LobbyMenu::ThrowAway(const LobbyNote& note) {
    if (const auto* game = std::get_if<Models::SingleGameInfo>(&note.Game)) {
        return Follow(Server().Ask(Endpoints::LeaveSingleGame, {{"match", std::to_string(game->MatchID)}}));
    }
    if (const auto* game = std::get_if<Models::ActiveCampaign>(&note.Game)) return Follow(Server().LeaveGame(game->ID));
    if (note.HasPlayed) return AnswerInvite(note, false);
    const auto& invite = std::get<LobbyNote::Invite>(note.Game);
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    (invite.SingleGameLevelInfo ? progress.HiddenSingleGameInvites : progress.HiddenGameInvites).insert(invite.ID);
    SavefileHelper::Instance()->SaveProgress();
    ShowNotes();
}

}  // namespace Gushmere::Client
