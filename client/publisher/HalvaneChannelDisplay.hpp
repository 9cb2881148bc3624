#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Writes into the Label beside it through which channel the player got the game.
class HalvaneChannelDisplay : public Engine::Component {
public:
    void Update() override;
};

}  // namespace Gushmere::Client
