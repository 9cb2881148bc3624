#include "client/devtools/clips/ClipFrame.hpp"

#include <array>

#include "engine/render/Camera.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

namespace {

constexpr float ClipLineWidth = 0.2f, ClipHandleRadius = 1.6f;
constexpr Engine::Color ClipFrameColor{1, 0.87f, 0.36f, 1};

}  // namespace

void ClipFrame::Created() {
    BlocksTouch = false;
    auto& handle = GetNode().Add<Engine::Touchable>();
    handle.Shape = Engine::Touchable::Form::Circle;
    handle.Radius = ClipHandleRadius * 1.5f;
    Listen(handle.Pressed, [this](auto&, const Engine::PointerEvent& event) { lastMousePos = ToWorld(event); });
    Listen(handle.Dragged, [this](auto&, const Engine::PointerEvent& event) {
        const Engine::Vec2 now = ToWorld(event);
        Maker->Options.CameraPosition = Maker->Options.CameraPosition + (now - lastMousePos);
        lastMousePos = now;
    });
}

Engine::Vec2 ClipFrame::ToWorld(const Engine::PointerEvent& event) const {
    const Engine::Camera* camera = GetScene().GetMainCamera();
    return camera ? camera->ToWorld(event.Position) : lastMousePos;
}

void ClipFrame::Update() {
    const TutorialReplayData& cut = Maker->Options;
    GetNode().SetPosition(cut.CameraPosition);
    const Engine::Rect seen = TutorialReplayMaker::GetFrame(cut);
    const Engine::Vec2 corner = seen.Size() / 2;
    Mesh.Clear();
    Mesh.AddLine(std::array<Engine::Vec2, 4>{{{-corner.X, -corner.Y}, {corner.X, -corner.Y}, corner, {-corner.X, corner.Y}}},
                 ClipLineWidth, ClipFrameColor, true);
    Mesh.AddCircle({}, ClipHandleRadius, ClipFrameColor.WithAlpha(0.4f));
    Mesh.AddLine(std::array<Engine::Vec2, 2>{{{-2, 0}, {2, 0}}}, ClipLineWidth, ClipFrameColor);
    Mesh.AddLine(std::array<Engine::Vec2, 2>{{{0, -2}, {0, 2}}}, ClipLineWidth, ClipFrameColor);
}

}  // namespace Gushmere::Client
