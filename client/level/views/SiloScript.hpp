#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A silo of any tier, filled as high as it is.
class SiloScript : public LevelView<Silo> {
public:
#define SILO_SCRIPT_FIELDS(F)                    \
    F(Engine::Child<Engine::Figure>, figure, {}) \
    F(Engine::Child<Engine::Node>, offers, {})   \
    F(float, siloDrawingWidth, 112.5f) /* game units */
    GUSHMERE_FIELDS(SILO_SCRIPT_FIELDS)
#undef SILO_SCRIPT_FIELDS

    void Update() override;

protected:
    void Bound() override;

private:
    void ShowTier();
};

}  // namespace Gushmere::Client
