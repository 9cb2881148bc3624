#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Repeats the last explanations of this level beside the pause menu, for players who closed them too quickly.
class LastHints : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, words))

    void Enabled() override;
};

}  // namespace Gushmere::Client
