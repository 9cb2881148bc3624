#include "client/hud/GhostPlacement.hpp"

#include <utility>

#include "client/app/TimeManager.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/Finds.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "engine/app/App.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(GhostPlacement);
ENGINE_COMPONENT(CancelPlacementBuyButton);

namespace {
constexpr float GhostReach = 4;  // half the height of a preview with its price, in world units
}

void GhostPlacement::Created() {
    ghost->GetNode().SetActive(false);
    circle->GetNode().SetActive(false);
    panel->Hide();
    for (BuyButton* button : GetScene().GetRoot().GetAllBelow<BuyButton>()) buttons.emplace_back(button);
    cancelTarget = GetScene().Find("hud/cancelPlacement");
}

BuyButton* GhostPlacement::FindPlacing() {
    for (const Handle<BuyButton>& button : buttons) {
        if (button && button->IsPlacing()) return button.Get();
    }
    return nullptr;
}

bool GhostPlacement::IsInBand(const BuyButton& button, Vec2 finger) const {
    return button.IsUnderground() ? finger.Y <= 0 : std::abs(finger.Y) <= button.maxPlacementHeight;
}

const char* GhostPlacement::GetRefusal(const BuyButton& button, Vec2 finger) const {
    const bool isInBand = IsInBand(button, finger);
    if (button.IsUnderground()) return isInBand ? "hint_place_too_far" : "hint_place_in_earth";
    if (isInBand) return FindRoomBeside(button, GushmereHelper::Of(GetScene()).ToGamePosition(finger));
    return finger.Y > 0 ? "hint_place_it" : "hint_place_on_grass";
}

const char* GhostPlacement::FindRoomBeside(const BuyButton& button, GamePosition at) const {
    const Fix32 everywhere = GetLevel().Config().LevelHalfWidth * 2;
    // Returns whether there is room at a position, with some tolerance for the pointer.
    const auto hasRoom = [&](Fix32 i) {
        return button.Fits({i - Fix32::Half(), at.J}) && button.Fits({i + Fix32::Half(), at.J});
    };
    const auto room = FindRoom(at.I, everywhere, hasRoom);
    return !room ? "hint_place_taken" : *room < at.I ? "hint_place_left" : "hint_place_right";
}

void GhostPlacement::Update() {
    const bool isBlocked = TimeManager::Of(GetScene()).BlocksPointer(),
               wasBlocked = std::exchange(isCovered, isBlocked);
    BuyButton* button = isBlocked ? nullptr : FindPlacing();
    ghost->GetNode().SetActive(button != nullptr);
    if (!button) {
        circle->GetNode().SetActive(false);
        panel->Hide();
        placingTouch.reset();
        // Forgets the last button when another action has begun, such as dragging a pipe.
        if (PlacementMode::Of(GetScene()).IsActive()) lastPlacing = nullptr;
        ExplainEmptySelection();
        return OfferCancel();
    }
    lastPlacing = button;
    lastHeld = lastInSeries = GetClock().RealTime;
    // The key press that closes a menu doesn't cancel the placement as well.
    if (InputManager::Instance()->Cancel.WasPressed && !wasBlocked) return PlacementMode::Of(GetScene()).Leave(*button);
    const Vec2 finger = CameraController::Of(GetScene()).GetCamera().ToWorld(GetApp().Input.GetPointer());
    const GamePosition at = GushmereHelper::Of(GetScene()).ToGamePosition(finger);
    button->Follow(at);
    const bool fits = IsInBand(*button, finger) && button->Fits(at);
    Show(*button, finger, fits);
    ExplainInvalidPlace(*button, finger, fits);
    HandleTouches(*button);
    OfferCancel();
}

void GhostPlacement::Show(const BuyButton& button, Vec2 finger, bool canPlace) {
    const Palettes& palettes = *Palettes::Instance();
    const bool snaps = canPlace && !button.IsUnderground();
    const PixelPoint pointer = GetApp().Input.GetPointer();
    GetNode().SetPosition(snaps ? Vec2{finger.X, 0} : finger);
    const Sprite* picture = button.ghostSprite;
    const bool isSeen =
        GetApp().Input.HasPointer() && !GetApp().Pointers.IsOverInterface(pointer) && (picture || finger.Y <= 0);
    ghost->GetNode().SetActive(isSeen);
    const float radius = button.Radius();
    circle->GetNode().SetActive(isSeen && canPlace && radius > 0);
    circle->SetRadius(radius);
    const bool marksPanel = isSeen && canPlace && button.MarksPanel();
    panel->FillColor = button.panelColor;
    panel->LineColor = button.panelColor.WithAlpha(0.6f);
    marksPanel ? panel->ShowAt(GushmereHelper::Of(GetScene()).ToGamePosition(finger)) : panel->Hide();
    ghost->Picture = picture;
    ghost->GetNode().SetScale(button.ghostScale);
    ghost->Tint = palettes.Get("level", canPlace ? "GhostDefaultSpriteColor" : "GhostSpriteColor");
    if (!picture) ghost->Tint.A = 0;
    refusal->SetActive(!canPlace && picture);
    const double price = button.PlacedPrice();
    ghostPrice->GetNode().SetActive(price > 0 && button.ShowsPrice() &&
                                    !LessonLocks::Of(GetScene()).Any(&LessonLock::Prices));
    ghostPrice->Text = FormatPrice(price);
    isTooExpensive = !button.CanPay();
    SetReadableTint(*ghostPrice,
                    isTooExpensive ? palettes.Get("level", "GhostPriceNoMoney") : GetLevelScript().IngameTextColor());
    noMoneyBar->Show(price);
}

void GhostPlacement::DragWithTouch(int touch) {
    placingTouch = touch;
    isCarried = true;
}

void GhostPlacement::HandleTouches(BuyButton& button) {
    const auto& touches = GetApp().Input.GetTouches();
    if (touches.size() != 1) return placingTouch.reset();  // two fingers are a zoom gesture
    const Touch& touch = touches.front();
    const bool isNew = touch.Phase == TouchPhase::Began && !GetApp().Pointers.IsOverInterface(touch.Position);
    if (isNew && GetApp().Pointers.WasMeant(touch)) {
        placingTouch = touch.Id;
        isCarried = false;
    }
    if (touch.Phase == TouchPhase::Canceled) placingTouch.reset();
    if (touch.Phase != TouchPhase::Ended || touch.Id != placingTouch) return;
    placingTouch.reset();
    CameraController::Of(GetScene()).CancelDoubleTap();
    PlacementMode& mode = PlacementMode::Of(GetScene());
    if (GetApp().Pointers.FindUnder<CancelPlacementBuyButton>(touch.Position)) return mode.Leave(button);
    // If the player releases the object over the interface, it isn't placed and stays selected.
    if (isCarried ? GetApp().Pointers.IsOverInterface(touch.Position)
                  : ClickGuard::Of(GetApp()).IsOverKnown(touch.Position))
        return;
    const Vec2 finger = CameraController::Of(GetScene()).GetCamera().ToWorld(touch.Position);
    const GamePosition at = GushmereHelper::Of(GetScene()).ToGamePosition(finger);
    button.Follow(at);  // moves the object to the pointer's latest position
    const bool fits = IsInBand(button, finger) && button.Fits(at);
    const bool canPay = button.CanPay(), isBought = fits && canPay && button.Buy(at);
    if (!isBought && button.ghostSprite) GetLevelScript().PlayAudioInvalidPlacement();
    if (!fits || !canPay)
        HintBalloon::Of(GetScene()).Refuse(fits ? "hint_too_dear" : GetRefusal(button, finger), finger, GhostReach);
    if (fits && !button.placesMultiple) mode.Leave(button);
    if (isBought && mode.IsActive()) LevelHints::Of(GetScene()).HintAtNextPlacement(button.GetNode(), button.nextHint);
}

// Explains why the preview shows a red cross, once the player has held it still for a moment.
void GhostPlacement::ExplainInvalidPlace(const BuyButton& button, Vec2 finger, bool fits) {
    constexpr float Patience = 0.7f;
    const bool isNearInvalidPlace = !fits && ghost->GetNode().IsActive() && Distance(finger, crossedAt) < 0.5f;
    crossedAt = finger;
    const float before = std::exchange(crossedSeconds, isNearInvalidPlace ? crossedSeconds + GetClock().RealDelta : 0);
    if (before >= Patience || crossedSeconds < Patience || LessonLocks::Of(GetScene()).Any(&LessonLock::Hints)) return;
    HintBalloon::Of(GetScene()).Refuse(GetRefusal(button, finger), finger, GhostReach);
    HintBalloon::Of(GetScene()).EndWhen([this] { return crossedSeconds == 0; });
}

// Explains why a click places nothing: the player has reached a limit, or has deselected the button without knowing
// that it stays selected after a placement. Quickly repeated clicks of this kind don't zoom the view.
void GhostPlacement::ExplainEmptySelection() {
    constexpr double Memory = 3, Pause = 1;
    const double now = GetClock().RealTime;
    if (!lastPlacing || now - lastHeld > Memory || TimeManager::Of(GetScene()).BlocksPointer()) return;
    const bool isLimited = !lastPlacing->IsAvailable(), isTaught = LessonLocks::Of(GetScene()).Any(&LessonLock::Hints);
    for (const Touch& touch : GetApp().Input.GetTouches()) {
        if (touch.Phase != TouchPhase::Ended || GetApp().Pointers.IsOverInterface(touch.Position)) continue;
        const Vec2 finger = CameraController::Of(GetScene()).GetCamera().ToWorld(touch.Position);
        if (!IsInBand(*lastPlacing, finger)) continue;
        // Ignores a second click on the building that was just placed.
        if (!lastPlacing->placesMultiple && !lastPlacing->Fits(GushmereHelper::Of(GetScene()).ToGamePosition(finger)))
            continue;
        if (now - lastInSeries < Pause) {
            lastInSeries = now;
            CameraController::Of(GetScene()).CancelDoubleTap();
        }
        if (isTaught || (isLimited && lastPlacing->Refusal.empty())) continue;
        HintBalloon::Of(GetScene())
            .ShowHintBelow(isLimited ? lastPlacing->Refusal : "hint_empty_hand", lastPlacing->GetNode());
    }
}

// Shows the area in which the player can release the object to cancel the placement. It doesn't appear for a short tap,
// and never under the finger, so that the player can still build there.
void GhostPlacement::OfferCancel() {
    constexpr float Patience = 0.2f;
    if (!cancelTarget) return;
    heldSeconds = !placingTouch ? 0 : heldSeconds + GetClock().RealDelta;
    const Vec2 finger = cancelTarget->FromPixels(GetApp().Input.GetPointer());
    if (heldSeconds == 0) {
        cancelTarget->SetActive(false);
    } else if (heldSeconds > Patience && !cancelTarget->GetRect().Contains(finger)) {
        cancelTarget->SetActive(true);
    }
}

}  // namespace Gushmere::Client
