#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// The balloon that takes the player to a deep level: at its place in years that have one, far off the year before.
class BalloonViews : public Engine::Component {
public:
#define BALLOON_VIEWS_FIELDS(F)                                                  \
    F(Engine::Handle<Engine::Node>, balloon, {})                                 \
    F(Engine::Handle<Engine::Node>, backgroundBalloon, {})                       \
    F(Engine::Handle<Engine::Node>, sky, {}) /* where it has left the picture */ \
    F(float, flight, 2.4f)                   /* seconds */
    GUSHMERE_FIELDS(BALLOON_VIEWS_FIELDS)
#undef BALLOON_VIEWS_FIELDS

    void Start() override;
    Engine::Routine FlyOff();

private:
    void Refresh();
};

}  // namespace Gushmere::Client
