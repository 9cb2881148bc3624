#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A silo of any tier, filled as high as it is.
class SiloScript : public LevelView<Silo> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Node>, offers),
                     (float, siloDrawingWidth, 112.5f))  // game units

    void Update() override;

protected:
    void Bound() override;

private:
    void ShowTier();
};

}  // namespace Gushmere::Client
