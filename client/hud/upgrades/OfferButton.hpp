#pragma once
#include "client/hud/GushmereButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"

namespace Gushmere::Client {

// A small button that belongs to a building and stands beside it in the world. It doesn't buy: a tap opens the floating
// button with its offer. A new one says what it offers, when, for how much, and what to buy (BuildingOffers.cpp); an
// OfferRow above it shows it while it is offered.
class OfferButton : public GushmereButton {
public:
    virtual bool IsOffered() const = 0;
    virtual std::string Description() const = 0;
    virtual double Price() const = 0;
    virtual bool Buy() = 0;

    // Money flies from where it is spent; of some purchases the level tells by itself.
    virtual bool IsToldByLevel() const { return false; }

    void Update() override;

protected:
    void OnClick() override;
};

// Shows those buttons below it that have something to offer.
class OfferRow : public LevelComponent {
public:
    void Start() override;
    void Update() override;

private:
    std::vector<Engine::Handle<OfferButton>> buttons;
};

}  // namespace Gushmere::Client
