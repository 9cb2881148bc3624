#include "client/app/WaitingResults.hpp"

#include <algorithm>
#include <ranges>
#include <string_view>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

using Engine::NoOwner;
constexpr Base::Log ResultLog("WaitingResults");
constexpr float LongestPause = 60;  // the maximum time between two attempts, in seconds
constexpr auto MatchSlot = SingleGameSaveType::MultiplayerSingleGame;

MultiplayerManager& Server() { return *MultiplayerManager::Instance(); }
SavefileHelper& Saves() { return *SavefileHelper::Instance(); }

// The number of listed games whose results are looked for. Each one needs memory, and a server could invent new ones.
constexpr size_t MostGames = 1'000;

// The reasons for which a server rejects a result permanently, because something is wrong with the result itself. After
// any other refusal, such as one about the server's own files, the result stays valid and is sent again.
constexpr std::string_view FinalReasons[]{
    "campaign_submitgame_no_estate", "level_not_accepted", "singlegame_already_played", "singlegame_time_is_up",
    "challenge_already_played",      "challenge_is_over",  "challenge_recording_known"};

bool IsFinal(const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    return refusal && refusal->Response.Status == 400 && std::ranges::count(FinalReasons, refusal->Response.Body) > 0;
}

// Returns whether the player still takes part in a game whose server says that it wasn't found. The answer could also
// come from a proxy, so only a list of games without this one proves it.
Engine::Promise<bool> IsInGame(const WaitingResults::Game& game) {
    const auto isListed = [game = game.ID](const auto& list, auto id) {
        return Server().Ask(list, {}, {}, {.ShowSpinner = false}).Then(NoOwner, [game, id](const auto& games) {
            return std::ranges::count(games, game, id) > 0;
        });
    };
    return game.Kind == WaitingResults::Kind::Match
               ? isListed(Endpoints::GetActiveSingleGames, &Models::SingleGameInfo::MatchID)
               : isListed(Endpoints::GetActiveCampaigns, &Models::ActiveCampaign::ID);
}

Engine::Promise<> Post(const WaitingResults::Game& game, const WaitingResults::Result& result) {
    switch (game.Kind) {
        case WaitingResults::Kind::Challenge:
            return Server().SumbitChallengeScore(std::get<ChallengeSubmission>(result));
        case WaitingResults::Kind::Match:
            return Server().SubmitSingleGame(game.ID, game.Server, std::get<LevelProgressData>(result));
        case WaitingResults::Kind::CampaignYear:
            return MultiplayerCampaign::Instance()->SendLevel(game.ID, std::get<LevelProgressData>(result),
                                                              game.Server);
    }
    throw std::logic_error("no such kind of result");
}

void Remove(const WaitingResults::Game& game, const WaitingResults::Result& result, bool isBooked) {
    switch (game.Kind) {
        case WaitingResults::Kind::Challenge:
            if (!WaitingResults::IsChallengeWaiting(game.ID)) break;
            // The misspelling is required.
            ResultLog.Info("{}", isBooked ? "deleting submission after succesfull resubmission"
                                          : "Deleting submission after request exception");
            Saves().DeleteChallengeSubmission();
            break;
        case WaitingResults::Kind::Match:
            // Archives a refused level. Its backup is removed too, so that the player can play the match from the
            // start.
            if (!isBooked) Saves().ArchiveSingleGameSave(MatchSlot, game.ID);
            Saves().DeleteSingleGameSave(MatchSlot, game.ID);
            break;
        case WaitingResults::Kind::CampaignYear:
            CampaignManager::Instance()->DropFinishedLevel(game.ID, std::get<LevelProgressData>(result).Occasion);
            if (isBooked) MultiplayerCampaign::Instance()->Moved.Raise(*MultiplayerCampaign::Instance(), game.ID);
            break;
    }
}

// The server's final decision about a result.
struct Verdict {
    bool IsBooked = false;
    bool HasLeft = false;  // whether the player has lost their seat in the game
    std::string Reason{};  // why the result doesn't count
};

// Sends a result once, as soon as it is on the disk. Otherwise a player whose game crashes could play on from an older
// save, with a result that differs from the server's. Doesn't wait for a disk that can't be written. Fails if the
// result must be sent again.
Engine::Promise<Verdict> Submit(const WaitingResults::Game& game, const WaitingResults::Result& result) {
    const auto sent = PromiseTimer::Instance()
                          ->WaitWhile(NoOwner, [](const auto&) { return Saves().IsWriting(); })
                          .Then(NoOwner,
                                [game, result, player = Server().GetPlayer()] {
                                    if (player != Server().GetPlayer())
                                        throw std::runtime_error("The player has logged out.");
                                    return Post(game, result);
                                })
                          .Then(NoOwner, [] { return Verdict{.IsBooked = true}; });
    return Recover(sent, NoOwner, [game](const std::exception& error) {
        if (IsFinal(error)) return Engine::Promise<Verdict>::Resolved({.Reason = ExplainRefusal(error)});
        if (Engine::GetStatus(error) != 404 || game.Kind == WaitingResults::Kind::Challenge) throw;
        // As long as the list of games can't be loaded, the player counts as taking part.
        const auto assume = [](const std::exception&) { return Engine::Promise<bool>::Resolved(true); };
        const auto decide = [failure = std::current_exception()](bool isInGame) {
            if (isInGame) std::rethrow_exception(failure);
            return Verdict{.HasLeft = true};
        };
        return Recover(IsInGame(game), NoOwner, assume).Then(NoOwner, decide);
    });
}

// Tells the player why the server has refused a year's result. If the server still waits for that year, the player can
// play it again.
void ReportYearRefusal(int campaign, int occasion, const std::string& reason) {
    const auto findText = [=](const std::vector<Models::ActiveCampaign>& campaigns) {
        for (const Models::ActiveCampaign& game : campaigns) {
            for (const Models::PlayerStatus& player : game.PlayerStatuses) {
                if (game.ID != campaign || player.UserID != Server().Session.UserID) continue;
                if (player.PlayerOccasion == occasion && player.LatestLevelPlayedOccasion < occasion)
                    return Localization::GetString("mp_level_again");
            }
        }
        return reason;
    };
    Server()
        .Ask(Endpoints::GetActiveCampaigns, {}, {}, {.ShowSpinner = false})
        .Then(NoOwner, [findText](const auto& campaigns) { GlobalPopup::Display(findText(campaigns)); })
        .Catch(NoOwner, [reason](const std::exception&) { GlobalPopup::Display(reason); });
}

void ReportRefusal(const WaitingResults::Game& game, const WaitingResults::Result& result, const Verdict& verdict) {
    const auto tell = [](const std::string& text) { GlobalPopup::Display(text); };
    switch (game.Kind) {
        case WaitingResults::Kind::Challenge:
            return tell(Localization::GetString("challenge_score_refused", {"reason", verdict.Reason}));
        case WaitingResults::Kind::Match:
            return tell(verdict.HasLeft ? Localization::GetString("singlegame_time_is_up") : verdict.Reason);
        case WaitingResults::Kind::CampaignYear:
            if (!verdict.HasLeft)
                return ReportYearRefusal(game.ID, std::get<LevelProgressData>(result).Occasion, verdict.Reason);
            // If the campaign is open, the loading screen of its town tells the player.
            if (CampaignManager::Instance()->MultiplayerGameID == game.ID) return;
            MultiplayerCampaign::Instance()->HasAnnouncedLostSeat = true;
            return tell(Localization::GetString("mp_seat_lost"));
    }
}

}  // namespace

WaitingResults::Place WaitingResults::GetPlace(const Game& game) { return {Server().GetPlayer(), game.Kind, game.ID}; }

std::string WaitingResults::DescribeDelay(const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    const bool isSaved = !Saves().HasFailedWrites();
    if (!refusal || refusal->IsNetworkError())
        return Localization::GetString(isSaved ? "result_kept" : "result_unsaved");
    return ExplainRefusal(error) + "<br>" + Localization::GetString(isSaved ? "result_waits" : "result_unsaved");
}

bool WaitingResults::IsChallengeWaiting(int challengeID) {
    const auto score = Saves().LoadChallengeSubmission();
    return score && score->ChallengeID == challengeID;
}

std::optional<LevelProgressData> WaitingResults::FindMatch(int match) {
    const auto save = Saves().LoadSingleGameSave(MatchSlot, match);
    return save && save->LevelProgressData && save->LevelProgressData->IsFinishedLevel ? save->LevelProgressData
                                                                                       : std::nullopt;
}

const std::optional<LevelProgressData>& WaitingResults::Look(const Game& game) {
    if (levels.size() > MostGames) std::erase_if(levels, [](const auto& known) { return !known.second; });
    const auto [found, isNew] = levels.try_emplace(GetPlace(game));
    if (isNew) {
        found->second =
            game.Kind == Kind::Match ? FindMatch(game.ID) : CampaignManager::Instance()->FindFinishedLevel(game.ID);
    }
    return found->second;
}

// ---- Sending

Engine::Promise<bool> WaitingResults::Send(const Game& game, const Result& result) {
    const Place place = GetPlace(game);
    if (const auto* level = std::get_if<LevelProgressData>(&result)) levels[place] = *level;
    const auto former = attempts.find(place);
    if (former != attempts.end() && !former->second.Answer.IsSettled()) return former->second.Answer;

    Attempt& attempt = attempts[place];
    ++attempt.Number;
    attempt.Server = game.Server;
    const auto settled = Submit(game, result).Then(NoOwner, [=, this](const Verdict& verdict) {
        attempts.erase(place);
        levels.erase(place);
        // If the player has logged out, their files aren't changed, and the result is sent again after the next login.
        if (place != GetPlace(game)) return verdict.IsBooked;
        Remove(game, result, verdict.IsBooked);
        Settled.Raise(*this, game);
        if (!verdict.IsBooked) ReportRefusal(game, result, verdict);
        return verdict.IsBooked;
    });
    attempt.Answer = Recover(settled, NoOwner, [=, this](const std::exception& error) {
        if (place != GetPlace(game)) {  // the player has logged out
            attempts.erase(place);
            return Engine::Promise<bool>::Resolved(false);
        }
        ResultLog.Warn("A result waits for its server: {}", error.what());
        if (attempts.contains(place)) TryLater(place, game, result);
        throw;
    });
    return attempt.Answer;
}

// Schedules the next attempt to send a result. The delay grows with each failure. Results are only sent while a menu is
// open, because the message about a refused result would interrupt a game.
void WaitingResults::TryLater(const Place& place, const Game& game, const Result& result) {
    const Attempt& last = attempts.at(place);
    PromiseTimer::Instance()->WaitFor(last.Pause).Then(NoOwner, [=, this, number = last.Number] {
        const auto attempt = attempts.find(place);
        if (attempt == attempts.end() || attempt->second.Number != number) return;
        if (place != GetPlace(game)) return static_cast<void>(attempts.erase(attempt));
        if (!GetRunningApp().FindScene(SceneNames::MenuSceneName)) return TryLater(place, game, result);
        attempt->second.Pause = std::min(attempt->second.Pause * 2, LongestPause);
        if (game.Kind == Kind::Challenge) ResultLog.Info("retry submitting challenge score");
        Send(game, result).Catch(NoOwner, [](const std::exception&) {});
    });
}

// Sends a waiting result, unless Send has already tried this on the same server: it repeats failed attempts itself.
void WaitingResults::SendAgain(const Game& game, const Result& result) {
    const auto last = attempts.find(GetPlace(game));
    if (last != attempts.end() && last->second.Server == game.Server) return;
    Send(game, result).Catch(NoOwner, [](const std::exception&) {});
}

void WaitingResults::SendChallenge() {
    const auto score = Saves().LoadChallengeSubmission();
    if (!score) return;
    ResultLog.Info("try submitting challenge");
    SendAgain({Kind::Challenge, score->ChallengeID}, *score);
}

std::map<int, int> WaitingResults::SendListed(const std::vector<Models::SingleGameInfo>& games) {
    std::map<int, int> earned;
    for (const Models::SingleGameInfo& game : games | std::views::take(MostGames)) {
        const Game match{Kind::Match, game.MatchID, game.ServerAddress};
        const auto level = game.PlayedLevel ? std::nullopt : Look(match);
        if (!level) continue;
        earned[game.MatchID] = level->Score;
        SendAgain(match, *level);
    }
    return earned;
}

std::map<int, int> WaitingResults::SendListed(const std::vector<Models::ActiveCampaign>& campaigns) {
    std::map<int, int> earned;
    for (const Models::ActiveCampaign& game : campaigns | std::views::take(MostGames)) {
        const auto own = std::ranges::find(game.PlayerStatuses, Server().Session.UserID, &Models::PlayerStatus::UserID);
        const Game campaign{Kind::CampaignYear, game.ID, game.CampaignServerUrl};
        const auto level = own == game.PlayerStatuses.end() ? std::nullopt : Look(campaign);
        if (!level) continue;
        // Uses the local result, because the server only knows the profit after the player has finished the year.
        if (level->Occasion == own->PlayerOccasion) earned[game.ID] = level->Score;
        SendAgain(campaign, *level);
    }
    return earned;
}

}  // namespace Gushmere::Client
