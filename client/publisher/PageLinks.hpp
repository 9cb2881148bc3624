#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// For a Label with a Touchable: clicking one of the text's links opens the publisher's page with that name.
class PageLinks : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
