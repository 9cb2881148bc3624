#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Text colours that are readable on a level's landscape. The level stores them among its scene's Members; other scenes
// use white.
struct LevelTextColors {
    Engine::Color Ingame;     // the level's text colour; dark in the snow
    Engine::Color Default;    // the usual colour, which is the same in all provinces
    Engine::Color CannotPay;  // for prices that the player can't afford
};

// Sets a text's colour. Dark texts get a light outline.
void SetReadableTint(Engine::Label& label, const Engine::Color& tint);

// Shows a button's price and explanation while it is pointed at or held. With touch input there is no explanation.
class UITooltip : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, IgnoreSnowColors), (bool, CanAfford, true), (Engine::Handle<Engine::Node>, Container),
                     (Engine::Handle<Engine::Label>, Text), (Engine::Handle<Engine::Image>, Image),
                     (Engine::Handle<Engine::Image>, TooltipBackground),
                     (Engine::Handle<Engine::Label>, TooltipActionText), (Engine::Handle<Engine::Label>, PriceText))

    void Show();
    void Hide();
    Engine::Color GetTextColor() const;

    void Enabled() override { HideText(); }
    void Start() override { Recolor(); }

private:
    void HideText();
    void Recolor();
};

}  // namespace Gushmere::Client
