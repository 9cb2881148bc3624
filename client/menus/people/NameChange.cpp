#include "client/menus/people/NameChange.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "core/multiplayer/UserNames.hpp"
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
    Listen(InputText->Ended, [this] { ChangeName(InputText->Text); });
    Edit(false);
}

void NameChange::Edit(bool edits) {
    UsernameText->GetNode().SetActive(!edits);
    EditIcon->GetNode().SetActive(!edits);
    InputText->GetNode().SetActive(edits);
    if (!edits) return;
    InputText->Text = UsernameText->Text;
    InputText->Begin();
}

void NameChange::ChangeName(const std::string& input) {
    Edit(false);
    if (input.find_first_not_of(' ') == std::string::npos || input == UsernameText->Text) return;
    ConfirmNewName(this, input, [this, input] {
        PostNewName(input)
            .Then(this, [this, input] { UsernameText->Text = input; })
            .Catch(this, [](const std::exception& error) {
                GlobalPopupConfig refusal = GlobalPopupConfig::Notice(ExplainRefusal(error));
                refusal.HeaderText = Localization::GetString("name_change_error_header");
                GlobalPopup::Display(std::move(refusal));
            });
    });
}

}  // namespace Gushmere::Client
