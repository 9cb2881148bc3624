#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {
struct Sprite;
}

namespace Gushmere::Client {

// Shows an artefact, diamond or gem that was found: it grows and then disappears.
class PickupEffect : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, maxScale, 3), (float, animationDelay, 3))  // in seconds; shorter while fast-forwarding

    static PickupEffect& Show(Engine::Node& parent, Engine::Vec2 at, const Engine::Sprite* picture);

    void Created() override;
    void Update() override;

private:
    float animationTimer = 0;
};

}  // namespace Gushmere::Client
