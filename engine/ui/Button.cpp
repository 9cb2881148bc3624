#include "engine/ui/Button.hpp"

#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Button);

void Button::Created() {
    Listen(Entered, [this] { over = true; });
    Listen(Left, [this] { over = false; });
    Listen(Pressed, [this] { held = true; });
    Listen(Released, [this] { held = false; });
}

void Button::Disabled() {
    over = held = false;
    Show(Look::Usual);
}

void Button::Update() {
    Show(!Interactable ? Look::Disabled : held ? Look::Pressed : over ? Look::Hover : Look::Usual);
}

void Button::Show(Look next) {
    Image* image = GetNode().Get<Image>();
    if (next == look || !image) return;
    if (look == Look::Usual) {
        usualPicture = image->Picture;
        usualTint = image->Tint;
    }
    look = next;
    const Sprite* picture = next == Look::Hover      ? HoverPicture
                            : next == Look::Pressed  ? PressedPicture
                            : next == Look::Disabled ? DisabledPicture
                                                     : nullptr;
    const Color tint = next == Look::Hover      ? HoverTint
                       : next == Look::Pressed  ? PressedTint
                       : next == Look::Disabled ? DisabledTint
                                                : Colors::White;
    image->Picture = picture ? picture : usualPicture;
    image->Tint = picture ? usualTint : usualTint * tint;
}

void Button::Click() {
    if (IsActive() && Interactable) Clicked.Raise(*this, {});
}

}  // namespace Engine
