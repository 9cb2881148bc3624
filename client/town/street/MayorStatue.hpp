#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The mayor's statue, which grows in the course of the campaign. Requires an Image on the same node.
class MayorStatue : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Vec2, place, {0, 140}),  // the position of the winner's head
                     (float, size, 0.4f), (Engine::Color, bronze, {0.95f, 0.78f, 0.5f, 1}))

    void Start() override;
};

}  // namespace Gushmere::Client
