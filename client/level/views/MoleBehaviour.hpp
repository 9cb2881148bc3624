#pragma once
#include "client/level/views/PanelHighlight.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A mole that digs through the ground and uncovers it.
class MoleBehaviour : public LevelView<Mole> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<PanelHighlight>, groundHighLight),
                     (Engine::Child<Engine::Node>, targetIndicator))  // marks the mole's destination, in deep mode

    void Update() override;
    void Disabled() override { UpdateContinuousSound(digging, {}, false); }

protected:
    void Bound() override;

private:
    void Return();
    Engine::Routine Leave();
    Engine::VoiceId digging = 0;
    bool hasFound = false;
};

}  // namespace Gushmere::Client
