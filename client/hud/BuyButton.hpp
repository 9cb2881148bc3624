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
                             (float, maxPlacementHeight, 10),           // above the surface, in world units
                             (bool, placesMultiple),                    // goes on after the first
                             (std::string, nextHint, "hint_next_one"),  // then: that another one is in hand
                             (Engine::Child<Engine::Label>, price),
                             (Engine::Child<Engine::Node>, selected))  // seen while it places

    virtual CommandIDs Command() const = 0;  // what it has the level do
    virtual double Price() const = 0;
    virtual bool CanAfford() const = 0;
    virtual bool IsUnderground() const { return false; }
    virtual bool MarksPanel() const { return IsUnderground(); }  // the piece of ground that it would begin in
    // What is under the finger: it may change while it is held there.
    virtual void Follow(GamePosition) {}
    virtual double PlacedPrice() const { return Price(); }
    virtual float Radius() const { return 0; }  // of a circle around the finger, in game units
    // Where it stands if it is held there: something in the way may have it step aside.
    virtual GamePosition FindSite(GamePosition held) const;
    virtual bool Fits(GamePosition) const { return true; }
    // The key of why it doesn't fit there, if that isn't only for want of room.
    virtual const char* ExplainNoRoom(GamePosition) const { return nullptr; }
    virtual bool Buy(GamePosition at) = 0;  // false if it was refused
    // Whether this level has it at all, and whether there is any left.
    virtual bool IsOffered() const { return Gushmere::IsOffered(GetLevel().Config(), Command()); }
    virtual bool IsAvailable() const { return true; }
    bool CanPay() const;  // what is placed, where the finger is
    virtual std::string GetPriceText() const;

    bool WasSeen = false;    // what it places, since it was chosen: over the HUD it isn't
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
