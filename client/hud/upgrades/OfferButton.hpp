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

// Shows those buttons below it that have something to offer, where each can be pressed: under the HUD's bar, and one
// over the other where a neighbour's would lie on them.
class OfferRow : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, columnHeight))  // over the ground, in world units; 0: it never becomes a column

    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    bool IsCrowded() const;
    void Arrange(bool isColumn);
    void KeepUnderBar();

    struct Offer {
        Engine::Handle<OfferButton> Button;
        Engine::Vec2 Place;
    };
    std::vector<Offer> buttons;
    Engine::Vec2 home, shown;  // where its building wants it, and where it is
    bool isColumn = false;
};

}  // namespace Gushmere::Client
