/*
 * Decides whether a logged-in player may go online and, if the name isn't sufficient yet, opens a
 * window that asks for one. The access check ends in the name check, which calls `next` at once or
 * leaves that to the window. A typed name is first tested locally and then sent to the server, and
 * `next` runs after the server has accepted it. A refused name leaves the window open, except when
 * the account already has a name, which is then fetched instead.
 */
#include "client/menus/hub/SelectUsername.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/people/NameChange.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "core/multiplayer/UserNames.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

// The body of the server's refusal is compared with this string, which is also the key of the text
// shown for it.
constexpr const char* HasNameAlready = "already_has_username";

static GlobalPopupConfig MakeWindow(const char* textKey) {
    GlobalPopupConfig config = GlobalPopupConfig::Notice(Localization::GetString(textKey));
    config.OkButtonText = Localization::GetString("confirm");
    config.HasCloseButton = true;
    return config;
}

// Uses the name that the player has chosen on another device.
static void TakeNameFromServer(GlobalPopup& popup) {
    popup.Destroy();
    GlobalPopup::Display(MakeWindow(HasNameAlready));
    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.Ask(Endpoints::FindUser, {{"id", std::to_string(server.Session.UserID)}})
        .Then(Engine::NoOwner, [&server](const Models::FindUser& user) { server.ChangeUserName(user.DisplayName); });
}

// Shows why the name was refused. The window stays open for another attempt.
static void ShowNameRefused(GlobalPopup& popup, const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    // The window is destroyed in this case, so the function must return before it touches `popup`
    // again.
    if (refusal && refusal->Response.Body == HasNameAlready) return TakeNameFromServer(popup);
    popup.SetBodyText(ExplainRefusal(error));
}

static void SendName(Engine::PromiseOwner owner, GlobalPopup& window, const std::string& name,
                     std::function<void()> next) {
    // A handle is kept instead of the reference because the window may be gone when the answer
    // arrives; both callbacks test it before use.
    const Engine::Handle<GlobalPopup> popup = window;
    const auto wait = [popup](bool waits) {
        if (!popup) return;
        popup->loadingIndicator->SetActive(waits);
        popup->okButton->Interactable = popup->closeButton->Interactable = !waits;
    };
    wait(true);
    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.Ask(Endpoints::RequestHalvaneUsername, {}, {name, 1, HalvaneSdkHelper::Instance()->ChannelNumber})
        .Then(owner,
              [&server, name, popup, next = std::move(next)](const Models::RequestHalvaneUser&) {
                  server.ChangeUserName(name);
                  if (popup) popup->Destroy();
                  next();
              })
        .Catch(owner, [popup, wait](const std::exception& error) {
            // Must come before ShowNameRefused, which can leave the window open for another
            // attempt and so needs its buttons enabled.
            wait(false);
            if (popup) ShowNameRefused(*popup, error);
        });
}

void SelectMultiplayerUsername(Engine::PromiseOwner owner, std::function<void()> next) {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    if (!server.IsAllowedUsername || !UsernameIsNumbersOnly(server.Session.Username)) return next();
    GlobalPopupConfig config = MakeWindow("select_username");
    config.InputPlaceholderText = Localization::GetString("enter_username_placeholder");
    config.HasInputField = config.DontCloseOnOk = true;
    config.OkButtonCallback = {owner, [owner, next = std::move(next)](const GlobalPopupOutput& output) {
                                   const std::string fault = Multiplayer::FindNameFault(output.textboxOutput);
                                   // `next` is copied here, not moved: a refused name leaves the
                                   // window open, and the following attempt needs it again.
                                   if (fault.empty()) return SendName(owner, *output.popUp, output.textboxOutput, next);
                                   output.popUp->SetBodyText(Localization::GetString(fault));
                               }};
    GlobalPopup::Display(std::move(config)).inputField->MostUnits = Multiplayer::LongestUserName;
}

void CheckOnlineAccess(Engine::PromiseOwner owner, std::function<void()> next) {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    const Versions& versions = *Versions::Instance();
    // A server version of 0 or less skips this test. Otherwise an outdated game ends here without
    // calling `next`.
    if (versions.ServerGameVersion > 0 && !versions.CheckGameVersionUpToDate()) return;
    if (server.Session.Blocked)
        return static_cast<void>(GlobalPopup::Display(Localization::GetString("login_blocked")));
    if (server.BaseURL == InternalServerAddress) return next();  // names aren't necessary on the internal server
    SelectMultiplayerUsername(std::move(owner), std::move(next));
}

}  // namespace Gushmere::Client
