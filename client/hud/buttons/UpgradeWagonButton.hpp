#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Offers larger wagons, for all of them at once. It places nothing, but opens the floating button with the next size.
class UpgradeWagonButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, price))

    void Start() override;
    void Update() override;

protected:
    void OnClick() override;
};

}  // namespace Gushmere::Client
