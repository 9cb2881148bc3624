#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// A super silo, with its name above it.
class SuperSiloScript : public LevelView<SuperSilo> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, body), (Engine::Child<Engine::Node>, oil),
                     (Engine::Child<Engine::Image>, foreground), (Engine::Child<Engine::Image>, nameSign))

    void Update() override;

protected:
    void Bound() override;
};

}  // namespace Gushmere::Client
