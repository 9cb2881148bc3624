#include "client/hud/GushmereButton.hpp"

#include <utility>

#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "engine/input/Input.hpp"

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

void GushmereButton::ShowPrice(Engine::Label& label, std::string text, bool canPay) {
    const Palettes& colors = *Palettes::Instance();
    label.Text = std::move(text);
    label.Tint = canPay ? colors.Get("level", "TextDefault") : Engine::Colors::White;
    label.Gradient = canPay ? Palettes::List{} : colors.GetAll("level", "ButtonPriceNoMoney");
}

void GushmereButton::Update() {
    // Space presses what the keyboard has chosen, for example in a speech, and doesn't pause the game as well.
    const bool isTaken = GetApp().Input.WentUp(Engine::Key::Space) && InputNavigator::HasChoice();
    if (Hotkey && Hotkey->WasReleased && !isTaken) GetButton().ClickByKey();
}

}  // namespace Gushmere::Client
