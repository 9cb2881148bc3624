#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Take turns looking out: each time another of these nodes is shown, and moves by itself.
class TitleMoles : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Nodes, lookAnimations), (Engine::Vec2, animationDelays, {3, 6}))  // seconds, least and most

    void Start() override { StartRoutine(LookOut()); }

private:
    Engine::Routine LookOut();
};

}  // namespace Gushmere::Client
