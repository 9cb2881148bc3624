#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The mayor pays for it himself, so it grows only as his campaign does. Stands beside an Image.
class MayorStatue : public Engine::Component {
public:
#define MAYOR_STATUE_FIELDS(F)                                               \
    F(Engine::Vec2, place, {0, 140}) /* where its winner's head is put on */ \
    F(float, size, 0.4f)                                                    \
    F(Engine::Color, bronze, {0.95f, 0.78f, 0.5f, 1})
    GUSHMERE_FIELDS(MAYOR_STATUE_FIELDS)
#undef MAYOR_STATUE_FIELDS

    void Start() override;
};

}  // namespace Gushmere::Client
