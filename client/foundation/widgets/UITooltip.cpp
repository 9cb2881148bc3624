#include "client/foundation/widgets/UITooltip.hpp"

#include "client/foundation/helpers/Edition.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(UITooltip);

void UITooltip::HideText() {
    if (!IsMobileTarget || !Text) return;
    Text->GetNode().SetActive(false);
    Text = {};
}

void UITooltip::Show() {
    if (!Container) return;
    HideText();
    Recolor();
    Container->SetActive(true);
}

void UITooltip::Hide() {
    if (Container) Container->SetActive(false);
}

Engine::Color UITooltip::GetTextColor() const {
    const LevelTextColors* level = GetScene().Members.Get<LevelTextColors>();
    return !level ? Engine::Colors::White : IgnoreSnowColors ? level->Default : level->Ingame;
}

void UITooltip::Recolor() {
    const Engine::Color color = GetTextColor();
    const LevelTextColors* level = GetScene().Members.Get<LevelTextColors>();
    // Letters that are dark themselves need a light edge.
    const bool isDark = color.R + color.G + color.B < 1.5f;
    const Engine::Color edge = GetApp().Resources.GetColor(isDark ? "cream" : "ink");
    for (const auto& label : {Text, TooltipActionText, PriceText}) {
        if (!label) continue;
        label->Tint = color;
        label->OutlineColor = edge;
    }
    if (!CanAfford && PriceText && level) PriceText->Tint = level->CannotPay;
    if (Image) Image->Tint = color;
    if (TooltipBackground) TooltipBackground->Tint = color;
}

}  // namespace Gushmere::Client
