/*
 * Decides what happens after a request about an online campaign has failed. If the status is
 * MIGRATING_CODE, FindNewServer waits and looks up the game's server again; otherwise it turns an
 * HTTP error into a CampaignRequestError that carries the game and the question. Its caller, Try,
 * repeats the request with one retry less. IsSeatLost and ExplainEnd read that error to tell
 * whether the player can go on.
 */
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Refusals.hpp"

namespace Gushmere::Client {

bool CampaignRequestError::IsSeatLost() const {
    const bool hasSharedAnswer = Question == Endpoints::GetCampaignStatus.Name ||
                                 Question == Endpoints::GetOccasionData.Name ||
                                 Question == Endpoints::GetActiveCampaigns.Name;
    return Response.Status == 404 && hasSharedAnswer;
}

std::string CampaignRequestError::ExplainEnd() const {
    constexpr int Forbidden = 403;  // the server's HTTP status if the account has been banned
    if (IsSeatLost()) return Localization::GetString("mp_seat_lost");
    return Response.Status == Forbidden ? ExplainRefusal(*this) : "";
}

MpCampaignRequestClientWrapper::Game MpCampaignRequestClientWrapper::OpenGame(std::string_view question) {
    return {CampaignManager::Instance()->MultiplayerGameID, MultiplayerCampaign::Instance()->CampaignServerUrl,
            question};
}

Engine::Promise<std::string> MpCampaignRequestClientWrapper::FindNewServer(const std::exception& error,
                                                                           const Game& game, int retries) {
    // Captures the game by value, since it also runs after the wait, when the caller's reference
    // may be gone. The bare throw passes other errors on unchanged and needs an exception that is
    // being handled.
    const auto fail = [game](const std::exception& failure) -> Engine::Promise<std::string> {
        const auto* request = dynamic_cast<const Engine::HttpError*>(&failure);
        if (request) throw CampaignRequestError(*request, game.ID, game.Question);
        throw;
    };
    // With MAX_RETRIES = 5, a game that keeps answering MIGRATING_CODE is asked six times, with
    // five waits of 3 seconds in between, before the error reaches the caller.
    if (Engine::GetStatus(error) != MIGRATING_CODE || retries == 0) return fail(error);
    Base::Log("MpCampaignRequestClientWrapper")
        .Info("Got migration response, retrying request in {{RETRY_DELAY}} seconds");  // the line has these braces
    const auto found = PromiseTimer::Instance()->WaitFor(RETRY_DELAY).Then(Engine::NoOwner, [game] {
        const bool isSame = game.Player == MultiplayerManager::Instance()->GetPlayer();
        if (!isSame) throw std::runtime_error("Another player has logged in meanwhile.");
        return MultiplayerCampaign::Instance()->FindServer(game.ID);
    });
    return Recover(found, Engine::NoOwner, fail);
}

}  // namespace Gushmere::Client
