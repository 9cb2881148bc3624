#include "client/foundation/widgets/ButtonTip.hpp"

#include <algorithm>
#include <optional>

#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Control.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ButtonTip);
ENGINE_COMPONENT(ButtonTipBox);

namespace {

// The position where the mouse was last pressed. No tips appear until the mouse moves away from it: after closing a
// window, the player isn't interested in the button that happens to be behind it.
struct PressedPlace {
    static constexpr float Rest = 6;  // pixels that the mouse must move after a press before tips return
    std::optional<PixelPoint> At{};
};

struct TipFreeNode {
    Engine::Handle<Engine::Node> Offer;
};

}  // namespace

void ButtonTip::Created() {
    if (!hotkey.empty()) Action = InputManager::Instance()->FindAction(hotkey);
    Node& overlay = GetApp().GetOverlay().GetRoot();
    if (!overlay.Find("buttonTip")) overlay.AddTemplate("widgets/button_tip", "buttonTip");
}

void ButtonTip::Refuse(Control& button, const char* refusal) {
    button.Interactable = !refusal;
    Node& node = button.GetNode();
    ButtonTip* tip = node.Get<ButtonTip>();
    if (!tip && !refusal) return;
    (tip ? *tip : node.Add<ButtonTip>()).Refusal = refusal ? refusal : "";
}

std::string ButtonTip::GetKeyText() const {
    const std::vector<Key> keys = Action ? Action->GetBindings() : std::vector<Key>{};
    if (keys.empty() || keys.front() >= Key::MouseLeft) return {};
    const std::string name(NameOf(keys.front()));
    return Localization::KeyExists("key_" + name) ? Localization::GetString("key_" + name) : name;
}

bool ButtonTipBox::IsOpen(App& app) {
    const Node* box = app.GetOverlay().GetRoot().Find("buttonTip");
    return box && box->Require<ButtonTipBox>().tip->IsActive();
}

void ButtonTipBox::HideTipsOver(Node& offer) {
    offer.GetScene().GetApp().Members.GetOrAdd<TipFreeNode>().Offer = offer;
}

ButtonTip* ButtonTipBox::FindPointed() {
    const Input& input = GetApp().Input;
    Touchable* at = input.IsMouse() ? GetApp().Pointers.GetPointed() : nullptr;
    PressedPlace& place = GetApp().Members.GetOrAdd<PressedPlace>();
    if (!input.GetTouches().empty()) {
        pressed = at;
        place.At = input.GetPointer();
    }
    if (place.At && (input.GetPointer() - *place.At).Length() > PressedPlace::Rest) place.At.reset();
    if (!(pressed == at)) pressed = nullptr;
    ButtonTip* tip = at && !pressed && !place.At ? at->GetNode().Get<ButtonTip>() : nullptr;
    return tip && !tip->localizationTag.empty() ? tip : nullptr;
}

// Finds the disabled button that the player has just pressed, if there is a text that says why it's disabled.
void ButtonTipBox::FindRefused() {
    refusedSeconds += GetClock().RealDelta;
    if (refusedSeconds > Reading) refused = nullptr;
    for (const Touch& touch : GetApp().Input.GetTouches()) {
        if (touch.Phase == TouchPhase::Began) refused = nullptr;
        if (touch.Phase != TouchPhase::Ended) continue;
        const Touchable* at = GetApp().Pointers.FindAt(touch.Position);
        ButtonTip* tip = at && !at->IsInteractable() ? at->GetNode().Get<ButtonTip>() : nullptr;
        if (!tip || tip->Refusal.empty()) continue;
        refused = tip;
        refusedSeconds = 0;
    }
}

void ButtonTipBox::LateUpdate() {
    FindRefused();
    const bool isStillRefused = refused && !refused->Refusal.empty();  // otherwise the button was enabled meanwhile
    if (isStillRefused && refused->GetNode().IsActiveInScene()) return Show(*refused, refused->Refusal);
    ButtonTip* now = FindPointed();
    const float seconds = GetClock().RealDelta;
    restedSeconds = now && rested == now ? restedSeconds + seconds : 0;
    awaySeconds = now ? 0 : awaySeconds + seconds;
    rested = now;
    if (pressed || awaySeconds > Grace) return tip->SetActive(false);
    if (now && (tip->IsActive() || restedSeconds >= Rest)) Show(*now, now->localizationTag);
}

void ButtonTipBox::Show(const ButtonTip& next, const std::string& text) {
    tip->SetActive(true);
    name->Text = Localization::GetStringWithOptionalValues(text, next.Values);
    key->Text = next.GetKeyText();
    keyCap->SetActive(!key->Text.empty());
    tip->ArrangeNow();  // updates the tip's size, on which its position depends
    Place(next);
}

void ButtonTipBox::Place(const ButtonTip& next) {
    const Rect pixels = GetScreenArea(next.GetNode()), area = GetNode().GetRect();
    const Vec2 low = GetNode().FromPixels({pixels.Min.X, pixels.Min.Y});
    const Vec2 high = GetNode().FromPixels({pixels.Max.X, pixels.Max.Y}), half = tip->GetSize() / 2;
    const bool isBelow = next.below || high.Y + Gap + 2 * half.Y > area.Max.Y;
    constexpr float Margin = 12;
    const float edge = half.X + std::max(next.sides, Margin);
    const Vec2 middle = (low + high) / 2;
    const float x = std::clamp(middle.X, area.Min.X + edge, std::max(area.Min.X, area.Max.X) - edge);
    tip->SetPosition(Vec2{x, isBelow ? low.Y - Gap - half.Y : high.Y + Gap + half.Y} - area.Centre());
    if (next.beside) {
        const float aside = middle.X < area.Centre().X ? high.X + Gap + half.X : low.X - Gap - half.X;
        tip->SetPosition(Vec2{aside, middle.Y} - area.Centre());
    }
    const Node* offer = GetApp().Members.GetOrAdd<TipFreeNode>().Offer.Get();
    if (!offer || !offer->IsActiveInScene() || !GetScreenArea(*offer).Overlaps(GetScreenArea(*tip))) return;
    if (isBelow) return tip->SetActive(false);
    // The tip of a button below the offer fits above the offer.
    const float top = GetNode().FromPixels({0, GetScreenArea(*offer).Max.Y}).Y;
    tip->SetPosition({tip->GetPosition().X, top + Gap + half.Y - area.Centre().Y});
}

}  // namespace Gushmere::Client
