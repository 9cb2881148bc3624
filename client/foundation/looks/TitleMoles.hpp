#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Shows one of several nodes at a time, each with its own animation, and switches at random intervals.
class TitleMoles : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    // animationDelays: the shortest and the longest pause between two animations, in seconds.
    GUSHMERE_MEMBERS((Nodes, lookAnimations), (Engine::Vec2, animationDelays, {3, 6}))

    void Start() override { StartRoutine(LookOut()); }

private:
    Engine::Routine LookOut();
};

}  // namespace Gushmere::Client
