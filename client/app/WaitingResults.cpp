#include "client/app/WaitingResults.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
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

// Returns whether the server has rejected a result permanently. This is only certain if the game knows the stated
// reason, because other servers, such as proxies, may answer with an error of their own. "bad_request" doesn't count,
// because it says nothing about the result.
bool IsFinal(const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    return refusal && refusal->Response.Status == 400 && refusal->Response.Body != "bad_request" &&
           Localization::KeyExists(refusal->Response.Body);
}

Engine::Promise<> Post(const WaitingResults::Game& game, const WaitingResults::Result& result) {
    switch (game.Kind) {
        case WaitingResults::Kind::Challenge:
            return Server().SubmitChallengeScore(std::get<ChallengeSubmission>(result));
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
            if (WaitingResults::IsChallengeWaiting(game.ID)) Saves().DeleteChallengeSubmission();
            break;
        case WaitingResults::Kind::Match:
            isBooked ? Saves().DeleteSingleGameSave(MatchSlot, game.ID)
                     : Saves().ArchiveSingleGameSave(MatchSlot, game.ID);
            break;
        case WaitingResults::Kind::CampaignYear:
            CampaignManager::Instance()->DropFinishedLevel(game.ID, std::get<LevelProgressData>(result).Occasion);
            if (isBooked) MultiplayerCampaign::Instance()->Moved.Raise(*MultiplayerCampaign::Instance(), game.ID);
            break;
    }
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

void ReportRefusal(const WaitingResults::Game& game, const WaitingResults::Result& result, const std::string& reason) {
    switch (game.Kind) {
        case WaitingResults::Kind::Challenge:
            return static_cast<void>(
                GlobalPopup::Display(Localization::GetString("challenge_score_refused", {"reason", reason})));
        case WaitingResults::Kind::Match:
            return static_cast<void>(GlobalPopup::Display(reason));
        case WaitingResults::Kind::CampaignYear:
            return ReportYearRefusal(game.ID, std::get<LevelProgressData>(result).Occasion, reason);
    }
}

}  // namespace

WaitingResults::Place WaitingResults::GetPlace(const Game& game) { return {Server().GetPlayer(), game.Kind, game.ID}; }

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
    Engine::Promise<bool> answer;
    attempt.Answer = answer;
    // Removes a result that the server has accepted or refused. If the player has logged out, their files aren't
    // changed, and the result is sent again after the next login.
    const auto settle = [=, this](bool isBooked) {
        attempts.erase(place);
        levels.erase(place);
        if (place != GetPlace(game)) return;
        Remove(game, result, isBooked);
        Settled.Raise(*this, game);
    };
    Post(game, result)
        .Then(NoOwner,
              [=]() mutable {
                  settle(true);
                  answer.Resolve(true);
              })
        .Catch(NoOwner, [=, this](const std::exception& error) mutable {
            if (!IsFinal(error) || place != GetPlace(game)) {
                ResultLog.Warn("A result waits for its server: {}", error.what());
                TryLater(place, game, result);
                return answer.Reject(std::current_exception());
            }
            settle(false);
            ReportRefusal(game, result, ExplainRefusal(error));
            answer.Resolve(false);
        });
    return answer;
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
    if (const auto score = Saves().LoadChallengeSubmission()) SendAgain({Kind::Challenge, score->ChallengeID}, *score);
}

std::map<int, int> WaitingResults::SendListed(const std::vector<Models::SingleGameInfo>& games) {
    std::map<int, int> earned;
    for (const Models::SingleGameInfo& game : games) {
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
    for (const Models::ActiveCampaign& game : campaigns) {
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
