#pragma once
#include "base/Event.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"
#include "engine/input/Input.hpp"
#include "engine/render/Camera.hpp"

namespace Gushmere::Client {

// The level's camera. Normally it shows the full width of the land, down to the ground that is accessible, and sinks as
// more of it opens. A double tap or a pinch zooms in; then dragging moves the view, and during placements it scrolls at
// the edges. In deep mode the player can always scroll.
class CameraController : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, pixelsToUnits, 32), (int, targetAssetWidth, 3840), (int, targetAssetHeight, 2160),
                     (float, zoomedInSizeFactor, 0.45f), (float, maxPinchZoomFactor, 0.2f), (float, zoomDuration, 1),
                     (float, horizontalEdgeScrollSizeFactor, 0.2f), (float, verticalEdgeScrollSizeFactor, 0.2f),
                     (float, edgeScrollSpeed, 45), (float, mouseScrollSpeed, 2.7f),
                     (float, deepModeKeyboardScrollSpeed, 15),  // in notches of the mouse wheel per second
                     (float, panningThreshold, 5),              // in pixels of a screen with 160 dots per inch
                     (float, shakeFalloff, 50),                 // in world units per second
                     (bool, allowZoom, true), (bool, allowEdgeScroll, true), (bool, allowPanning, true))

    static CameraController& Of(Engine::Scene& scene) { return RequireInScene<CameraController>(scene, "camera"); }
    Engine::Camera& GetCamera() const { return GetNode().Require<Engine::Camera>(); }

    bool isZoomedIn = false, isZooming = false, isPanning = false, isPinchZooming = false;
    bool isEdgeScrolling = false;  // true while an object is dragged near the window's edge
    float cameraZoomedOutHeight = 0, cameraZoomedOutWidth = 0;  // half the size of the visible area, when zoomed out
    float groundHeight = 0;                                     // the y coordinate where the visible ground ends

    float CameraWorldHeight() const { return GetCamera().HalfHeight; }
    float CameraWorldWidth() const;  // for other editions
    float zoomFactor() const { return CameraWorldHeight() / cameraZoomedOutHeight; }
    // Returns the scale for texts in the world that have the same size on the screen at any zoom.
    float GetTextScale() const { return 0.05f * zoomFactor(); }
    float screenToWorldScale() const;
    float worldLeftEdge() const;
    float worldRightEdge() const;
    float getSideOffset() const;

    Base::Event<CameraController, bool> OnZoom;  // raised when the zoom changes; passes true when zooming in
    Base::Event<CameraController, bool> OnStartZoom, OnEndZoom;

    void ZoomIn(Engine::Vec2 location);
    void ZoomOut();
    void CancelDoubleTap() { isTap = false; }  // the last tap had another effect, so it can't begin a double tap
    void ZoomOutInstant();
    void ScreenShake(float intensity) { shakeAmount += intensity; }
    // Returns the nearest position at which a text of this width is completely visible.
    Engine::Vec2 KeepInView(Engine::Vec2 middle, float width) const;
    Engine::Vec2 ClampPosition(Engine::Vec2 position, float factor) const;

    void Created() override;
    void Start() override;
    void LateUpdate() override;

private:
    void UpdateSize();
    void UpdateLevelHeight() { groundHeight = -ToWorld(GetLevel().Data().CurrentGroundHeight); }
    Engine::Vec2 RestPosition() const;
    struct Insets {
        float Left = 0, Right = 0, Bottom = 0, Top = 0;
    };
    Insets GetInsets() const;
    void HandleInput();
    bool IsDoubleTap(const Engine::Touch& touch);
    void HandleTouch(const Engine::Touch& touch);
    void HandlePinchZoom(const Engine::Touch& a, const Engine::Touch& b);
    void HandleEdgeScrolling(Engine::PixelPoint at);
    void Scroll(Engine::Vec2 way);
    void HandleDeepModeScrolling();
    void FollowDrill();
    void BeginZoom(bool isIn);
    void StepZoom();
    void StepShake();

    Engine::PixelPoint lastPress;  // the position of the last press, used to recognise double taps
    bool isTap = false;
    bool startPanning = false;
    Engine::PixelPoint startPanningPos;
    double startZoomTime = 0;
    float zoomStartSize = 0;
    Engine::Vec2 startZoomPos, targetZoomPos;
    float cameraDepth = 0;
    bool hasScrolled = false;  // after scrolling by hand, the view no longer follows the deepest drill
    float shakeAmount = 0;
    Engine::PixelRect sizedView;
    Engine::Rect sizedArea;
};

}  // namespace Gushmere::Client
