#include "client/campaign/MpCampaignRequestClientWrapper.hpp"

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/promises/PromiseTimer.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

void MpCampaignRequestClientWrapper::HandleException(const std::exception& error, int retries,
                                                     std::function<void()> tryAgain,
                                                     std::function<void(std::exception_ptr)> giveUp) {
    const auto fail = [giveUp](std::exception_ptr failure) {
        giveUp(std::move(failure));
        MultiplayerCampaign& campaign = *MultiplayerCampaign::Instance();
        campaign.RequestFailed.Raise(campaign, CampaignManager::Instance()->MultiplayerGameID);
    };
    const auto* refused = dynamic_cast<const Engine::HttpError*>(&error);
    if (!refused || refused->Response.Status != MIGRATING_CODE || retries == 0) return fail(std::current_exception());
    Base::Log("MpCampaignRequestClientWrapper")
        .Info("Got migration response, retrying request in {} seconds", RETRY_DELAY);
    PromiseTimer::Instance()
        ->WaitFor(RETRY_DELAY)
        .Then(Engine::NoOwner, [] { return CampaignManager::Instance()->FindServer(); })
        .Then(Engine::NoOwner, [tryAgain](const std::string&) { tryAgain(); })
        .Catch(Engine::NoOwner, [fail](const std::exception&) { fail(std::current_exception()); });
}

}  // namespace Gushmere::Client
