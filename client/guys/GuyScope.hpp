#pragma once
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Who speaks while the player looks underground is seen in a round glass at the upper edge. His words point at it.
class GuyScope : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<GuyPanel>, guyPanel),
                     (Engine::Child<Engine::Node>, scopedView),  // its place is its lower edge
                     (Engine::Child<ScopeGlass>, guyScopeCamera),
                     (float, HalfHeight, 5.5f),  // of what it shows, in world units
                     (Engine::Vec2, cameraOffset, {0, 4.5f}))

    void Start() override { guyPanel->scopedView = *scopedView; }
    void LateUpdate() override;
    void Disabled() override { scopedView->SetActive(false); }
};

}  // namespace Gushmere::Client
