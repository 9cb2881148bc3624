#include "engine/ui/Control.hpp"

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(StateLook);

void Control::Created() {
    Listen(Entered, [this] { over = true; });
    Listen(Left, [this] { over = false; });
    Listen(Pressed, [this] { held = true; });
    Listen(Released, [this] { held = false; });
    Listen(Clicked, [this] {
        if (ClickSound && HasEffect()) GetApp().Audio.Play(ClickSound);
    });
    if (GetNode().Get<Graphic>() && !GetNode().Get<StateLook>()) GetNode().Add<StateLook>();
}

void Control::Disabled() { over = held = false; }

Control::State Control::GetState() const {
    return !Interactable ? State::Disabled : held ? State::Pressed : over ? State::Hover : State::Normal;
}

void Control::Click() {
    if (IsActive() && IsInteractable()) Clicked.Raise(*this, {});
}

void Control::ClickByKey() {
    if (IsActive() && !GetApp().Pointers.IsTyping() && GetApp().Pointers.CanReach(GetNode())) Click();
}

void StateLook::SetPictures(const std::string& path) {
    Resources& resources = GetApp().Resources;
    GetNode().Require<Image>().Picture = resources.GetSprite(path + "_normal");
    HoverPicture = resources.GetSprite(path + "_hover");
    PressedPicture = resources.GetSprite(path + "_pressed");
    DisabledPicture = resources.GetSprite(path + "_disabled");
}

void StateLook::Enabled() {
    control = GetNode().GetInParents<Control>();
    graphic = GetNode().Get<Graphic>();
    if (!graphic) return;
    usualTint = shownTint = graphic->Tint;
    if (const Image* image = GetNode().Get<Image>()) usualPicture = shownPicture = image->Picture;
}

void StateLook::LateUpdate() {
    if (control) Show(control->GetState());
}

void StateLook::Show(Control::State state) {
    if (!graphic) return;
    const auto choose = [&](const auto& usual, const auto& hover, const auto& pressed, const auto& disabled) {
        return state == Control::State::Hover      ? hover
               : state == Control::State::Pressed  ? pressed
               : state == Control::State::Disabled ? disabled
                                                   : usual;
    };
    // If the picture or tint differs from what this component has set, other code has changed it. The new value then
    // becomes the normal look.
    if (Image* image = dynamic_cast<Image*>(graphic.Get())) {
        if (image->Picture != shownPicture) usualPicture = image->Picture;
        const Sprite* picture = choose(usualPicture, HoverPicture, PressedPicture, DisabledPicture);
        image->Picture = shownPicture = picture ? picture : usualPicture;
    }
    if (graphic->Tint != shownTint) usualTint = graphic->Tint;
    const bool hasPicture = choose(nullptr, HoverPicture, PressedPicture, DisabledPicture) != nullptr;
    const Color tint = hasPicture ? Color{} : choose(Color{}, HoverTint, PressedTint, DisabledTint);
    graphic->Tint = shownTint = usualTint * tint;
    if (const bool shifts = state == Control::State::Pressed; shifts != isShifted) {
        isShifted = shifts;
        GetNode().SetPosition(GetNode().GetPosition() + (shifts ? PressedShift : -PressedShift));
    }
}

}  // namespace Engine
