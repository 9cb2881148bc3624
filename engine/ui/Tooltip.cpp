#include "engine/ui/Tooltip.hpp"

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Tooltip);

void Tooltip::Created() {
    place = tip->GetPosition();
    tip->SetActive(false);
    Touchable& target = GetNode().Require<Touchable>();
    Listen(target.Entered, [this] { waited = 0; });
    Listen(target.Left, &Tooltip::Hide);
    Listen(target.Clicked, &Tooltip::Hide);
}

void Tooltip::Show() {
    waited = -1;
    if (OpenSound && !tip->IsActive()) GetApp().Audio.Play(OpenSound);
    tip->SetActive(true);
    KeepInWindow();
}

void Tooltip::Hide() {
    waited = -1;
    if (tip) tip->SetActive(false);
}

void Tooltip::LateUpdate() {
    if (waited >= 0 && (waited += GetClock().RealDelta) >= Delay) Show();
    if (tip && tip->IsActive()) KeepInWindow();  // repeated in each frame, since the tooltip's text and size may change
}

void Tooltip::KeepInWindow() {
    tip->SetPosition(place);
    if (tip->GetSpace() != Space::Screen) return;
    const Screen& screen = GetApp().Screen;
    const Rect shown = tip->GetTransform().Around(tip->GetRect());
    const auto shift = [](float from, float to, float end) { return from < 0 ? -from : to > end ? end - to : 0; };
    const PixelPoint change{shift(shown.Min.X, shown.Max.X, static_cast<float>(screen.Width)),
                            shift(shown.Min.Y, shown.Max.Y, static_cast<float>(screen.Height))};
    const Node& outer = *tip->GetParent();
    tip->SetPosition(place + outer.FromPixels(change) - outer.FromPixels({}));
}

}  // namespace Engine
