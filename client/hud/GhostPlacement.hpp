#pragma once
#include "client/hud/BuyButton.hpp"
#include "client/level/views/PanelHighlight.hpp"
#include "client/level/views/ScannerViews.hpp"

namespace Gushmere::Client {

// What a buy button places, under the finger: says whether it fits and can be paid, and buys it where the finger lifts.
class GhostPlacement : public LevelComponent {
public:
#define GHOST_PLACEMENT_FIELDS(F)                    \
    F(Engine::Child<Engine::Image>, ghost, {})       \
    F(Engine::Child<Engine::Label>, ghostPrice, {})  \
    F(Engine::Child<ScannerGhostDrawer>, circle, {}) \
    F(Engine::Child<PanelHighlight>, panel, {})      \
    F(Engine::Child<Engine::Node>, noMoneyBar, {})   \
    F(Engine::Child<Engine::Image>, noMoneyFill, {})
    GUSHMERE_FIELDS(GHOST_PLACEMENT_FIELDS)
#undef GHOST_PLACEMENT_FIELDS

    void Created() override;
    void Update() override;

private:
    BuyButton* FindPlacing();
    Engine::Vec2 FindFinger();
    bool IsInBand(const BuyButton& button, Engine::Vec2 finger) const;
    void Show(const BuyButton& button, Engine::Vec2 finger, bool canPlace);
    void HandleTouches(BuyButton& button);

    std::vector<Engine::Handle<BuyButton>> buttons;
    Engine::PixelPoint stillPointer;
    Engine::Vec2 stillFinger;
    int placingTouch = -1;  // a finger that came down in the world while something is placed
};

}  // namespace Gushmere::Client
