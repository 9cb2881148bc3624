#include "client/online/Refusals.hpp"

#include "base/Log.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

std::string ExplainRefusal(const std::exception& error) {
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    if (request && request->IsNetworkError()) return Localization::GetString("startup_no_connection");
    const bool isExplained =
        request && request->Response.Status == 400 && Localization::KeyExists(request->Response.Body);
    return Localization::GetString(isExplained ? request->Response.Body : "online_refused");
}

void TellRefusal(const std::exception& error) {
    if (NoConnectionPopup::ShowIfNetworkError(error)) return;
    Base::Log("Refusals").Warn("{}", error.what());
    GlobalPopup::Display(ExplainRefusal(error));
}

}  // namespace Gushmere::Client
