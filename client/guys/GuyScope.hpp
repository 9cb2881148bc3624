#pragma once
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Shows the speaker in a round window at the upper edge of the screen while the player looks underground. The speech
// arrow points at it.
class GuyScope : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<GuyPanel>, guyPanel),
                     // The round window with the speaker; its origin is at the lower edge.
                     (Engine::Child<Engine::Node>, scopedView), (Engine::Child<ScopeGlass>, guyScopeCamera),
                     (float, HalfHeight, 5.5f),  // half the height of the visible area, in world units
                     (Engine::Vec2, cameraOffset, {0, 4.5f}))

    void Start() override { guyPanel->scopedView = *scopedView; }
    void LateUpdate() override;
    void Disabled() override { scopedView->SetActive(false); }
};

}  // namespace Gushmere::Client
