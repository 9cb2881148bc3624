#pragma once
#include "client/hud/GushmereButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"

namespace Gushmere::Client {

// A small button that offers an upgrade for a building in the level. A click shows the offer with its price; a second
// button buys it. Derived classes define the offer, its price, its condition and the purchase (see
// BuildingUpgrades.cpp). An OfferRow on a parent node shows the button while the offer is available.
class OfferButton : public GushmereButton {
public:
    virtual bool IsOffered() const = 0;
    virtual std::string Description() const = 0;
    virtual double Price() const = 0;
    virtual bool Buy() = 0;

    // Returns whether the level itself reports the expense. If it doesn't, the button animates the amount.
    virtual bool IsReportedByLevel() const { return false; }

    virtual bool IsSilo() const { return false; }

    void Update() override;

protected:
    void OnClick() override;
};

}  // namespace Gushmere::Client
