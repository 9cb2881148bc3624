#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Beside a Label and a Touchable: a touch on one of the text's links opens the publisher's page of that name.
class PageLinks : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
