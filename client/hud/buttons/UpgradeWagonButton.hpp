#pragma once
#include "client/foundation/texts/Localization.hpp"
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The button for larger wagons. A click opens a second button, which buys the next size for all wagons at once.
class UpgradeWagonButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, price))

    void Start() override;
    void Update() override;

protected:
    void OnClick() override;

private:
    Localization::Values GetGain() const;
};

}  // namespace Gushmere::Client
