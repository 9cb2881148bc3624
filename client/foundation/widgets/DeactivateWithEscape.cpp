#include "client/foundation/widgets/DeactivateWithEscape.hpp"

#include <algorithm>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DeactivateWithEscape);

namespace {

class OpenPanels : public Singleton<OpenPanels> {
public:
    std::vector<DeactivateWithEscape*> Stack;  // the open panels, in the order in which they were opened
    double UsedAt = -1;                        // the time of the last frame in which Escape closed a panel
};

// Returns a time that identifies the current frame. The overlay's clock is used because the overlay always exists.
double GetFrameTime() { return GetRunningApp().GetOverlay().Clock.RealTime; }

// Returns the panel that Escape closes: the one that was opened last, or the last popup if any is open.
const DeactivateWithEscape* GetTop(const std::vector<DeactivateWithEscape*>& stack) {
    const auto isPopup = [](const auto* panel) { return &panel->GetScene() == &GetRunningApp().GetOverlay(); };
    const auto popup = std::find_if(stack.rbegin(), stack.rend(), isPopup);
    return popup == stack.rend() ? stack.back() : *popup;
}

}  // namespace

bool DeactivateWithEscape::AnyInStack() {
    const OpenPanels* panels = OpenPanels::Instance();
    return panels && (!panels->Stack.empty() || panels->UsedAt == GetFrameTime());
}

void DeactivateWithEscape::Enabled() { OpenPanels::Instance()->Stack.push_back(this); }

void DeactivateWithEscape::Disabled() {
    if (OpenPanels* panels = OpenPanels::Instance()) std::erase(panels->Stack, this);
}

void DeactivateWithEscape::Update() {
    const OpenPanels& panels = *OpenPanels::Instance();
    if (GetTop(panels.Stack) != this || panels.UsedAt == GetFrameTime()) return;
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
    OpenPanels::Instance()->UsedAt = GetFrameTime();
    // The player knows what the panel has covered or replaced, so a quick press there must count.
    Engine::ClickGuard::Of(GetApp()).Forget();
}

}  // namespace Gushmere::Client
