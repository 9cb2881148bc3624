#include "client/foundation/widgets/InputNavigator.hpp"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/DropDown.hpp"
#include "engine/ui/ReachedLast.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(InputNavigator);

// Handles the keys after the text fields have done so. Otherwise, the key that leaves one field would be typed into the
// next.
void InputNavigator::LateUpdate() {
    using Engine::Key;
    const Engine::Input& input = GetApp().Input;
    if (chosen && !chosen->IsActive()) Forget();
    Engine::Touchable* selected = GetApp().Pointers.GetSelected();
    if (selected != chosen.Get() || !input.GetTouches().empty()) HideFrame();
    const auto* menu = dynamic_cast<Engine::DropDown*>(selected);
    if (menu && menu->TakesKeys()) return;
    if (input.WentDown(Key::Tab)) {
        Navigate(input.IsDown(Key::LeftShift) || input.IsDown(Key::RightShift), true, false);
    } else if (input.IsEntered()) {
        answer && !(chosen && selected == chosen.Get()) ? answer->ClickByKey() : Navigate(false, false, true);
    } else if (auto* slider = dynamic_cast<Engine::Slider*>(selected); slider && chosen == slider) {
        const float step = slider->Whole ? 1 : (slider->Max - slider->Min) / 10;
        if (input.IsTyped(Key::Left)) slider->Set(slider->Value - step);
        if (input.IsTyped(Key::Right)) slider->Set(slider->Value + step);
    } else if (Engine::Toggle* toggle = FindChosenSwitch()) {
        if (input.IsTyped(toggle->On ? Key::Left : Key::Right)) toggle->ClickByKey();
    }
}

// Returns the switch that was selected by keyboard. Tabs and choices, which belong to a group, aren't switches.
Engine::Toggle* InputNavigator::FindChosenSwitch() const {
    auto* toggle = dynamic_cast<Engine::Toggle*>(GetApp().Pointers.GetSelected());
    return toggle && chosen == toggle && !toggle->GetGroup() ? toggle : nullptr;
}

// Returns the controls that can be clicked, in the order in which Tab reaches them. Controls behind a popup are
// excluded.
std::vector<Engine::Control*> InputNavigator::FindInOrder() {
    std::vector<Engine::Control*> controls;
    GetApp().ForEachScene([&](const Engine::Scene& scene) {
        for (Engine::Control* control : scene.GetRoot().GetAllBelow<Engine::Control>()) {
            if (control->IsActive() && control->IsInteractable() && GetApp().Pointers.CanReach(control->GetNode()))
                controls.push_back(control);
        }
    });
    const auto place = [](const Engine::Control* control) {
        const Engine::PixelPoint at = control->GetNode().GetPixelPosition();
        return std::tuple{control->GetNode().Get<Engine::ReachedLast>() != nullptr, -std::lround(at.Y),
                          std::lround(at.X)};
    };
    std::stable_sort(controls.begin(), controls.end(),
                     [&](const auto* a, const auto* b) { return place(a) < place(b); });
    return controls;
}

void InputNavigator::Navigate(bool isBackward, bool wraps, bool activates) {
    Engine::Pointers& pointers = GetApp().Pointers;
    const std::vector<Engine::Control*> controls = FindInOrder();
    if (controls.empty()) return;
    auto* selected = dynamic_cast<Engine::Control*>(pointers.GetSelected());
    if (!selected || !selected->GetNode().IsActiveInScene()) {
        activates ? Activate(*controls.front()) : Choose(*controls.front());
        return;
    }
    if (activates && !dynamic_cast<Engine::TextField*>(selected)) {
        if (chosen == selected && !FindChosenSwitch()) selected->ClickByKey();
        return;
    }
    const auto count = static_cast<int>(controls.size());
    const auto at = static_cast<int>(std::find(controls.begin(), controls.end(), selected) - controls.begin());
    // If the selected control isn't in the list any more, continues at the list's beginning or end.
    int next = at == count ? (isBackward ? count - 1 : 0) : at + (isBackward ? -1 : 1);
    if (next < 0 || next >= count) {
        if (!wraps) return;
        next = next < 0 ? count - 1 : 0;
    }
    Engine::Control& target = *controls[static_cast<size_t>(next)];
    activates ? Activate(target) : Choose(target);
}

void InputNavigator::Choose(Engine::Control& control) {
    chosen = control;
    GetApp().Pointers.Select(&control);
    GetApp().Pointers.PointAt(control);
    HideFrame();
    frame = control.GetNode().AddTemplate("widgets/chosen_frame");
}

// Ends the choice. Otherwise, Return would press the control when its window opens again.
void InputNavigator::Forget() {
    if (chosen && GetApp().Pointers.GetSelected() == chosen.Get()) GetApp().Pointers.Select(nullptr);
    chosen = nullptr;
    HideFrame();
}

void InputNavigator::HideFrame() {
    if (frame) frame->Destroy();
    frame = nullptr;
}

void InputNavigator::Activate(Engine::Control& control) {
    const bool isButton = pressesNext && dynamic_cast<Engine::Button*>(&control);
    if (isButton || dynamic_cast<Engine::TextField*>(&control)) GetApp().Pointers.Select(&control);
    if (isButton) control.Click();
}

}  // namespace Gushmere::Client
