#include "client/online/Refusals.hpp"

#include "base/Log.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

void TellRefusal(const std::exception& error) {
    if (NoConnectionPopup::ShowIfNetworkError(error)) return;
    Base::Log("Refusals").Warn("{}", error.what());
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    const bool isExplained =
        request && request->Response.Status == 400 && Localization::KeyExists(request->Response.Body);
    GlobalPopup::Display(Localization::GetString(isExplained ? request->Response.Body : "online_refused"));
}

}  // namespace Gushmere::Client
