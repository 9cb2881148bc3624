#include "client/foundation/popups/PromiseExtensions.hpp"

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

void DisplayPopupOnRequestException(const std::exception& error, bool debug) {
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    if (!request) throw;
    Base::Log("PromiseExtensions").Error("{}", error.what());
    if (request->Response.Status != 400) return;
    const std::string& answer = request->Response.Body;
    if (Localization::IsRefusal(answer)) {
        GlobalPopup::Display(Localization::GetString(answer));
    } else if (debug && !answer.empty()) {
        GlobalPopup::Display(Engine::PlainText(answer));
    }
}

std::function<void(const std::exception&)> ContinueOnNotFound(std::function<void()> action) {
    return [action = std::move(action)](const std::exception& error) {
        if (Engine::GetStatus(error) != 404) throw;
        if (action) action();
    };
}

}  // namespace Gushmere::Client
