#include "client/hud/BuyButton.hpp"

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/GhostPlacement.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "engine/app/App.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

std::string BuyButton::GetPriceText() const { return FormatPrice(Price()); }

// A player in debt can't build anything, not even a rig that comes with the land for free.
bool BuyButton::CanPay() const { return CanAfford() && PlacedPrice() <= GetLevel().Data().Money.Double(); }

void BuyButton::Start() {
    GetNode().SetActive(IsOffered());
    Listen(GetButton().DragBegan, [this](auto&, const Engine::PointerEvent& event) { DragOut(event); });
    Listen(GetButton().DragEnded, [this](auto&, const Engine::PointerEvent& event) { EndDrag(event); });
}

void BuyButton::Update() {
    if (!GetLevel().IsReplay && !TimeManager::Of(GetScene()).BlocksPointer()) GushmereButton::Update();
    const bool isAvailable = IsAvailable();
    const bool isKept =
        GuyManager::Of(GetScene()).BlocksBuying() || LessonLocks::Of(GetScene()).Any(&LessonLock::Tools);
    GetButton().Interactable = isAvailable && !GetLevel().IsReplay && !isKept;
    GetNode().Require<Engine::StateLook>().DisabledPicture =
        GetApp().Resources.GetSprite(isAvailable ? "hud/button_disabled" : "hud/button_reached");
    if (!isAvailable && IsPlacing()) {
        PlacementMode::Of(GetScene()).Leave(*this);
        if (!Refusal.empty() && !LessonLocks::Of(GetScene()).Any(&LessonLock::Hints))
            HintBalloon::Of(GetScene()).ShowHintBelow(Refusal, GetNode());
    }
    ShowPrice(*price, GetPriceText(), CanAfford());
    selected->SetActive(IsPlacing());
}

void BuyButton::OnClick() {
    PlacementMode& mode = PlacementMode::Of(GetScene());
    if (IsPlacing()) return mode.Leave(*this);
    mode.Enter(*this, !IsUnderground());
    // Buttons on the land disappear now. The player expects it, so a quick press at their place must count.
    Engine::ClickGuard::Of(GetApp()).Moved();
}

void BuyButton::DragOut(const Engine::PointerEvent& event) {
    wasPlacing = IsPlacing();
    if (!wasPlacing) OnClick();
    if (IsPlacing()) GhostPlacement::Of(GetScene()).DragWithTouch(event.Touch);
}

// Ends a drag that began on the button. The drag counts as a click if it also ends on the button.
void BuyButton::EndDrag(const Engine::PointerEvent& event) {
    if (wasPlacing && GetApp().Pointers.FindAt(event.Position) == &GetButton()) OnClick();
}

}  // namespace Gushmere::Client
