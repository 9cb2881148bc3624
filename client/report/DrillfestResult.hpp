#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the medal that was won in a Drillfest level or campaign, and the score that the next medal requires. Hidden in
// other reports.
class DrillfestResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, wonMedal), (Engine::Child<Engine::Label>, medalText))

    void Start() override;
};

}  // namespace Gushmere::Client
