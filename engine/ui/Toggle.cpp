#include "engine/ui/Toggle.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(ToggleGroup);
ENGINE_COMPONENT(Toggle);

void Toggle::Created() {
    Control::Created();
    Listen(Clicked, [this] {
        if (HasEffect()) Set(!On);
    });
}

// Returns false if the toggle is the active one of a group that needs one.
bool Toggle::HasEffect() const {
    const ToggleGroup* group = GetGroup();
    return !On || !group || group->AllowsNone;
}

ToggleGroup* Toggle::GetGroup() const { return Group ? Group.Get() : GetNode().GetInParents<ToggleGroup>(); }

std::vector<Toggle*> Toggle::GetOthersTurnedOn() const {
    std::vector<Toggle*> others;
    const ToggleGroup* group = GetGroup();
    if (!group) return others;
    for (Toggle* one : GetScene().GetRoot().GetAllBelow<Toggle>()) {
        if (one != this && one->On && one->GetGroup() == group) others.push_back(one);
    }
    return others;
}

void Toggle::Set(bool on) {
    if (On == on) return;
    On = wasOn = on;
    if (on) {
        for (Toggle* other : GetOthersTurnedOn()) other->Set(false);
    }
    LateUpdate();
    Changed.Raise(*this, on);
}

void Toggle::LateUpdate() {
    if (On && !wasOn) {  // Other code has set On, so the group's other toggles are switched off here, without events.
        for (Toggle* other : GetOthersTurnedOn()) other->On = false;
    }
    wasOn = On;
    if (OnPart) OnPart->SetActive(On);
    if (OffPart) OffPart->SetActive(!On);
}

}  // namespace Engine
