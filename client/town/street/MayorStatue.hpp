#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The mayor pays for it himself, so it grows only as his campaign does. Stands beside an Image.
class MayorStatue : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Vec2, place, {0, 140}),  // where its winner's head is put on
                     (float, size, 0.4f), (Engine::Color, bronze, {0.95f, 0.78f, 0.5f, 1}))

    void Start() override;
};

}  // namespace Gushmere::Client
