#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Lets its node follow the pointer, without leaving the parent's rectangle. The node must be anchored at the middle.
class CursorText : public Engine::Component {
public:
    // The way from the pointer to the node's nearest corner.
    GUSHMERE_MEMBERS((Engine::Vec2, CursorTextOffset, {50, 50}))

    void LateUpdate() override;
};

}  // namespace Gushmere::Client
