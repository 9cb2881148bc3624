#pragma once
#include "client/hud/GushmereButton.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A button that buys by placing: a click brings a ghost under the finger, another takes it away. After something was
// placed, a click always leaves one more in hand. What is dragged from the button is placed where the finger lifts. A
// new one says what it costs, where it fits and what to buy (buttons/PlacementButtons.cpp); data/layouts/hud/hud.json
// gives it its picture.
class BuyButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (const Engine::Sprite*, ghostSprite), (float, ghostScale, 1),
                             (float, maxPlacementHeight, 10),  // above the surface, in world units
                             (bool, placesMultiple),           // continues after the first object
                             // The hint that another one can be placed; only with placesMultiple.
                             (std::string, nextHint, "hint_next_one"), (Engine::Child<Engine::Label>, price),
                             (Engine::Child<Engine::Node>, selected))  // visible while an object is being placed

    virtual CommandIDs Command() const = 0;  // the level's command for this purchase
    virtual double Price() const = 0;
    virtual bool CanAfford() const = 0;
    virtual bool IsUnderground() const { return false; }
    // Marks the part of the ground where digging would begin.
    virtual bool MarksPanel() const { return IsUnderground(); }
    // Called with the object's position, which may change its preview.
    virtual void Follow(GamePosition) {}
    virtual double PlacedPrice() const { return Price(); }
    virtual float Radius() const { return 0; }  // of a circle around the pointer, in game units
    // Returns where the object would be placed for this pointer position. It may be moved aside by an obstacle.
    virtual GamePosition FindSite(GamePosition held) const;
    virtual bool Fits(GamePosition) const { return true; }
    // The key of why it doesn't fit there, if that isn't only for want of room.
    virtual const char* ExplainNoRoom(GamePosition) const { return nullptr; }
    virtual bool Buy(GamePosition at) = 0;  // returns false if the level refused
    // Returns whether the level offers the object and has any left.
    virtual bool IsOffered() const { return Gushmere::IsOffered(GetLevel().Config(), Command()); }
    virtual bool IsAvailable() const { return true; }
    bool CanPay() const;  // includes the price of the object at its current position
    virtual std::string GetPriceText() const;

    // Whether the preview was visible since the button was pressed; it is hidden over the interface.
    bool WasSeen = false;
    bool HasPlaced = false;  // one, since the last click

    bool IsPlacing() const { return PlacementMode::Of(GetScene()).IsOwnedBy(*this); }
    void Start() override;
    void Update() override;

protected:
    void OnClick() override;

private:
    void DragOut(const Engine::PointerEvent& event);
    void EndDrag(const Engine::PointerEvent& event);
    bool wasPlacing = false;  // as the drag began
};

}  // namespace Gushmere::Client
