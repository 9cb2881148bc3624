#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// The balloon that takes the player to a deep level: at its place in years that have one, far off the year before.
class BalloonViews : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, balloon), (Engine::Handle<Engine::Node>, backgroundBalloon),
                     (Engine::Handle<Engine::Node>, sky),  // where it has left the picture
                     (float, flight, 2.4f))                // seconds

    void Start() override;
    Engine::Routine FlyOff();

private:
    void Refresh();
};

}  // namespace Gushmere::Client
