#pragma once
#include "client/hud/GushmereButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"

namespace Gushmere::Client {

// A small button that offers an upgrade for a building in the level. A click shows the offer with its price; a second
// button buys it. Derived classes define the offer, its price, its condition and the purchase (see BuildingOffers.cpp).
// An OfferRow on a parent node shows the button while the offer is available.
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

// Shows the available offers, which are this node's children. Rows that would overlap become columns.
class OfferRow : public LevelComponent {
public:
    // The height of a column above the ground, in world units. 0 means that the buttons never form a column.
    GUSHMERE_MEMBERS((float, columnHeight))

    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    bool IsCrowded() const;
    void Arrange(bool isColumn);

    struct Offer {
        Engine::Handle<OfferButton> Button;
        Engine::Vec2 Place;
    };
    std::vector<Offer> buttons;
    Engine::Vec2 home;  // the row's position while it isn't a column
    bool isColumn = false;
};

}  // namespace Gushmere::Client
