#pragma once

#include "client/hud/GushmereButton.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A button for an object that the player buys and places. A click shows a preview under the pointer, and another click
// on the button removes it. The player can also drag the object from the button; it is placed where the finger is
// lifted. Derived classes define the price, where the object fits and how it is bought (buttons/PlacementButtons.cpp).
// The picture is defined in data/layouts/hud/hud.json.
class BuyButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton,
                             (const Engine::Sprite*, ghostSprite),  // null for the scanner, which only shows its circle
                             (float, ghostScale, 1),
                             (float, maxPlacementHeight, 10),  // above the surface, in world units
                             // The colour of the triangle of ground where digging would begin.
                             (Engine::Color, panelColor, {1, 1, 1, 0.1f}),
                             (bool, placesMultiple),  // whether the button stays selected after an object was placed
                             // The text key of the hint which says that another object can be placed. Only used with
                             // placesMultiple.
                             (std::string, nextHint, "hint_next_one"), (Engine::Child<Engine::Label>, price),
                             (Engine::Child<Engine::Node>, selected))  // visible while an object is being placed

    virtual CommandIDs Command() const = 0;  // the ID of the level command that buys the object
    virtual double Price() const = 0;
    virtual bool CanAfford() const = 0;
    virtual bool IsUnderground() const { return false; }
    // Returns whether to mark the part of the ground where digging would begin.
    virtual bool MarksPanel() const { return IsUnderground(); }
    // Called when the object moves, for previews that depend on its position.
    virtual void Follow(GamePosition) {}
    virtual double PlacedPrice() const { return Price(); }
    virtual bool ShowsPrice() const { return true; }  // whether the price is shown beside the object
    virtual float Radius() const { return 0; }        // the radius of a circle around the pointer, in game units
    virtual bool Fits(GamePosition) const { return true; }
    virtual bool Buy(GamePosition at) = 0;  // returns false if the level refused
    // Returns whether this level has the button at all.
    virtual bool IsOffered() const { return Gushmere::IsOffered(GetLevel().Config(), Command()); }
    virtual bool IsAvailable() const { return true; }  // returns whether the player can get another object
    bool CanPay() const;  // whether the player can afford the object at its current position
    virtual std::string GetPriceText() const;

    bool IsPlacing() const { return PlacementMode::Of(GetScene()).IsOwnedBy(*this); }
    void Start() override;
    void Update() override;

protected:
    void OnClick() override;

private:
    void DragOut(const Engine::PointerEvent& event);
    void EndDrag(const Engine::PointerEvent& event);
    bool wasPlacing = false;  // whether an object was being placed when the drag began
};

}  // namespace Gushmere::Client
