#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Creates a mesh of triangles between a point and a ring around it. Increasing the texture offset moves waves outward.
void MakeFan(Engine::Mesh& mesh, Engine::Vec2 apex, const std::vector<Engine::Vec2>& rim);

// The effect of a hot, closed joint on its well: waves while it makes gas grow, and bubbles while it turns oil into
// gas. The joint's view creates and removes it.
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
