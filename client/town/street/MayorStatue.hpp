#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// The mayor pays for it himself, so it grows only as his campaign does. Stands beside an Image.
class MayorStatue : public Engine::Component {
public:
    void Start() override;
};

}  // namespace Gushmere::Client
