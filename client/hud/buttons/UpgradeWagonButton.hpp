#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Offers larger wagons. Opens the floating button with the next size, which applies to all wagons at once.
class UpgradeWagonButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, price))

    void Start() override;
    void Update() override;

protected:
    void OnClick() override;
};

}  // namespace Gushmere::Client
