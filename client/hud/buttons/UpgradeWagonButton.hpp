#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Larger wagons, all at once. Places nothing: it opens the floating button with the next size.
class UpgradeWagonButton : public GushmereButton {
public:
#define UPGRADE_WAGON_BUTTON_FIELDS(F) F(Engine::Child<Engine::Label>, price, {})
    GUSHMERE_DERIVED_FIELDS(GushmereButton, UPGRADE_WAGON_BUTTON_FIELDS)
#undef UPGRADE_WAGON_BUTTON_FIELDS

    void Start() override;
    void Update() override;

protected:
    void OnClick() override;
};

}  // namespace Gushmere::Client
