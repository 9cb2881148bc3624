#include "client/menus/settings/AccountForms.hpp"

#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LoginMenu);
ENGINE_COMPONENT(RegisterMenu);

LoginMenu& LoginMenu::CreateLoginMenu() {
    return GetRunningApp().GetOverlay().GetRoot().AddTemplate<LoginMenu>("Prefabs/LoginMenu");
}

void LoginMenu::Created() {
    Listen(closeButton->Clicked, [this] {
        if (closeCallback) closeCallback();
    });
}

void RegisterMenu::Register() {
    if (passwordInput->Text == passwordInput2->Text) return;
    ShowError(Localization::GetString("passwords_no_match"));
    passwordInput->Text.clear();
    passwordInput2->Text.clear();
}

}  // namespace Gushmere::Client
