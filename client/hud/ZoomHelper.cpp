#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/foundation/running/Settings.hpp"
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "client/hud/GhostPlacement.hpp"
#include "client/hud/buttons/PlacementButtons.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

using namespace Engine;

// A round magnifier beside the pointer, shown while a pipe is dragged or a mole or scanner is placed.
class ZoomHelper : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Child<Node>, scope), (Child<ScopeGlass>, glass), (Child<Node>, words),
                     (Child<Label>, errorMessageScoped), (Child<NoMoneyBar>, noMoneyBarScoped),
                     // The magnifier's position relative to the finger. Near the upper edge of the screen, the
                     // magnifier is below the finger.
                     (Vec2, BaseOffset, {0, 214}),
                     (float, HalfHeight, 6),  // half the height of the visible area, in world units
                     // The magnifier would hide a pipe at a smaller angle to the vertical.
                     (float, minimumOffsetAngle, 30),
                     (float, maximumOffset, 150),  // how far the magnifier moves to uncover a pipe that is dragged down
                     (float, MouseGap, 60),        // the distance between a mouse pointer and the magnifier
                     (float, HudHeight, 200))      // the height of the toolbar and the prices

    bool ShouldShowScopeView() {
        if (PipePlanner::Of(GetScene()).GetNode().IsActive()) return true;
        if (!GetApp().Input.HasPointer()) return false;
        const BuyButton* placing = GhostPlacement::Of(GetScene()).FindPlacing();
        const bool isScanner = dynamic_cast<const BuyScannerButton*>(placing);
        const bool isMole = dynamic_cast<const BuyMoleButton*>(placing);
        return (isMole && Settings::MoleScope.IsOn()) || (isScanner && Settings::ScannerScope.IsOn());
    }

    void Created() override { scope->SetActive(false); }

    void LateUpdate() override {
        const PixelPoint pointer = GetApp().Input.GetPointer();
        const Vec2 finger = CameraController::Of(GetScene()).GetCamera().ToWorld(pointer);
        const bool isShown = ShouldShowScopeView() && finger.Y < 0 && !GetApp().Pointers.IsOverInterface(pointer);
        scope->SetActive(isShown);
        ShowWords(isShown);
        if (!isShown) {
            aside = 0;
            return;
        }
        PlaceCamera(finger);
        const Vec2 at = GetNode().FromPixels(pointer), half = scope->GetSize() / 2;
        const Rect area = GetNode().GetRect();
        const bool isMouse = GetApp().Input.IsMouse();
        Vec2 place = isMouse ? PlaceByMouse(at) : PlaceByFinger(at);
        place.X = std::clamp(place.X, area.Min.X + half.X, std::max(area.Min.X + half.X, area.Max.X - half.X));
        scope->SetPosition(place - area.Centre());
        // The text hangs below the lens, within the window. It only covers the lens if there is no room, or if it would
        // hide the place under the finger.
        constexpr float Below = -128, Edge = 8, Joint = 28;
        const bool isAboveFinger = !isMouse && place.Y > at.Y;
        const float lowest = std::max(area.Min.Y + Edge, isAboveFinger ? at.Y + Joint : area.Min.Y);
        const float most = std::max(0.f, (area.Width() - words->GetSize().X) / 2 - Edge), middle = area.Centre().X;
        words->SetPosition({std::clamp(place.X, middle - most, middle + most) - place.X,
                            std::max(Below, words->GetSize().Y + lowest - place.Y)});
        // Hides the original text. The magnifier shows a copy of it and would cover parts of the original.
        PipePlanner::Of(GetScene()).words->SetActive(false);
    }

private:
    // Places the magnifier's camera, which stays within the land.
    void PlaceCamera(Vec2 finger) {
        const CameraController& main = CameraController::Of(GetScene());
        const float half = HalfHeight * main.zoomFactor();
        const float most = ToWorld(GetLevel().Config().LevelHalfWidth) - half;
        glass->Show({std::clamp(finger.X, -most, most), std::max(finger.Y, main.groundHeight + half)}, half);
    }

    // Shows the explanation of a planned pipe or object within the magnifier, because the finger covers it elsewhere.
    void ShowWords(bool isShown) {
        const PipePlanner& planner = PipePlanner::Of(GetScene());
        GhostPlacement& ghost = GhostPlacement::Of(GetScene());
        const bool isPipe = planner.GetNode().IsActive();
        ghost.ghostWords->SetActive(!isShown || isPipe);
        if (!isShown) return;
        const Label& price = isPipe ? *planner.price : *ghost.ghostPrice;
        errorMessageScoped->Text = isPipe ? planner.GetWords() : price.Text;
        words->SetActive(price.GetNode().IsActive() && !errorMessageScoped->Text.empty());
        const bool isRefused = isPipe ? planner.IsRefused() : ghost.IsTooExpensive();
        errorMessageScoped->Tint = GetApp().Resources.GetColor(isRefused ? "red" : "ink");
        noMoneyBarScoped->Show((isPipe ? planner.noMoneyBar : ghost.noMoneyBar)->GetPrice());
    }

    // Returns how far the magnifier must move aside so that it doesn't hide a pipe that is dragged straight down.
    float CalculateZoomViewOffset() const {
        const Component* held = PlacementMode::Of(GetScene()).GetOwner();
        const PipePlanner& planner = PipePlanner::Of(GetScene());
        if (!held || !planner.GetNode().IsActive()) return 0;
        const Vec2 way = planner.end->GetWorldPosition() - held->GetNode().GetWorldPosition();
        const float angle = std::atan2(std::abs(way.X), -way.Y) * 180 / std::numbers::pi_v<float>;
        return std::max(0.f, 1 - angle / minimumOffsetAngle) * (way.X < 0 ? -maximumOffset : maximumOffset);
    }

    Vec2 PlaceByFinger(Vec2 at) {
        aside = Lerp(aside, CalculateZoomViewOffset(), std::min(1.f, 12 * GetClock().RealDelta));
        const bool isAtTop = at.Y + BaseOffset.Y + scope->GetSize().Y / 2 > GetNode().GetRect().Max.Y;
        return at + Vec2{BaseOffset.X + (isAtTop ? 0 : aside), isAtTop ? -BaseOffset.Y : BaseOffset.Y};
    }

    // Returns the magnifier's position while a mouse is used: beyond the end of the pipe, because players look at what
    // lies ahead.
    Vec2 PlaceByMouse(Vec2 at) {
        constexpr float Clearly = 60, Frame = 10;
        const Rect area = GetNode().GetRect();
        const Vec2 size = scope->GetSize();
        const float reach = MouseGap + size.X / 2;
        const Component* held = PlacementMode::Of(GetScene()).GetOwner();
        if (held && PipePlanner::Of(GetScene()).GetNode().IsActive()) {
            const float way = at.X - GetNode().FromPixels(held->GetNode().GetPixelPosition()).X;
            if (std::abs(way) > Clearly) isLeft = way > 0;
        }
        if (at.X - reach - size.X / 2 < area.Min.X) isLeft = false;
        if (at.X + reach + size.X / 2 > area.Max.X) isLeft = true;
        aside = Lerp(aside, isLeft ? -reach : reach, aside == 0 ? 1 : std::min(1.f, 12 * GetClock().RealDelta));
        const Camera& camera = CameraController::Of(GetScene()).GetCamera();
        const float surface = GetNode().FromPixels(camera.ToPixels({})).Y;
        const float highest = std::min(surface, area.Max.Y - HudHeight) - size.Y / 2 - Frame;
        const float lowest = area.Min.Y + size.Y / 2 + words->GetSize().Y + Frame;
        return {at.X + aside, std::min(std::max(at.Y, lowest), highest)};
    }

    float aside = 0;
    bool isLeft = false;  // whether the magnifier is on the left of the mouse pointer
};
ENGINE_COMPONENT(ZoomHelper);

}  // namespace Gushmere::Client
