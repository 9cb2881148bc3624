#include "client/foundation/widgets/DeactivateWithEscape.hpp"

#include <algorithm>

#include "client/foundation/widgets/OpenPanels.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DeactivateWithEscape);

using Panels = OpenPanels<DeactivateWithEscape>;

bool DeactivateWithEscape::AnyInStack() {
    const Panels* panels = Panels::Instance();
    return panels && (!panels->Stack.empty() || panels->AreKeysUsed());
}

void DeactivateWithEscape::Enabled() { Panels::Instance()->Stack.push_back(this); }

void DeactivateWithEscape::Disabled() {
    if (Panels* panels = Panels::Instance()) std::erase(panels->Stack, this);
}

void DeactivateWithEscape::Update() {
    const Panels& panels = *Panels::Instance();
    if (panels.GetTop() != this || panels.AreKeysUsed()) return;
    if (!GetApp().Input.WentDown(Engine::Key::Escape)) return;
    // While the player is typing, Escape only leaves the text field.
    if (GetApp().Pointers.IsTyping() && !closesWhileTyping) return;
    const auto below = GetNode().GetAllBelow<DeactivateWithEscape>();
    if (std::none_of(below.begin(), below.end(), [&](const auto* one) { return one != this && one->IsActive(); }))
        Trigger();
}

void DeactivateWithEscape::Trigger() {
    if (Close) {
        Close();
    } else if (!closeButtonToTrigger) {
        GetNode().SetActive(false);
    } else if (closeButtonToTrigger->GetNode().IsActiveInScene() || canActivateDisabledButton) {
        closeButtonToTrigger->Clicked.Raise(*closeButtonToTrigger, {});
    } else {
        return;
    }
    Panels::Instance()->UseKeys();
    // The player knows what the panel has covered or replaced, so a quick press there must count.
    Engine::ClickGuard::Of(GetApp()).Forget();
}

}  // namespace Gushmere::Client
