#pragma once
#include "client/foundation/popups/SpeechArrow.hpp"

namespace Gushmere::Client {

// Keeps the arrow beside it pointed at who speaks, for balloons that stay where they are.
class SpeechTail : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<SpeechArrowAnchor>, anchor),  // on the balloon's edge
                     (Engine::Handle<Engine::Node>, speaker))      // his mouth

    void LateUpdate() override;
};

}  // namespace Gushmere::Client
