#include "client/foundation/widgets/UITooltip.hpp"

#include "client/foundation/running/Edition.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(UITooltip);

void SetReadableTint(Engine::Label& label, const Engine::Color& tint) {
    const bool isDark = 0.3f * tint.R + 0.59f * tint.G + 0.11f * tint.B < 0.3f;
    label.Tint = tint;
    label.OutlineColor = label.GetApp().Resources.GetColor(isDark ? "cream" : "ink");
}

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
    for (const auto& label : {Text, TooltipActionText, PriceText}) {
        if (label) SetReadableTint(*label, color);
    }
    if (!CanAfford && PriceText && level) SetReadableTint(*PriceText, level->CannotPay);
    if (Image) Image->Tint = color;
    if (TooltipBackground) TooltipBackground->Tint = color;
}

}  // namespace Gushmere::Client
