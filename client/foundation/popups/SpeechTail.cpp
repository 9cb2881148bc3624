#include "client/foundation/popups/SpeechTail.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(SpeechTail);

void SpeechTail::LateUpdate() {
    const Engine::Node& node = GetNode();
    if (node.GetParent()->GetScale().X <= 0) return;  // the bubble isn't open yet, so its arrow can't be placed
    node.Require<SkewedTextArrow>().Attach(*anchor, node.FromPixels(speaker->GetPixelPosition()));
}

}  // namespace Gushmere::Client
