#pragma once
#include "client/level/views/PanelHighlight.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// Digs through the ground and uncovers it.
class MoleBehaviour : public LevelView<Mole> {
public:
#define MOLE_BEHAVIOUR_FIELDS(F)                          \
    F(Engine::Child<Engine::Figure>, figure, {})          \
    F(Engine::Child<PanelHighlight>, groundHighLight, {}) \
    F(Engine::Child<Engine::Node>, targetIndicator, {}) /* in deep mode: where it goes */
    GUSHMERE_FIELDS(MOLE_BEHAVIOUR_FIELDS)
#undef MOLE_BEHAVIOUR_FIELDS

    void Update() override;

protected:
    void Bound() override;

private:
    Engine::Routine Leave();
};

}  // namespace Gushmere::Client
