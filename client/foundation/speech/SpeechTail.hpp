#pragma once
#include "client/foundation/speech/SpeechArrow.hpp"

namespace Gushmere::Client {

// Keeps the arrow beside it pointed at who speaks, for balloons that stay where they are.
class SpeechTail : public Engine::Component {
public:
#define SPEECH_TAIL_FIELDS(F)                                                    \
    F(Engine::Handle<SpeechArrowAnchor>, anchor, {}) /* on the balloon's edge */ \
    F(Engine::Handle<Engine::Node>, speaker, {})     /* his mouth */
    GUSHMERE_FIELDS(SPEECH_TAIL_FIELDS)
#undef SPEECH_TAIL_FIELDS

    void LateUpdate() override;
};

}  // namespace Gushmere::Client
