#pragma once
#include "engine/motion/Particles.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Decorates a town that somebody has won: pennants between the roofs, and fireworks directly after the victory.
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

    float width = 0;     // the width of the street
    float flutters = 0;  // how long confetti still falls, in seconds
    float due = 0;
};

}  // namespace Gushmere::Client
