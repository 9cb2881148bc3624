#include "client/online/RequestIndicator.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(RequestIndicator);

void RequestIndicator::Created() {
    animation->SetActive(false);
    if (auto* server = MultiplayerManager::Instance()) {
        Listen(server->RequestStarted, [this](auto&, const RequestHelper& options) { RequestStarted(options); });
    }
}

void RequestIndicator::RequestStarted(const RequestHelper& options) {
    if (!options.ShowSpinner) return;
    animation->SetActive(true);
    lastRequestStart = GetClock().RealTime;
    lastRequestTimeout = options.Timeout.value_or(0);
    lastRequestRetries = options.Retries;
}

std::string RequestIndicator::GetMessage(double elapsed) const {
    constexpr double SilentSeconds = 4, DotsASecond = 5, MostDots = 3;
    if (elapsed <= SilentSeconds || lastRequestTimeout < 1) return {};
    const auto dots = static_cast<size_t>(std::ceil(std::fmod(elapsed * DotsASecond, MostDots)));
    std::string text = Localization::GetString("webrequest_waiting") + std::string(dots, '.');
    const int tries = std::clamp(static_cast<int>(elapsed / lastRequestTimeout), 0, std::max(0, lastRequestRetries));
    if (tries > 0)
        text += "<br>" + Localization::GetString("webrequest_waiting_retries", {"retries", std::to_string(tries)});
    return text;
}

void RequestIndicator::Update() {
    const MultiplayerManager* server = MultiplayerManager::Instance();
    const double elapsed = GetClock().RealTime - lastRequestStart;
    const bool waits = server && server->SpinnerRequestCount > 0;
    requestNotification->Text = waits ? GetMessage(elapsed) : std::string();
    requestNotification->GetNode().SetActive(!requestNotification->Text.empty());
    if (!waits && elapsed > minDisplaySeconds) animation->SetActive(false);
}

}  // namespace Gushmere::Client
