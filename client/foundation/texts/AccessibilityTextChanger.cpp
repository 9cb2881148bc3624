#include "client/foundation/texts/AccessibilityTextChanger.hpp"

#include "client/foundation/running/Settings.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(AccessibilityTextChanger);

void AccessibilityTextChanger::Created() {
    const auto& label = GetNode().Require<Engine::Label>();
    original = {label.FontSize, label.MaxFontSize,       label.AutoSize,
                label.Font,     GetNode().GetPosition(), GetNode().GetSize()};
}

void AccessibilityTextChanger::UpdateText() {
    if (!Settings::LargeTexts.IsOn()) return;
    auto& label = GetNode().Require<Engine::Label>();
    label.FontSize = label.MaxFontSize = fontSize;
    GetNode().SetPosition(original.Position + offset);
    if (overrideAutoSize) label.AutoSize = enableAutoSize;
    if (!accessibleFont.empty()) label.Font = accessibleFont;
    if (overrideSizeDelta) GetNode().SetSize(sizeDelta);
    if (additionalBackground) additionalBackground->SetActive(true);
}

void AccessibilityTextChanger::ResetToOriginal() {
    auto& label = GetNode().Require<Engine::Label>();
    label.FontSize = original.FontSize;
    label.MaxFontSize = original.MaxFontSize;
    label.AutoSize = original.AutoSize;
    label.Font = original.Font;
    GetNode().SetPosition(original.Position);
    GetNode().SetSize(original.Size);
    if (additionalBackground) additionalBackground->SetActive(false);
}

}  // namespace Gushmere::Client
