#include "client/level/CameraController.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/running/InputManager.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CameraController);

void CameraController::Created() {
    CameraConfig& config = GushmereHelper::Of(GetScene()).Config;
    config.PixelsPerUnit = pixelsToUnits;
    config.CameraTargetWidth = static_cast<float>(targetAssetWidth);
}

void CameraController::Start() {
    UpdateLevelHeight();
    UpdateSize();
    GetCamera().HalfHeight = cameraZoomedOutHeight;
    GetNode().SetPosition(RestPosition());
    // At the end of the level, the camera shows the whole ground and the player can't move it.
    Listen(GetLevel().FogRemoverStarted, [this] {
        ZoomOut();
        allowZoom = false;
    });
    // A diamond extends the level, so the player may zoom again.
    Listen(GetLevel().UsedDiamond, [this] { allowZoom = true; });
    if (GetLevel().Data().FogRemover.Started) allowZoom = false;
    if (!GetLevelScript().isDeepMode()) return;
    cameraDepth = -ToWorld(GetDepthReached(GetLevel().Data()));
    GetNode().SetPosition(ClampPosition({getSideOffset(), cameraDepth}, 1));
}

// --- Sizes

float CameraController::CameraWorldWidth() const {
    const PixelRect pixels = GetCamera().GetPixelRect();
    return CameraWorldHeight() * static_cast<float>(pixels.Width) / static_cast<float>(pixels.Height);
}

float CameraController::screenToWorldScale() const {
    return CameraWorldHeight() / (static_cast<float>(GetCamera().GetPixelRect().Height) * 0.5f);
}

// Returns how far notches and round corners reach into the picture from each side, in pixels.
CameraController::Insets CameraController::GetInsets() const {
    const PixelRect view = GetCamera().GetPixelRect();
    const Rect& safe = GetApp().Screen.SafeArea;
    const auto x = static_cast<float>(view.X), y = static_cast<float>(view.Y);
    return {std::max(0.f, safe.Min.X - x), std::max(0.f, x + static_cast<float>(view.Width) - safe.Max.X),
            std::max(0.f, safe.Min.Y - y), std::max(0.f, y + static_cast<float>(view.Height) - safe.Max.Y)};
}

float CameraController::worldLeftEdge() const {
    return -ToWorld(GetLevel().Config().LevelHalfWidth) - GetInsets().Left * screenToWorldScale();
}

float CameraController::worldRightEdge() const {
    return ToWorld(GetLevel().Config().LevelHalfWidth) + GetInsets().Right * screenToWorldScale();
}

float CameraController::getSideOffset() const {
    const Insets insets = GetInsets();
    return screenToWorldScale() * (insets.Right - insets.Left) * 0.5f;
}

// Fits the width of the level into the safe area, and shows at least the height of the background art.
void CameraController::UpdateSize() {
    sizedView = GetCamera().GetPixelRect();
    sizedArea = GetApp().Screen.SafeArea;
    const Insets insets = GetInsets();
    const auto width = static_cast<float>(sizedView.Width), height = static_cast<float>(sizedView.Height);
    cameraZoomedOutHeight = static_cast<float>(targetAssetHeight) / pixelsToUnits * 0.5f * height /
                            std::max(height - insets.Bottom - insets.Top, 1.f);
    cameraZoomedOutWidth = cameraZoomedOutHeight * width / height;
    const float required =
        ToWorld(GetLevel().Config().LevelHalfWidth) * width / std::max(width - insets.Left - insets.Right, 1.f);
    if (cameraZoomedOutWidth < required) {
        cameraZoomedOutHeight *= required / cameraZoomedOutWidth;
        cameraZoomedOutWidth = required;
    }
}

Vec2 CameraController::RestPosition() const {
    return {getSideOffset(), groundHeight + cameraZoomedOutHeight - GetInsets().Bottom * screenToWorldScale()};
}

Vec2 CameraController::ClampPosition(Vec2 position, float factor) const {
    const Insets insets = GetInsets();
    const float halfHeight = cameraZoomedOutHeight * factor, halfWidth = cameraZoomedOutWidth * factor;
    const float scale = halfHeight / (static_cast<float>(GetCamera().GetPixelRect().Height) * 0.5f);
    const float left = worldLeftEdge() + halfWidth, right = worldRightEdge() - halfWidth;
    const float x = left > right ? getSideOffset() : std::clamp(position.X, left, right);
    const float low = groundHeight + halfHeight - scale * insets.Bottom;
    const float top = 2 * cameraZoomedOutHeight - halfHeight + scale * insets.Top +
                      (GetLevelScript().isDeepMode() ? -halfHeight : groundHeight);
    return {x, std::max(low, std::min(position.Y, top))};
}

Vec2 CameraController::KeepInView(Vec2 middle, float width) const {
    const Rect view = GetCamera().GetView();
    const float side = std::max(0.f, (view.Width() - width) / 2);
    return {std::clamp(middle.X, view.Centre().X - side, view.Centre().X + side), middle.Y};
}

// --- Updates in each frame

void CameraController::LateUpdate() {
    UpdateLevelHeight();
    if (!(GetCamera().GetPixelRect() == sizedView) || !(GetApp().Screen.SafeArea == sizedArea)) {
        const float factor = zoomFactor();
        UpdateSize();
        GetCamera().HalfHeight = cameraZoomedOutHeight * factor;
        const bool isFree = isZoomedIn || GetLevelScript().isDeepMode();
        GetNode().SetPosition(isFree ? ClampPosition(GetNode().GetPosition(), factor) : RestPosition());
    }
    HandleInput();
    if (isZooming) StepZoom();
    if (!isZoomedIn && !isZooming) {
        GetLevelScript().isDeepMode() ? HandleDeepModeScrolling() : GetNode().SetPosition(RestPosition());
    } else if (!isZooming && !isPinchZooming) {  // the visible land moves down as the ground opens
        GetNode().SetPosition(ClampPosition(GetNode().GetPosition(), zoomFactor()));
    }
    StepShake();
}

void CameraController::StepShake() {
    GetCamera().PictureOffset = {};
    if (shakeAmount <= 0) return;
    Engine::Random& random = GetScene().Random;
    const Vec2 shakeOffset = Vec2{std::sqrt(random.Value()) * shakeAmount, 0}.Rotated(random.Range(0.f, 360.f));
    constexpr float SkyEdge = 80;  // beyond this distance from the middle, no sky is painted
    const Rect view = GetCamera().GetView();
    GetCamera().PictureOffset = {
        std::clamp(shakeOffset.X, std::min(0.f, -SkyEdge - view.Min.X), std::max(0.f, SkyEdge - view.Max.X)),
        shakeOffset.Y};
    shakeAmount = std::max(0.f, shakeAmount - GetClock().RealDelta * shakeFalloff);
}

// --- Zoom

void CameraController::ZoomIn(Vec2 location) {
    if (!allowZoom) return;
    targetZoomPos = ClampPosition(location, zoomedInSizeFactor);
    BeginZoom(true);
}

void CameraController::ZoomOut() {
    if (allowZoom) BeginZoom(false);
}

void CameraController::BeginZoom(bool isIn) {
    isZoomedIn = isIn;
    isZooming = true;
    zoomStartSize = CameraWorldHeight();
    startZoomTime = GetClock().RealTime;
    startZoomPos = GetNode().GetPosition();
    OnZoom.Raise(*this, isIn);
    OnStartZoom.Raise(*this, isIn);
}

void CameraController::ZoomOutInstant() {
    isZoomedIn = isZooming = false;
    GetCamera().HalfHeight = cameraZoomedOutHeight;
    GetNode().SetPosition(RestPosition());
    OnZoom.Raise(*this, false);
}

void CameraController::StepZoom() {
    const float time =
        std::clamp(static_cast<float>(GetClock().RealTime - startZoomTime) / std::max(zoomDuration, 1e-3f), 0.f, 1.f);
    const float eased = 3 * time * time - 2 * time * time * time;
    GetCamera().HalfHeight = Lerp(zoomStartSize, cameraZoomedOutHeight * (isZoomedIn ? zoomedInSizeFactor : 1), eased);
    // Keeps the target inside the land, because the window may have been resized since the player zoomed in.
    Vec2 target = ClampPosition(targetZoomPos, zoomedInSizeFactor);
    if (!isZoomedIn) {
        target = GetLevelScript().isDeepMode() ? ClampPosition({getSideOffset(), cameraDepth}, 1) : RestPosition();
    }
    GetNode().SetPosition(Lerp(startZoomPos, target, eased));
    if (time < 1) return;
    isZooming = false;
    OnEndZoom.Raise(*this, isZoomedIn);
}

// --- Touch and mouse input

void CameraController::HandleInput() {
    const std::vector<Touch>& touches = GetApp().Input.GetTouches();
    if (LessonLocks::Of(GetScene()).Any(&LessonLock::View)) {
        isPanning = startPanning = isEdgeScrolling = isPinchZooming = false;
        return;
    }
    if (touches.size() == 2) {
        isPanning = startPanning = isEdgeScrolling = false;
        if (allowZoom) HandlePinchZoom(touches[0], touches[1]);
        return;
    }
    isPinchZooming = false;
    if (touches.empty()) {
        isPanning = startPanning = isEdgeScrolling = false;
    } else {
        for (const Touch& touch : touches) HandleTouch(touch);
    }
}

// Returns whether the tap completes a double tap. Two quick swipes don't count, and neither do two taps far apart.
bool CameraController::IsDoubleTap(const Touch& touch) {
    constexpr float Reach = 0.3f;  // the maximum distance between the two taps, in inches
    const bool isNear = (touch.Position - lastPress).Length() < Reach * GetApp().Screen.Dpi;
    const bool isSecond = touch.Phase == TouchPhase::Began && touch.TapCount == 2 && isTap && isNear;
    if (touch.Phase == TouchPhase::Began) {
        lastPress = touch.Position;
        isTap = true;
    } else if (!isNear) {
        isTap = false;
    }
    return isSecond;
}

void CameraController::HandleTouch(const Touch& touch) {
    const bool isDoubleTap = IsDoubleTap(touch);
    const bool began = touch.Phase == TouchPhase::Began;
    const bool isPlacing = PlacementMode::Of(GetScene()).IsActive();  // placing disables panning and double taps
    if (isZoomedIn || GetLevelScript().isDeepMode()) {
        if (!isPlacing && allowPanning) {
            if (began && !GetApp().Pointers.IsOverInterface(touch.Position)) {
                startPanning = true;
                startPanningPos = touch.Position;
            }
            const float moved = (touch.Position - startPanningPos).Length() * 160 / GetApp().Screen.Dpi;
            if (startPanning && moved > panningThreshold) {
                isPanning = true;
                startPanning = false;
            }
            if (isPanning && touch.Phase == TouchPhase::Moved) {
                Scroll(Vec2{-touch.Change.X, -touch.Change.Y} * screenToWorldScale());
            }
        }
        if (isPlacing && allowEdgeScroll) {
            if (began && !GetApp().Pointers.IsOverInterface(touch.Position)) isEdgeScrolling = true;
            const bool isHeld = !began && touch.Phase != TouchPhase::Ended;
            if (isEdgeScrolling && isHeld && !GetApp().Pointers.FindUnder<CancelPlacementBuyButton>(touch.Position))
                HandleEdgeScrolling(touch.Position);
        }
    }
    const bool isOnLand = GetApp().Pointers.WasMeant(touch) && !GetApp().Pointers.IsOverInterface(touch.Position);
    if (isDoubleTap && !isZooming && !isPlacing && isOnLand) {
        if (isZoomedIn) {
            ZoomOut();
        } else {
            ZoomIn(GetCamera().ToWorld(touch.Position));
        }
    }
}

void CameraController::HandleEdgeScrolling(PixelPoint at) {
    const PixelRect view = GetCamera().GetPixelRect();
    // Returns 0 at the inner border of the scrolling zone and 1 at the edge of the picture.
    const auto strength = [](float at, int size, float zone) {
        const auto length = static_cast<float>(size);
        const float inset = zone * length, place = std::clamp(at, 0.f, length);
        if (place < inset) return -(1 - place / inset) * (1 - place / inset);
        if (place > length - inset) return (place - length + inset) / inset * (place - length + inset) / inset;
        return 0.f;
    };
    const Vec2 way{strength(at.X - static_cast<float>(view.X), view.Width, horizontalEdgeScrollSizeFactor),
                   strength(at.Y - static_cast<float>(view.Y), view.Height, verticalEdgeScrollSizeFactor)};
    Scroll(way * (edgeScrollSpeed * GetClock().RealDelta * zoomFactor()));
}

// Scrolls the view. In deep mode, the camera returns to the new depth when the player zooms out.
void CameraController::Scroll(Vec2 way) {
    hasScrolled = true;
    const Vec2 at = GetNode().GetPosition() + way;
    cameraDepth = at.Y;
    GetNode().SetPosition(ClampPosition(at, zoomFactor()));
}

void CameraController::HandlePinchZoom(const Touch& a, const Touch& b) {
    for (const Touch* touch : {&a, &b}) {
        if (touch->Phase == TouchPhase::Began && !GetApp().Pointers.IsOverInterface(touch->Position))
            isPinchZooming = true;
    }
    if (!isPinchZooming) return;
    const PixelPoint wasA = a.Position - a.Change, wasB = b.Position - b.Change;
    const Vec2 pivot = GetCamera().ToWorld({(wasA.X + wasB.X) / 2, (wasA.Y + wasB.Y) / 2});
    const PixelPoint was = wasA - wasB, now = a.Position - b.Position;
    const float length = was.Length();
    float ratio = 1;
    if (length > 1e-5f) {
        const float along = std::abs(now.X * was.X + now.Y * was.Y) / length;
        ratio = length / std::max(along, 1e-3f);
    }
    const float size = CameraWorldHeight();
    ratio = std::clamp(ratio, cameraZoomedOutHeight * maxPinchZoomFactor / size, cameraZoomedOutHeight / size);
    GetCamera().HalfHeight = size * ratio;
    isZoomedIn = zoomFactor() < 0.999f;  // a touch may have stopped the zoom animation halfway
    GetNode().SetPosition(ClampPosition(pivot - (pivot - GetNode().GetPosition()) * ratio, zoomFactor()));
    isZooming = false;
}

void CameraController::HandleDeepModeScrolling() {
    const InputManager& input = *InputManager::Instance();
    const int keys =
        static_cast<int>(input.DeepModeScrollUp.IsPressed) - static_cast<int>(input.DeepModeScrollDown.IsPressed);
    const float way = keys != 0 ? static_cast<float>(keys) * deepModeKeyboardScrollSpeed * GetClock().RealDelta
                                : GetApp().Input.GetWheel().Y;
    if (way != 0) Scroll({0, way * mouseScrollSpeed});
    if (GetLevel().IsReplay && !GetLevelScript().IsShowMeReplay && !hasScrolled) FollowDrill();
}

// Follows the deepest drill while a recording is watched.
void CameraController::FollowDrill() {
    constexpr float Haste = 2;  // the camera's speed is Haste times its distance from the drill
    const float drill = -ToWorld(GetDepthReached(GetLevel().Data()));
    cameraDepth = Lerp(cameraDepth, drill, std::min(1.f, Haste * GetClock().RealDelta));
    GetNode().SetPosition(ClampPosition({getSideOffset(), cameraDepth}, 1));
}

}  // namespace Gushmere::Client
