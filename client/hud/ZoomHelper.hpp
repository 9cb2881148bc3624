#pragma once
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A round glass beside the finger or mouse that shows what lies under it, while a pipe is dragged or a mole or scanner
// is placed.
class ZoomHelper : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, scope), (Engine::Child<ScopeGlass>, glass),
                     (Engine::Child<Engine::Node>, words), (Engine::Child<Engine::Label>, errorMessageScoped),
                     (Engine::Child<NoMoneyBar>, noMoneyBarScoped),
                     (Engine::Vec2, BaseOffset, {0, 190}),  // from the finger; below it near the upper edge
                     (float, HalfHeight, 6),                // of what it shows, in world units at rest
                     (float, minimumOffsetAngle, 30),       // nearer to straight down, it bares the pipe,
                     (float, maximumOffset, 150),           // moving so far aside
                     (float, MouseGap, 60),                 // between a mouse and the glass beside it
                     (float, HudHeight, 200))               // buttons and prices along the upper edge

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
    bool isLeft = false;  // of the mouse
};

}  // namespace Gushmere::Client
