#include "client/hud/GushmereButton.hpp"

#include "engine/app/App.hpp"

namespace Gushmere::Client {

void GushmereButton::Created() {
    Listen(GetButton().Clicked, [this] { OnClick(); });
}

void GushmereButton::Update() {
    if (!hotkey.empty() && GetApp().Input.WentUp(Engine::FindKey(hotkey))) GetButton().ClickByKey();
}

}  // namespace Gushmere::Client
