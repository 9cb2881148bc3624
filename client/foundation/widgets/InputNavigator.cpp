#include "client/foundation/widgets/InputNavigator.hpp"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "client/foundation/widgets/OpenPanels.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/DropDown.hpp"
#include "engine/ui/ReachedLast.hpp"
#include "engine/ui/ScrollArea.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/TextField.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(InputNavigator);

using Engine::Key;
using Windows = OpenPanels<InputNavigator>;

namespace {

// Whether the player moves and answers by keyboard.
class KeyboardUse : public Singleton<KeyboardUse> {
public:
    bool IsRecent = false, IsKnown = false;  // since the mouse was last pressed, and since the game was started
    void Notice() { IsRecent = IsKnown = true; }
    // Whether Return was pressed so soon after the last time that it may be meant for what was there before.
    bool IsHasty() const { return enteredAt - enteredBefore < Engine::ClickGuard::RepeatSeconds; }

private:
    double enteredAt = -1, enteredBefore = -1;  // when Return was pressed last, and the time before
    // The mouse is also pressed where no window is open, for example in a level.
    Base::Subscription reading = GetRunningApp().FrameBegan.Subscribe([this](Engine::App& app, float) {
        if (!app.Input.GetTouches().empty()) IsRecent = false;
        if (app.Input.IsEntered()) enteredBefore = std::exchange(enteredAt, app.GetVisibleSeconds());
    });
};

}  // namespace

bool InputNavigator::HasChoice() {
    const InputNavigator* top = Windows::Instance()->GetTop();
    return top && top->GetChosen();
}

// Keys that have opened or closed a window have no effect on another one in the same frame.
void InputNavigator::Enabled() {
    Windows::Instance()->Stack.push_back(this);
    Windows::Instance()->UseKeys();
}

void InputNavigator::Disabled() {
    Forget();
    HideFrame();
    Windows* windows = Windows::Instance();
    if (!windows) return;
    std::erase(windows->Stack, this);
    windows->UseKeys();
}

// Returns the control that the keyboard has chosen, unless it is hidden or something else was selected since.
Engine::Control* InputNavigator::GetChosen() const {
    Engine::Control* last = places.empty() ? nullptr : places.back().Get();
    return last && last->IsActive() && GetApp().Pointers.GetSelected() == last ? last : nullptr;
}

void InputNavigator::Forget() {
    if (!places.empty() && places.back() && GetApp().Pointers.GetSelected() == places.back().Get())
        GetApp().Pointers.Select(nullptr);
    places.clear();
}

// Handles the keys after the text fields have done so. Otherwise, the key that leaves one field would be typed into the
// next.
void InputNavigator::LateUpdate() {
    if (!GetApp().Input.GetTouches().empty()) places.clear();
    if (Windows::Instance()->GetTop() == this) {
        ReturnToPlace();
        if (!Windows::Instance()->AreKeysUsed()) HandleKeys();
    }
    ShowFrame();
}

// Chooses the last control again whose cover has closed.
void InputNavigator::ReturnToPlace() {
    const Engine::Touchable* selected = GetApp().Pointers.GetSelected();
    if (places.empty() || (selected && selected->IsActive())) return;
    const auto last = std::find_if(places.rbegin(), places.rend(), [this](const auto& place) {
        return place && place->IsActive() && place->IsInteractable() && GetApp().Pointers.CanReach(place->GetNode());
    });
    if (last == places.rend()) return;
    places.erase(last.base(), places.end());
    Choose(*places.back());
}

void InputNavigator::HandleKeys() {
    const Engine::Input& input = GetApp().Input;
    Engine::Touchable* selected = GetApp().Pointers.GetSelected();
    const auto* menu = dynamic_cast<Engine::DropDown*>(selected);
    if (menu && menu->TakesKeys()) return;
    // The keys belong to the input method while it composes a word. Return then doesn't end the text field.
    const auto* field = dynamic_cast<Engine::TextField*>(selected);
    if (field && field->IsEditing() && (input.IsEntered() || !input.GetComposition().empty())) return;
    Engine::Control* chosen = GetChosen();
    if (input.WentDown(Key::Tab)) {
        return Navigate(input.IsDown(Key::LeftShift) || input.IsDown(Key::RightShift), true, false);
    }
    if (input.IsEntered()) return HasAnswer() && !chosen && !field ? PressAnswer() : Navigate(false, false, true);
    if (GetApp().Pointers.IsTyping()) return;
    if (chosen && input.WentUp(Key::Space)) return Press(*chosen);
    auto* slider = dynamic_cast<Engine::Slider*>(chosen);
    auto* toggle = dynamic_cast<Engine::Toggle*>(chosen);
    for (const auto& [key, direction] : {std::pair{Key::Left, Engine::Vec2{-1, 0}},
                                         {Key::Right, Engine::Vec2{1, 0}},
                                         {Key::Up, Engine::Vec2{0, 1}},
                                         {Key::Down, Engine::Vec2{0, -1}}}) {
        if (!input.IsTyped(key)) continue;
        if (slider && direction.X != 0) {
            const float step = slider->Whole ? 1 : (slider->Max - slider->Min) / 10;
            slider->Set(slider->Value + step * direction.X);
        } else if (toggle && !toggle->GetGroup() && direction.X != 0) {  // a switch
            if (toggle->On == (direction.X < 0)) toggle->ClickByKey();
        } else if (direction.X != 0 || !Scroll()) {
            MoveByArrow(direction);
        }
        return;
    }
    Scroll();
}

void InputNavigator::PressAnswer() {
    KeyboardUse::Instance()->Notice();
    if (!framesAnswer) return answer->ClickByKey();
    if (framed == answer && !KeyboardUse::Instance()->IsHasty()) Press(*answer);
}

// Presses the control, unless it has just appeared or changed, for example from "Start" to "Buy".
void InputNavigator::Press(Engine::Control& control) {
    if (GetApp().GetVisibleSeconds() - changedAt >= Engine::ClickGuard::ReactionSeconds) control.ClickByKey();
}

// Scrolls a text or list of this window. Returns false if there is none, it is already at its end, or no key for
// scrolling was pressed.
bool InputNavigator::Scroll() {
    const Engine::Input& input = GetApp().Input;
    for (Engine::ScrollArea* area : GetNode().GetAllBelow<Engine::ScrollArea>()) {
        if (!area->IsActive() || area->Sideways || area->GetRange() <= 0) continue;
        if (!GetApp().Pointers.CanReach(area->GetNode())) continue;
        const float page = area->GetNode().GetRect().Height() * 0.9f;
        for (const auto& [key, way] : {std::pair{Key::Up, -area->WheelStep},
                                       {Key::Down, area->WheelStep},
                                       {Key::PageUp, -page},
                                       {Key::PageDown, page},
                                       {Key::Home, -area->GetRange()},
                                       {Key::End, area->GetRange()}}) {
            if (!input.IsTyped(key)) continue;
            const float next = std::clamp(area->GetOffset() + way, 0.f, area->GetRange());
            if (next == area->GetOffset()) return false;  // at the end; the arrow keys leave the list there
            area->ScrollTo(next);
            return true;
        }
    }
    return false;
}

// Returns this window's controls that can be clicked, in the order in which Tab reaches them. Covered controls are
// excluded.
std::vector<Engine::Control*> InputNavigator::FindInOrder() {
    std::vector<Engine::Control*> controls;
    for (Engine::Control* control : GetNode().GetAllBelow<Engine::Control>()) {
        if (control->IsActive() && control->IsInteractable() && GetApp().Pointers.CanReach(control->GetNode()))
            controls.push_back(control);
    }
    const auto place = [](const Engine::Control* control) {
        const Engine::PixelPoint at = control->GetNode().GetPixelPosition();
        return std::tuple{control->GetNode().Get<Engine::ReachedLast>() != nullptr, -std::lround(at.Y),
                          std::lround(at.X)};
    };
    std::ranges::stable_sort(controls, {}, place);
    return controls;
}

// Chooses the control that is nearest to the frame in this direction. Without a frame, shows it.
void InputNavigator::MoveByArrow(Engine::Vec2 direction) {
    if (!frame) {
        KeyboardUse::Instance()->Notice();
        if (!HasAnswer()) Navigate(false, false, false);
        return;
    }
    const Engine::Rect from = Engine::GetScreenArea(framed->GetNode());
    const Engine::Vec2 side{std::abs(direction.Y), std::abs(direction.X)};
    Engine::Control* nearest = nullptr;
    float least = 0;
    for (Engine::Control* control : FindInOrder()) {
        const Engine::Rect to = Engine::GetScreenArea(control->GetNode());
        const Engine::Vec2 way = to.Centre() - from.Centre();
        const float along = Engine::Dot(way, direction), offset = std::abs(Engine::Dot(way, side));
        const float gap = std::max(0.f, offset - Engine::Dot(from.Size() + to.Size(), side) / 2);
        const bool isBeside = along <= std::abs(Engine::Dot(to.Size(), direction)) / 2 && !to.Contains(from.Centre());
        // Wide controls are also neighbours of those that aren't below their middle.
        const float distance = along + (gap > 0 ? 2 * offset : offset / 100);
        if (framed == control || isBeside || along <= gap || (nearest && distance >= least)) continue;
        nearest = control;
        least = distance;
    }
    if (nearest) Choose(*nearest);
}

void InputNavigator::Navigate(bool isBackward, bool wraps, bool activates) {
    const std::vector<Engine::Control*> controls = FindInOrder();
    if (controls.empty()) return;
    auto* selected = dynamic_cast<Engine::Control*>(GetApp().Pointers.GetSelected());
    if (!selected || !selected->GetNode().IsActiveInScene()) {
        activates ? Activate(*controls.front()) : Choose(*controls.front());
        return;
    }
    if (activates && !dynamic_cast<Engine::TextField*>(selected)) {
        if (selected == GetChosen()) Press(*selected);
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

// Selects a control. The earlier choice stays among the places if something covers it now.
void InputNavigator::Choose(Engine::Control& control) {
    Engine::Pointers& pointers = GetApp().Pointers;
    std::erase_if(places, [&](const auto& place) { return !place || pointers.CanReach(place->GetNode()); });
    places.emplace_back(control);
    changedAt = -1;  // players know what they have chosen themselves
    KeyboardUse::Instance()->Notice();
    pointers.Select(&control);
    pointers.PointAt(control);
}

void InputNavigator::Activate(Engine::Control& control) {
    const bool isButton = pressesNext && dynamic_cast<Engine::Button*>(&control);
    if (isButton || dynamic_cast<Engine::TextField*>(&control)) GetApp().Pointers.Select(&control);
    if (isButton) control.Click();
}

// Moves the frame to the control that Return would press.
void InputNavigator::ShowFrame() {
    Engine::Control* next = GetChosen();
    const KeyboardUse& use = *KeyboardUse::Instance();
    const bool showsAnswer = use.IsRecent || (framesAnswer && use.IsKnown);
    if (!next && HasAnswer()) next = answer.Get();
    if (Windows::Instance()->GetTop() != this) next = nullptr;
    const bool isVisible = showsAnswer || next == GetChosen();  // players who only use the mouse see no frame
    const double now = GetApp().GetVisibleSeconds();
    const uint64_t before = std::exchange(meaning, next ? Engine::ClickGuard::GetMeaning(*next) : 0);
    if (next && framed == next && isVisible == static_cast<bool>(frame)) {
        if (meaning != before) changedAt = now;
        return FitFrame();
    }
    HideFrame();
    if (!next) return;
    if (isVisible) frame = next->GetNode().AddTemplate("widgets/chosen_frame", "chosen_frame");
    framed = next;
    if (next != GetChosen()) changedAt = now;
    FitFrame();
}

// Keeps the frame inside the list that contains the control, because the list would cut it off.
void InputNavigator::FitFrame() {
    const Engine::Node& node = framed->GetNode();
    const auto* list = node.GetInParents<Engine::ScrollArea>();
    if (!list || !frame) return;
    constexpr float Border = 11;
    const Engine::Node& view = *list->content->GetParent();
    const Engine::Rect room = node.GetTransform().Inverse().Around(view.GetTransform().Around(view.GetRect()));
    if (!room.Contains(node.GetRect().Centre())) return;  // scrolled away, or the list's own scroll bar
    const Engine::Rect area = node.GetRect().Grown(Border).Intersection(room);
    frame->SetSize(area.Size() - node.GetRect().Size());
    frame->SetPosition(area.Centre() - node.GetRect().Centre());
}

void InputNavigator::HideFrame() {
    if (frame) frame->Destroy();
    frame = nullptr;
    framed = nullptr;
}

}  // namespace Gushmere::Client
