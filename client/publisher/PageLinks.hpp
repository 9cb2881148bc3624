#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Makes the links in the text of a Label clickable: each opens the publisher's page that it names. The node also needs
// a Touchable.
class PageLinks : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
