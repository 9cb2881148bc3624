#include "client/menus/hub/LobbyGames.hpp"

#include <algorithm>
#include <exception>
#include <limits>
#include <utility>

#include "base/IgnoringCase.hpp"
#include "base/Log.hpp"
#include "client/menus/hub/PrivateCampaign.hpp"

namespace Gushmere::Client {

using Priority = LobbyNote::Priority;
using SeatState = LobbyNote::SeatState;
constexpr int64_t Day = 24 * 3600 * DateTime::TicksPerSecond;

static int GetRank(const GameResults& seen, int game, int player, int first) {
    const auto results = seen.find(game);
    if (results == seen.end()) return 0;
    const auto own = std::ranges::find(results->second, player, &MpGameResult::PlayerID);
    return own == results->second.end() ? 0 : own->Rank + first;
}

// Returns the year for which the players now have to bid. If the player was knocked out, it is derived from the players
// who are still in the game.
static int GetSharedOccasion(const Models::ActiveCampaign& game, const Models::PlayerStatus& own) {
    const int next = game.PlayerOccasion + (game.HaveEstate ? 1 : 0);
    if (own.KnockoutOccasion <= 0) return next;
    int first = std::numeric_limits<int>::max(), last = 0;
    for (const Models::PlayerStatus& one : game.PlayerStatuses) {
        if (one.KnockoutOccasion != 0) continue;
        first = std::min(first, one.PlayerOccasion);
        last = std::max(last, one.PlayerOccasion);
    }
    return last == 0 ? next : last + (first == last ? 1 : 0);
}

static bool OwesBids(const Models::PlayerStatus& player, int occasion, int maxOccasions) {
    return player.LatestStockOccasion < occasion ||
           (player.PlayerOccasion <= maxOccasions && player.LatestLandOccasion < occasion);
}

static bool OwesLevel(const Models::PlayerStatus& player, int occasion, int maxOccasions) {
    return player.PlayerOccasion <= maxOccasions && player.LatestLevelPlayedOccasion < occasion - 1;
}

static SeatState FindState(const Models::ActiveCampaign& game, const Models::PlayerStatus& player, int occasion,
                           int maxOccasions) {
    if (player.IsBot) return SeatState::Bot;
    if (player.UserID == -1) return SeatState::Open;
    if (player.KnockoutOccasion > 0 || game.GameFinished) return SeatState::Done;
    if (OwesLevel(player, occasion, maxOccasions)) return SeatState::Playing;
    return OwesBids(player, occasion, maxOccasions) ? SeatState::Bidding : SeatState::Done;
}

template <class Game>
static void RemoveMissingGames(GameResults& seen, const std::vector<Game>& games, int32_t Game::*id) {
    constexpr size_t MostKept = 50;
    if (seen.size() <= MostKept) return;
    std::erase_if(seen, [&](const auto& one) { return std::ranges::find(games, one.first, id) == games.end(); });
}

std::string GetProvince(const LobbyNote::Invite& invite) {
    if (invite.SingleGameLevelInfo) return invite.SingleGameLevelInfo->Province;
    return PrivateCampaign::FindProvince(invite.MpCampaignSettings ? invite.MpCampaignSettings->CampaignName.Value
                                                                   : "");
}

void RemoveOldResults(GlobalProgress& seen, const std::vector<Models::ActiveCampaign>& all) {
    RemoveMissingGames(seen.MpGameResults, all, &Models::ActiveCampaign::ID);
}
void RemoveOldResults(GlobalProgress& seen, const std::vector<Models::SingleGameInfo>& all) {
    RemoveMissingGames(seen.MpSingleGameResults, all, &Models::SingleGameInfo::MatchID);
}

bool LobbyNote::IsFinished() const {
    if (const auto* campaign = std::get_if<Models::ActiveCampaign>(&Game)) return campaign->GameFinished;
    if (const auto* single = std::get_if<Models::SingleGameInfo>(&Game)) return single->Completed;
    return false;
}

void LobbyGames::Show(const Models::RoomInvitesResponse& invites, const std::vector<Models::ActiveCampaign>& campaigns,
                      const std::vector<Models::SingleGameInfo>& singleGames, const GlobalProgress& seen) {
    Notes.clear();
    NumReady = NumWaiting = NumFinished = 0;
    for (const auto& invite : invites.Lobbies) AddInvite(invite, seen.HiddenGameInvites);
    for (const auto& invite : invites.SingleGameLobbies) AddInvite(invite, seen.HiddenSingleGameInvites);
    std::string trouble;
    for (const auto& game : campaigns) {
        try {
            AddCampaign(game, seen);
        } catch (const std::exception& error) {
            trouble = error.what();
        }
    }
    const bool isNew = std::exchange(lastTrouble, trouble) != trouble;  // the list is shown again every few seconds
    if (isNew && !trouble.empty()) Base::Log("LobbyMenu").Warn("Some campaigns can't be listed: {}", trouble);
    for (const auto& game : singleGames) AddSingleGame(game, seen);
    std::ranges::stable_sort(Notes, {},
                             [](const LobbyNote& note) { return std::pair(note.Urgency, -note.Time.Ticks); });
}

void LobbyGames::AddInvite(const LobbyNote::Invite& invite, const std::set<int32_t>& hidden) {
    if (hidden.contains(invite.ID)) return;
    bool accepted = false, declined = false, isCalledOff = false;
    LobbyNote note{.Province = GetProvince(invite), .IsPrivate = true, .Game = invite};
    for (const auto& user : invite.Users) {
        if (Base::EqualsIgnoringCase(user.Username, UserName)) {
            if (user.Declined) return;
            accepted = user.Accepted;
            continue;
        }
        declined |= user.Declined;
        isCalledOff |= user.Declined && Base::EqualsIgnoringCase(user.Username, invite.CreatorName);
        note.Others.push_back({user.Username, user.Declined   ? SeatState::Declined
                                              : user.Accepted ? SeatState::Done
                                                              : SeatState::Bidding});
    }
    note.HasAccepted = accepted;
    note.IsOwnInvite = Base::EqualsIgnoringCase(invite.CreatorName, UserName);
    // If a guest declines an invitation, only the host sees the game as cancelled. The others wait until the host
    // decides how to continue.
    declined = note.IsOwnInvite ? declined : isCalledOff;
    note.Urgency = declined ? Priority::AbortedPrivateGame : accepted ? Priority::AcceptedInvite : Priority::GameInvite;
    ++(declined || accepted ? NumWaiting : NumReady);
    // An unanswered invitation that was called off counts as waiting, but stays under the ready filter.
    const bool isShown = !Filter.IsOn() || (accepted ? Filter.Waiting : Filter.Ready);
    if (isShown && !showExpiredGamesOnly) Notes.push_back(std::move(note));
}

void LobbyGames::AddCampaign(const Models::ActiveCampaign& game, const GlobalProgress& seen) {
    const bool isExpired = Now.Ticks - game.timeStamp().Ticks > HideAfterDays * Day;
    if (!isPcMenu && isExpired != showExpiredGamesOnly) return;
    if (game.DefinitionName.empty()) {
        return Add({.Urgency = Priority::IdleGame, .Time = game.timeStamp(), .IsDamaged = true, .Game = game}, false,
                   false, false);
    }
    const CampaignFacts facts = FindFacts(game);
    const auto own = std::ranges::find(game.PlayerStatuses, UserID, &Models::PlayerStatus::UserID);
    if (own == game.PlayerStatuses.end()) throw std::runtime_error("the player isn't part of the game");
    const bool wasSeen = seen.MpGameResults.contains(game.ID);
    const int occasion = GetSharedOccasion(game, *own);
    const bool isOn = !game.GameFinished && !game.Lost, isUnsent = isOn && UnsentYears.contains(game.ID);
    const bool owes = OwesBids(*own, occasion, facts.MaxOccasions) || OwesLevel(*own, occasion, facts.MaxOccasions);
    const bool needsPlayer = (game.GameFinished && !wasSeen) || (isOn && !isUnsent && owes);

    LobbyNote note{.Time = game.timeStamp(),
                   .Province = facts.Province,
                   .Deadline = game.turnEnd(),
                   .SeatsFilled = {game.SeatsFilled},
                   .IsPrivate = game.QueueType == Models::QueueType::Private,
                   .OwnRank = GetRank(seen.MpGameResults, game.ID, own->PlayerID, 0),
                   .Turn = game.PlayerOccasion,
                   .Money = game.Money,
                   .Stocks = game.Stocks,
                   .HasLost = game.Lost,
                   .IsNotSentYet = isUnsent,
                   .Game = game};
    for (size_t i = 0; i < game.PlayerStatuses.size(); ++i) {
        const Models::PlayerStatus& one = game.PlayerStatuses[i];
        if (&one == &*own) continue;
        const std::string name = i < game.PlayerNames.size() ? game.PlayerNames[i] : "";
        LobbyNote::Seat& seat = note.Others.emplace_back(name, FindState(game, one, occasion, facts.MaxOccasions),
                                                         GetRank(seen.MpGameResults, game.ID, one.PlayerID, 0));
        if (!one.IsBot || i >= game.TenantNames.size()) continue;
        seat.Name = game.TenantNames[i];
        if (!game.GameFinished) seat.LeftBy = name;  // a result names the AI that earned it
    }
    note.Urgency = needsPlayer         ? Priority::GameWithAction
                   : game.GameFinished ? Priority::FinishedGame
                                       : Priority::IdleGame;
    Add(std::move(note), needsPlayer, game.GameFinished, wasSeen);
}

void LobbyGames::AddSingleGame(const Models::SingleGameInfo& game, const GlobalProgress& seen) {
    const bool wasSeen = seen.MpSingleGameResults.contains(game.MatchID);
    const auto kept = UnsentResults.find(game.MatchID);
    const bool isUnsent = !game.Completed && !game.PlayedLevel && kept != UnsentResults.end();
    const bool needsPlayer = game.Completed ? !wasSeen : !game.PlayedLevel && !isUnsent;
    LobbyNote note{.Time = game.submissionThreshold(),
                   .Province = game.Area,
                   .Deadline = game.submissionThreshold(),
                   .IsPrivate = game.QueueType == Models::QueueType::Private,
                   .Money = isUnsent ? kept->second : 0,
                   .HasPlayed = game.PlayedLevel || isUnsent,
                   .IsNotSentYet = isUnsent,
                   .Game = game};
    const bool mayJoin = !game.Completed && !note.IsPrivate && Now.Ticks < game.JoinTimeThreshold;
    for (const auto& one : game.PlayerResults) {
        const int rank = GetRank(seen.MpSingleGameResults, game.MatchID, one.PlayerID, 1);
        if (one.UserID == UserID) {
            note.OwnRank = rank;
            if (!isUnsent) note.Money = one.Score;
        } else if (!one.IsOpenSpot) {
            const bool hasPlayed = one.HasPlayed || one.Score != 0 || game.Completed;
            note.Others.push_back(
                {one.Username, hasPlayed ? SeatState::Done : SeatState::Playing, rank, one.UserID < 0});
        } else if (mayJoin) {
            note.Others.push_back({});
        }
    }
    note.Urgency = needsPlayer      ? Priority::SingleGameWithAction
                   : game.Completed ? Priority::SingleFinishedGame
                                    : Priority::SingleIdleGame;
    Add(std::move(note), needsPlayer, game.Completed, wasSeen);
}

void LobbyGames::Add(LobbyNote note, bool needsPlayer, bool isFinished, bool wasSeen) {
    NumFinished += isFinished;
    NumReady += needsPlayer;
    NumWaiting += !isFinished && !needsPlayer;
    const bool isOld = Now.Ticks - note.Time.Ticks >= HideAfterDays * Day;
    const bool isShown = !Filter.IsOn() ? !isFinished || !wasSeen || !isOld
                                        : (Filter.Ready && needsPlayer) || (Filter.Finished && isFinished) ||
                                              (Filter.Waiting && !isFinished && !needsPlayer);
    if (isShown) Notes.push_back(std::move(note));
}

}  // namespace Gushmere::Client
