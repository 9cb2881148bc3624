#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Shows the distribution channel in the Label on the same node.
class HalvaneChannelDisplay : public Engine::Component {
public:
    void Update() override;
};

}  // namespace Gushmere::Client
