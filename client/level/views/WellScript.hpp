#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// A well: a cave with a shadow and two rims of stone, filled with oil, water and gas.
class WellScript : public LevelView<Well> {
public:
    GUSHMERE_MEMBERS((float, shadowThickness, 1.2f), (Engine::Child<Engine::MeshGraphic>, rims),
                     (Engine::Child<Engine::MeshGraphic>, oil), (Engine::Child<Engine::MeshGraphic>, water),
                     (Engine::Child<Engine::MeshGraphic>, gas))

    void Update() override;

protected:
    void Bound() override;

private:
    void CreateMeshes();
    void FillCave(const std::vector<Engine::Vec2>& inside);  // draws the layers of oil, water and gas
    void CheckTripledWell() const;
    bool IsEmpty() const;
    bool IsSeen();
    void ShowLayer(Engine::MeshGraphic& layer, Fluid fluid, const char* color, const char* shine);

    bool looksEmpty = false;
    bool isSeen = false, mustCheckCover = true;
    Engine::Vec2 size;
    float timeOffset = 0;  // shifts the animation in time, so that the wells don't all move in step
};

}  // namespace Gushmere::Client
