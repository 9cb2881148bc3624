#include "client/hud/GushmereButton.hpp"

#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"

namespace Gushmere::Client {
void GushmereButton::Created() {
    Listen(GetButton().Clicked, [this] { OnClick(); });
    Hotkey = InputManager::Instance()->FindAction(hotkey);
    if (auto* tip = GetNode().Get<ButtonTip>(); tip && Hotkey) tip->Action = Hotkey;
}

void GushmereButton::SetTip(std::string_view localizationTag) {
    if (auto* tip = GetNode().Get<ButtonTip>()) tip->localizationTag = localizationTag;
}

void GushmereButton::SetLimit(bool isReached, const char* words, const char* otherwise) {
    SetTip(isReached ? words : otherwise);
    Refusal = isReached ? words : "";
}

void GushmereButton::Update() {
    if (Hotkey && Hotkey->WasReleased) GetButton().ClickByKey();
}

}  // namespace Gushmere::Client
