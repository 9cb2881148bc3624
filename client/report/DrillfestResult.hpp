#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// On the report of a level or campaign of the Drillfest: the medal that it has just won, and what the next one wants.
// On any other report it is away.
class DrillfestResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, wonMedal), (Engine::Child<Engine::Label>, medalText))

    void Start() override;
};

}  // namespace Gushmere::Client
