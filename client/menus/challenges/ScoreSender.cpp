/*
 * Brings the score saved on the disk to the server and repeats this until it is accepted or
 * finally refused. Send starts Post; a failure that may pass leads to TryLater, which comes back
 * to Post after a growing pause. The saved score is read afresh for each attempt, so one that has
 * been deleted meanwhile isn't sent again.
 */
#include "client/menus/challenges/ScoreSender.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log SenderLog("ScoreSender");
constexpr float FirstPause = 2, LongestPause = 60;

// All else may be different in a minute: a server that starts, a login that has expired.
bool IsFinal(const std::exception& error) {
    // An error without an HTTP response gives a null pointer here and so counts as temporary.
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    return refusal && (refusal->Response.Status == 400 || refusal->Response.Status == 404);
}

}  // namespace

bool ScoreSender::IsWaiting(int challengeID) {
    const auto score = SavefileHelper::Instance()->LoadChallengeSubmission();
    return score && score->ChallengeID == challengeID;
}

void ScoreSender::Send(int challengeID) {
    challenge = challengeID;
    pause = FirstPause;
    // Outdates a timer that TryLater may have running, so that it can't post as well. A submission
    // that is under way is left to finish.
    ++waits;
    if (!isUnderWay) Post();
}

void ScoreSender::Post() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    MultiplayerManager& server = *MultiplayerManager::Instance();
    if (!server.LoggedIn()) return;
    const auto score = saves.LoadChallengeSubmission();
    if (!score) return;
    // A score of the right challenge is dropped too if Plays rejects the version of its replay.
    if (score->ChallengeID != challenge || !Versions::Instance()->Plays(score->ReplayVersion)) {
        SenderLog.Info("The score of an earlier challenge comes too late.");
        saves.DeleteChallengeSubmission();
        return TellIfLost(score->ChallengeID);
    }
    isUnderWay = true;
    // Keeps the challenge and user from the time of sending. When the answer comes, someone else
    // may be logged in or another challenge's score may be saved, and that one must not be
    // deleted.
    const auto settle = [this, &saves, id = score->ChallengeID, user = saves.GetUserID()] {
        if (saves.GetUserID() != user) return;  // whose score is it now?
        if (IsWaiting(id)) saves.DeleteChallengeSubmission();
        Sent.Raise(*this, id);
    };
    server.SubmitChallengeScore(*score)
        .Finally(owner, [this] { isUnderWay = false; })
        .Then(owner, settle)
        .Catch(owner, [this, settle](const std::exception& error) {
            SenderLog.Info("The challenge's score isn't accepted: {}", error.what());
            if (!IsFinal(error)) return TryLater();
            settle();
            GlobalPopup::Display(Localization::GetString("challenge_score_refused", {"reason", ExplainRefusal(error)}));
        });
}

// Perhaps it had arrived, and only the answer got lost.
void ScoreSender::TellIfLost(int earlier) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    // If the server knows the score, nothing is shown. The last handler swallows the remaining
    // errors, as they don't tell whether the score was lost.
    server
        .Ask(Endpoints::GetChallengeScore,
             {{"userid", std::to_string(server.Session.UserID)}, {"challengeid", std::to_string(earlier)}}, {},
             {.ShowSpinner = false})
        .Then(owner, [](const Models::GetChallengeScore&) {})
        .Catch(owner, ContinueOnNotFound([] {
                   GlobalPopup::Display(Localization::GetString(
                       "challenge_score_refused", {"reason", Localization::GetString("challenge_is_over")}));
               }))
        .Catch(owner, [](const std::exception&) {});
}

void ScoreSender::TryLater() {
    PromiseTimer::Instance()->WaitFor(pause).Then(owner, [this, wait = ++waits] {
        if (wait != waits || isUnderWay) return;
        IsWaiting(challenge) ? Post() : Sent.Raise(*this, challenge);  // the level's own try may have got through
    });
    // The timer above has already taken the old value. Starting at 2, the pauses are 2, 4, 8, 16,
    // 32 and then 60, since 64 is cut to the limit.
    pause = std::min(pause * 2, LongestPause);
}

}  // namespace Gushmere::Client
