#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// How texts stand out against a level's landscape. The level keeps one among its scene's Members; elsewhere they are
// white.
struct LevelTextColors {
    Engine::Color Ingame;     // dark in the snow
    Engine::Color Default;    // the same in all provinces
    Engine::Color CannotPay;  // of a price beyond the player's money
};

// Letters that are dark themselves get a light edge.
void SetReadableTint(Engine::Label& label, const Engine::Color& tint);

// What a button costs and does, shown while it is pointed at or held. Players with fingers get no explaining text.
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
