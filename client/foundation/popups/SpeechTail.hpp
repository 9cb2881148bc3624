#pragma once
#include "client/foundation/popups/SpeechArrow.hpp"

namespace Gushmere::Client {

// Keeps the arrow on the same node pointed at the speaker, for speech bubbles with a fixed position.
class SpeechTail : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<SpeechArrowAnchor>, anchor),  // where the arrow begins, on the edge of the bubble
                     (Engine::Handle<Engine::Node>, speaker))      // the speaker's mouth

    void LateUpdate() override;
};

}  // namespace Gushmere::Client
