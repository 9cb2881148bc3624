#include "client/foundation/widgets/DeactivateWithEscape.hpp"

#include <algorithm>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DeactivateWithEscape);

namespace {

class OpenPanels : public Singleton<OpenPanels> {
public:
    std::vector<DeactivateWithEscape*> Stack;  // the last one was opened last
    double UsedAt = -1;                        // the frame whose Escape has closed something
};

// Of the scene that never ends, so it names a frame.
double GetFrameTime() { return GetRunningApp().GetOverlay().Clock.RealTime; }

}  // namespace

bool DeactivateWithEscape::AnyInStack() {
    const OpenPanels* panels = OpenPanels::Instance();
    return panels && !panels->Stack.empty();
}

void DeactivateWithEscape::Enabled() { OpenPanels::Instance()->Stack.push_back(this); }

void DeactivateWithEscape::Disabled() {
    if (OpenPanels* panels = OpenPanels::Instance()) std::erase(panels->Stack, this);
}

void DeactivateWithEscape::Update() {
    const OpenPanels& panels = *OpenPanels::Instance();
    if (panels.Stack.back() != this || panels.UsedAt == GetFrameTime()) return;
    const Engine::Input& input = GetApp().Input;
    if (!input.WentDown(Engine::Key::Escape) && !input.WentDown(Engine::Key::Back)) return;
    if (GetApp().Pointers.IsTyping() && !closesWhileTyping) return;  // it ends the typing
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
}

}  // namespace Gushmere::Client
