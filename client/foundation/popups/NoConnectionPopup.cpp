#include "client/foundation/popups/NoConnectionPopup.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

GlobalPopup& NoConnectionPopup::Display() {
    if (openPopup) return *openPopup;
    GlobalPopupConfig config = GlobalPopupConfig::Notice(Localization::GetString("startup_no_connection"));
    config.HasCloseButton = config.ShowSmallWindow = true;
    config.PopupClosedCallback = {Engine::NoOwner, [] { openPopup = {}; }};
    openPopup = GlobalPopup::Display(std::move(config));
    return *openPopup;
}

GlobalPopup* NoConnectionPopup::ShowIfNetworkError(const std::exception& error) {
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    return request && request->IsNetworkError() ? &Display() : nullptr;
}

}  // namespace Gushmere::Client
