#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Triangles from one point to a ring round it, over which waves run: from the middle outwards as the offset grows.
void MakeFan(Engine::Mesh& mesh, Engine::Vec2 apex, const std::vector<Engine::Vec2>& rim);

// A hot, closed joint at work on its well: waves to the well's edge while it makes gas grow, bubbles while it turns oil
// into gas. Its elbow's view makes and ends it.
class HeatExpansionEffect : public LevelView<Elbow> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::MeshGraphic>, fan), (Engine::Child<Engine::Particles>, gas),
                     (float, effectSpeed, 1))

    void Update() override;

protected:
    void Bound() override;

private:
    void CreateMesh();
};

}  // namespace Gushmere::Client
