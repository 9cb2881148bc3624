#pragma once
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A round magnifier beside the pointer, shown while a pipe is dragged or a mole or scanner is placed.
class ZoomHelper : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, scope), (Engine::Child<ScopeGlass>, glass),
                     (Engine::Child<Engine::Node>, words), (Engine::Child<Engine::Label>, errorMessageScoped),
                     (Engine::Child<NoMoneyBar>, noMoneyBarScoped),
                     // The magnifier's position relative to the finger. Near the upper edge of the screen, the
                     // magnifier is below the finger.
                     (Engine::Vec2, BaseOffset, {0, 190}),
                     (float, HalfHeight, 6),  // half the height of the visible area, in world units
                     // The magnifier would hide a pipe at a smaller angle to the vertical.
                     (float, minimumOffsetAngle, 30),
                     (float, maximumOffset, 150),  // how far the magnifier moves to uncover a pipe that is dragged down
                     (float, MouseGap, 60),        // the distance between a mouse pointer and the magnifier
                     (float, HudHeight, 200))      // the height of the toolbar and the prices

    bool ShouldShowScopeView();

    void Created() override { scope->SetActive(false); }
    void LateUpdate() override;

private:
    void PlaceCamera(Engine::Vec2 finger);
    void ShowWords(bool isShown);
    float CalculateZoomViewOffset() const;
    Engine::Vec2 PlaceByFinger(Engine::Vec2 at);
    Engine::Vec2 PlaceByMouse(Engine::Vec2 at);
    float aside = 0;
    bool isLeft = false;  // whether the magnifier is on the left of the mouse pointer
};

}  // namespace Gushmere::Client
