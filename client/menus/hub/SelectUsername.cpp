#include "client/menus/hub/SelectUsername.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

// The window stays open for another try.
void TellNameRefused(GlobalPopup& popup, const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    const bool isExplained = refusal && Localization::KeyExists(refusal->Response.Body);
    popup.SetBodyText(Localization::GetString(isExplained ? refusal->Response.Body : "startup_no_connection"));
}

}  // namespace

void SelectMultiplayerUsername(Engine::PromiseOwner owner, std::function<void()> next) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    if (server.Session.Username.find_first_not_of("0123456789") != std::string::npos) return next();
    GlobalPopupConfig config = GlobalPopupConfig::Notice(Localization::GetString("select_username"));
    config.InputPlaceholderText = Localization::GetString("enter_username_placeholder");
    config.HasInputField = config.HasCloseButton = config.DontCloseOnOk = true;
    config.OkButtonCallback = {
        owner, [owner, next = std::move(next), &server](const GlobalPopupOutput& output) {
            const std::string name = output.textboxOutput;
            const Engine::Handle<GlobalPopup> popup = *output.popUp;
            popup->okButton->Interactable = false;
            server.Ask(Endpoints::RequestHalvaneUsername, {}, {name, 1, HalvaneSdkHelper::ChannelNumber})
                .Then(owner,
                      [&server, name, popup, next](const Models::RequestHalvaneUser&) {
                          server.ChangeUserName(name);
                          if (popup) popup->Destroy();
                          next();
                      })
                .Catch(owner, [popup](const std::exception& error) {
                    if (!popup) return;
                    popup->okButton->Interactable = true;
                    TellNameRefused(*popup, error);
                });
        }};
    GlobalPopup::Display(std::move(config)).inputField->MostUnits = 12;
}

}  // namespace Gushmere::Client
