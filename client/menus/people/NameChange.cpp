#include "client/menus/people/NameChange.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "core/multiplayer/UserNames.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(NameChange);

bool UsernameIsNumbersOnly(const std::string& username) {
    return username.find_first_not_of("0123456789") == std::string::npos;
}

void ConfirmNewName(Engine::PromiseOwner owner, const std::string& name, std::function<void()> change) {
    if (UsernameIsNumbersOnly(MultiplayerManager::Instance()->Session.Username)) return change();
    GlobalPopupConfig warning = GlobalPopupConfig::Question(
        Localization::GetString("change_username_warning_body", {"newUsername", Engine::PlainText(name)}),
        "change_username_agree");
    warning.HeaderText = Localization::GetString("change_username_warning_header");
    warning.OkButtonCallback = {std::move(owner), std::move(change)};
    GlobalPopup::Display(std::move(warning));
}

Engine::Promise<> PostNewName(const std::string& name) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    return server.Ask(Endpoints::PostUsernameChange, {}, {name, 1, HalvaneSdkHelper::Instance()->ChannelNumber})
        .Then(Engine::NoOwner, [name, &server] { server.ChangeUserName(name); });
}

void NameChange::Created() {
    InputText->MostUnits = Multiplayer::LongestUserName;
    Listen(EditIcon->Clicked, [this] { Edit(true); });
    Listen(InputText->Ended, [this] {
        // Return and a click elsewhere confirm the name; Tab, which moves on, doesn't.
        const Engine::Input& input = GetApp().Input;
        input.IsEntered() || !input.GetTouches().empty() ? ChangeName(InputText->Text) : Edit(false);
    });
    Listen(MultiplayerManager::Instance()->ChangeUserEvent, [this](auto&, const auto& names) {
        if (GetNode().IsActive()) UsernameText->Text = names.New;  // inactive in other players' profiles
    });
    Edit(false);
}

void NameChange::Edit(bool edits) {
    UsernameText->GetNode().SetActive(!edits);
    EditIcon->GetNode().SetActive(!edits);
    InputText->GetNode().SetActive(edits);
    if (!edits) return;
    InputText->Text = MultiplayerManager::Instance()->Session.Username;  // the profile may show "You" instead
    InputText->Begin();
}

// Changes the name even if the profile is closed before the player has confirmed it.
void NameChange::ChangeName(const std::string& input) {
    Edit(false);
    const std::string& before = MultiplayerManager::Instance()->Session.Username;
    if (input.find_first_not_of(' ') == std::string::npos || input == before) return;
    ConfirmNewName(Engine::NoOwner, input, [input] {
        PostNewName(input).Catch(Engine::NoOwner, [](const std::exception& error) {
            GlobalPopupConfig refusal = GlobalPopupConfig::Notice(ExplainRefusal(error));
            refusal.HeaderText = Localization::GetString("name_change_error_header");
            GlobalPopup::Display(std::move(refusal));
        });
    });
}

}  // namespace Gushmere::Client
