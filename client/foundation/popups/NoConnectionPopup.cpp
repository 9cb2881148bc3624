#include "client/foundation/popups/NoConnectionPopup.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

GlobalPopup& NoConnectionPopup::Display(const char* textKey) {
    if (openPopup) return *openPopup;
    GlobalPopupConfig config = GlobalPopupConfig::Notice(Localization::GetString(textKey));
    config.HasCloseButton = config.ShowSmallWindow = true;
    config.PopupClosedCallback = {Engine::NoOwner, [] { openPopup = {}; }};
    openPopup = GlobalPopup::Display(std::move(config));
    return *openPopup;
}

GlobalPopup* NoConnectionPopup::ShowIfNetworkError(const std::exception& error, const char* textKey) {
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    if (!request || !request->IsNetworkError()) return nullptr;
    const bool isAnother = request->Response.Failure == Engine::HttpFailure::Unproven;
    return &Display(isAnother ? "startup_other_answers" : textKey);
}

}  // namespace Gushmere::Client
