#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// The balloon for trips to deep levels. It stands in the street in years with a deep level, and is visible in the
// distance one year before.
class BalloonViews : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, balloon), (Engine::Handle<Engine::Node>, backgroundBalloon),
                     (Engine::Handle<Engine::Node>, sky),  // where the balloon flies to, outside the visible area
                     (float, flight, 2.4f))                // the duration of the flight, in seconds

    void Start() override;
    Engine::Routine FlyOff();

private:
    void Refresh();
};

}  // namespace Gushmere::Client
