#include "engine/ui/DropDown.hpp"

#include <utility>

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Engine {

ENGINE_COMPONENT(DropDown);

void DropDown::Created() {
    Control::Created();
    popup->SetActive(false);
    Listen(Clicked, &DropDown::Open);
}

void DropDown::Set(int value) {
    if (value == Value || value < 0 || value >= static_cast<int>(Options.size())) return;
    Value = value;
    Changed.Raise(*this, value);
}

void DropDown::Open() {
    if (IsOpen() || Options.empty()) return;
    marked = Value;
    // Moves the popup to the canvas. Inside a scrolling list, it would be clipped.
    const Canvas* canvas = GetNode().GetInParents<Canvas>();
    Node& ground = canvas ? canvas->GetNode() : GetScene().GetRoot();
    Node& back = ground.AddChild();
    back.SetOrder(ListOrder);
    backdrop = &back;
    Touchable& outside = back.Add<Touchable>([](Touchable& touchable) { touchable.HitSize = {1e5f, 1e5f}; });
    Listen(outside.Clicked, &DropDown::Close);
    popup->SetParent(back);
    popup->SetActive(true);
    const Transform toBack = back.GetTransform().Inverse() * GetNode().GetTransform();
    const Rect own = toBack.Around(GetNode().GetRect());

    const float margin = popup->GetRect().Height() - list->GetNode().GetRect().Height();
    list->Show(Options.size(), [this](ListRow& row, size_t i) {
        row.Get<Label>("label").Text = Options[i];
        row.Get<Toggle>(".").On = static_cast<int>(i) == marked;
        row.Listen(row.Get<Toggle>(".").Clicked, [this, i] {
            Close();
            Set(static_cast<int>(i));
        });
    });
    const float length = list->GetRowsLength(std::min(Options.size(), static_cast<size_t>(std::max(1, MostRows))));
    popup->SetSize({own.Width(), length + margin});
    // Opens the list upwards if there is no space below.
    const bool fits = (back.GetTransform() * Vec2{own.Min.X, own.Min.Y - length - margin}).Y >= 0;
    popup->SetAnchors({0, 0}, {0, 0});
    popup->SetPivot({0, fits ? 1.f : 0.f});
    popup->SetPosition({own.Min.X, fits ? own.Min.Y : own.Max.Y});
    list->Refill();
    list->ScrollToRow(static_cast<size_t>(std::max(0, marked)));
}

void DropDown::Close() {
    if (!IsOpen()) return;
    popup->SetActive(false);
    popup->SetParent(GetNode());
    if (backdrop) backdrop->Destroy();
}

void DropDown::Disabled() {
    Close();
    Control::Disabled();
}

void DropDown::LateUpdate() {
    const bool isChosen = Value >= 0 && Value < static_cast<int>(Options.size());
    if (!isChosen) {
        label->Text.clear();
    } else if (label->Text != Options[static_cast<size_t>(Value)]) {
        label->Text = Options[static_cast<size_t>(Value)];
    }
    // The key press that has opened the list doesn't choose from it.
    const bool takesKeys = std::exchange(wasOpen, IsOpen()) && IsOpen();
    if (takesKeys) ReadKeys();
}

void DropDown::ReadKeys() {
    Pointers& pointers = GetApp().Pointers;
    if (!pointers.IsTyping()) pointers.Select(this);  // a press in the list has deselected the menu
    const Input& input = GetApp().Input;
    if (input.WentDown(Key::Escape)) return Close();
    if (input.IsEntered()) {
        Close();
        return Set(marked);
    }
    const int next = marked + (input.IsTyped(Key::Down) ? 1 : 0) - (input.IsTyped(Key::Up) ? 1 : 0);
    if (next == marked || next < 0 || next >= static_cast<int>(Options.size())) return;
    marked = next;
    list->Refill();
    list->ScrollToRow(static_cast<size_t>(marked));
}

}  // namespace Engine
