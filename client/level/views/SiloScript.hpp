#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A silo with its current level of oil.
class SiloScript : public LevelView<Silo> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Node>, offers),
                     (float, siloDrawingWidth, 112.5f))  // in game units

    void Update() override;

protected:
    void Bound() override;

private:
    void ShowTier();
};

}  // namespace Gushmere::Client
