#include "client/hud/ZoomHelper.hpp"

#include <algorithm>
#include <cmath>

#include "client/hud/buttons/PlacementButtons.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ZoomHelper);

void ZoomHelper::Created() {
    constexpr int Corners = 48;
    const float radius = scope->GetSize().X / 2 - 8;
    picture = std::make_unique<RenderTarget>(384, 384);
    glass->Page = picture.get();
    Mesh& mesh = glass->Mesh;
    mesh.AddPoint({}, Colors::White, {0.5f, 0.5f});
    for (int i = 0; i < Corners; ++i) {
        const Vec2 way = Vec2{1, 0}.Rotated(360.f * static_cast<float>(i) / Corners);
        mesh.AddPoint(way * radius, Colors::White, {0.5f + way.X / 2, 0.5f - way.Y / 2});
    }
    for (uint32_t i = 0; i < Corners; ++i) mesh.AddTriangle(0, 1 + i, 1 + (i + 1) % Corners);

    Node& node = GetScene().GetRoot().AddChild("scopeCamera");
    node.SetActive(false);
    camera = node.Add<Camera>([&](Camera& made) { made.Target = picture.get(); });
    scope->SetActive(false);
}

bool ZoomHelper::ShouldShowScopeView() {
    if (PipePlanner::Of(GetScene()).GetNode().IsActive()) return true;
    const auto* mole = GetScene().Find("hud/buyMole");
    return mole && mole->Require<BuyMoleButton>().IsPlacing() && !GetApp().Input.GetTouches().empty();
}

void ZoomHelper::LateUpdate() {
    const PixelPoint pointer = GetApp().Input.GetPointer();
    const Vec2 finger = CameraController::Of(GetScene()).GetCamera().ToWorld(pointer);
    const bool isShown = ShouldShowScopeView() && finger.Y < 0 && !GetApp().Pointers.IsOverInterface(pointer);
    scope->SetActive(isShown);
    camera->GetNode().SetActive(isShown);
    if (!isShown) return;
    PlaceCamera(finger);
    const Rect area = GetNode().GetRect();
    const Vec2 at = GetNode().FromPixels(pointer), half = scope->GetSize() / 2;
    const bool isAtTop = at.Y + BaseOffset.Y + half.Y > area.Max.Y;
    Vec2 place = at + Vec2{BaseOffset.X, isAtTop ? -BaseOffset.Y : BaseOffset.Y};
    place.X = std::clamp(place.X, area.Min.X + half.X, std::max(area.Min.X + half.X, area.Max.X - half.X));
    scope->SetPosition(place - area.Centre());
    const Label& price = *PipePlanner::Of(GetScene()).price;
    errorMessageScoped->GetNode().SetActive(price.GetNode().IsActiveInScene());
    errorMessageScoped->Text = price.Text;
    errorMessageScoped->Tint = price.Tint;
}

// It never looks beyond the land.
void ZoomHelper::PlaceCamera(Vec2 finger) {
    const CameraController& main = CameraController::Of(GetScene());
    camera->HalfHeight = HalfHeight * main.zoomFactor();
    const float most = ToWorld(GetLevel().Config().LevelHalfWidth) - camera->HalfHeight;
    camera->GetNode().SetPosition(
        {std::clamp(finger.X, -most, most), std::max(finger.Y, main.groundHeight + camera->HalfHeight)});
}

}  // namespace Gushmere::Client
