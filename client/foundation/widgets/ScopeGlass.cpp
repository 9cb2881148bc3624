#include "client/foundation/widgets/ScopeGlass.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ScopeGlass);

void ScopeGlass::Created() {
    constexpr int Corners = 48;
    const float radius = GetNode().GetSize().X / 2;
    picture = std::make_unique<RenderTarget>(384, 384);
    Page = picture.get();
    Mesh.AddPoint({}, Colors::White, {0.5f, 0.5f});
    for (int i = 0; i < Corners; ++i) {
        const Vec2 way = Vec2{1, 0}.Rotated(360.f * static_cast<float>(i) / Corners);
        Mesh.AddPoint(way * radius, Colors::White, {0.5f + way.X / 2, 0.5f - way.Y / 2});
    }
    Mesh.AddFan(0);

    Node& node = GetScene().GetRoot().AddChild("scopeCamera");
    node.SetActive(false);
    camera = node.Add<Camera>([&](Camera& made) { made.Target = picture.get(); });
}

void ScopeGlass::Show(Vec2 place, float halfHeight) {
    camera->HalfHeight = halfHeight;
    camera->GetNode().SetPosition(place);
}

}  // namespace Gushmere::Client
