#include "client/level/views/PanelHighlight.hpp"

#include <cmath>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PanelHighlight);

void PanelHighlight::ShowAt(GamePosition at) {
    GetNode().SetActive(true);
    const Ground& ground = GetLevel().Data().Ground;
    const GroundPanel panel = ground.GetPanel(at);
    const Triangle triangle = ground.GetPanelTriangle(panel.Position, panel.Orientation);
    const Vec2 middle = ToWorld(ground.GetPanelCenter(panel));
    GetNode().SetWorldPosition(middle);
    if (panel.Orientation == shown.Orientation && FillColor == shownColor) return;
    shown = panel;
    shownColor = FillColor;
    const Vec2 corners[] = {ToWorld(triangle.P1) - middle, ToWorld(triangle.P2) - middle,
                            ToWorld(triangle.P3) - middle};
    auto* graphic = GetNode().Get<MeshGraphic>();
    Mesh& mesh = (graphic ? *graphic : GetNode().Add<MeshGraphic>()).Mesh;
    mesh.Clear();
    mesh.AddTriangle(corners[0], corners[1], corners[2], FillColor);
    mesh.AddLine(corners, 0.16f, LineColor, true);
}

// Four arrow heads that point at a target, pulsating and rotating.
class MoleHighlight : public Engine::Component {
public:
    // noticeRotateSpeed: in degrees per second
    GUSHMERE_MEMBERS((float, shrinkSpeed, 5), (float, noticeRotateSpeed, 20), (float, noticeSizeDeviation, 0.2f),
                     (float, highLightLength, 30), (float, highLightWidth, 12), (Engine::Color, color1),
                     (Engine::Color, color2, Engine::Color::FromHex("#dedede")), (float, targetSize, 15))

    void Created() override {
        const float half = highLightLength / 2;
        for (int i = 0; i < 4; ++i) {
            Node& pointer = GetNode().AddChild("pointer");
            pointer.SetAngle(static_cast<float>(i) * 90);
            Mesh& mesh = pointer.Add<MeshGraphic>().Mesh;
            mesh.AddTriangle({-half, 0}, {-half, highLightWidth}, {half, 0}, color1);
            mesh.AddTriangle({-half, 0}, {half, 0}, {-half, -highLightWidth}, color2);
            pointers.push_back(&pointer);
        }
    }

    void Update() override {
        const float pulse = std::cos(static_cast<float>(std::fmod(GetClock().Time, 600.0)) * shrinkSpeed);
        const float away = targetSize * (1 + pulse * noticeSizeDeviation);
        const Vec2 places[] = {{-away, 0}, {0, -away}, {away, 0}, {0, away}};
        for (size_t i = 0; i < pointers.size(); ++i) pointers[i]->SetPosition(places[i]);
        GetNode().SetAngle(GetNode().GetAngle() + noticeRotateSpeed * GetClock().Delta);
    }

private:
    std::vector<Engine::Node*> pointers;
};
ENGINE_COMPONENT(MoleHighlight);

}  // namespace Gushmere::Client
