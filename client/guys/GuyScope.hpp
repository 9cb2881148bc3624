#pragma once
#include "client/foundation/speech/GuyPanel.hpp"
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Who speaks while the player looks underground is seen in a round glass at the upper edge. His words point at it.
class GuyScope : public Engine::Component {
public:
#define GUY_SCOPE_FIELDS(F)                                                          \
    F(Engine::Handle<GuyPanel>, guyPanel, {})                                        \
    F(Engine::Child<Engine::Node>, scopedView, {}) /* its place is its lower edge */ \
    F(Engine::Child<ScopeGlass>, guyScopeCamera, {})                                 \
    F(float, HalfHeight, 5.5f) /* of what it shows, in world units */                \
    F(Engine::Vec2, cameraOffset, {0, 4.5f})
    GUSHMERE_FIELDS(GUY_SCOPE_FIELDS)
#undef GUY_SCOPE_FIELDS

    void Start() override { guyPanel->scopedView = *scopedView; }
    void LateUpdate() override;
    void Disabled() override { scopedView->SetActive(false); }
};

}  // namespace Gushmere::Client
