#include "client/foundation/popups/SpeechArrow.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// Keeps the arrow on the same node pointed at the speaker, for speech bubbles with a fixed position.
class SpeechTail : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<SpeechArrowAnchor>, anchor),  // where the arrow begins, on the edge of the bubble
                     (Engine::Handle<Engine::Node>, speaker))      // the speaker's mouth

    void LateUpdate() override {
        const Engine::Node& node = GetNode();
        if (node.GetParent()->GetScale().X <= 0) return;  // the bubble isn't open yet, so its arrow can't be placed
        node.Require<SkewedTextArrow>().Attach(*anchor, node.FromPixels(speaker->GetPixelPosition()));
    }
};
ENGINE_COMPONENT(SpeechTail);

}  // namespace Gushmere::Client
