#pragma once
#include "engine/motion/Particles.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// A town that has a new owner: pennants from roof to roof as long as he is there, and fireworks when he has just won.
class Feast : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::MeshGraphic>, pennants), (Engine::Child<Engine::Particles>, sparks),
                     (Engine::Child<Engine::Particles>, paper), (int, rockets, 18))

    void Update() override;
    void Begin();

private:
    void HangPennants();
    Engine::Routine LightRockets();
    void Burst(Engine::Vec2 place, const Engine::Color& color);

    float width = 0;     // of the street that they hang across
    float flutters = 0;  // seconds for which paper still falls
    float due = 0;
};

}  // namespace Gushmere::Client
