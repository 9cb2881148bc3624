#include "client/publisher/CloseApplicationDialog.hpp"

#include "client/foundation/running/QuitButton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/HalvaneWrapper.hpp"

namespace Gushmere::Client {

void CloseApplicationDialog::Show() {
    HalvaneWrapper* publisher = HalvaneWrapper::Instance();
    if (!publisher) return;
    if (publisher->GetProperties(PropEnum::exitGame) == "1") {
        publisher->Quit([](const std::string&) { DisplayPopup(); });
    } else {
        publisher->Quit([](const std::string&) { QuitButton::Instance()->Go(); });
    }
}

void CloseApplicationDialog::DisplayPopup() {
    if (open) return;
    GlobalPopupConfig config =
        GlobalPopupConfig::Question(Localization::GetString("quit_confirmation"), "startup_quit");
    config.OkButtonCallback = {Engine::NoOwner, [] { QuitButton::Instance()->Go(); }};
    config.PopupClosedCallback = {Engine::NoOwner, [] { open = {}; }};
    open = GlobalPopup::Display(std::move(config));
}

}  // namespace Gushmere::Client
