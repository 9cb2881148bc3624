#pragma once
#include <string>

#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A larger look of the Label beside it, for players who asked for larger texts.
class AccessibilityTextChanger : public Engine::Component {
public:
#define ACCESSIBILITY_TEXT_CHANGER_FIELDS(F)                     \
    F(float, fontSize, 40)                                       \
    F(Engine::Vec2, offset, {})                                  \
    F(bool, overrideAutoSize, false)                             \
    F(bool, enableAutoSize, false)                               \
    F(bool, overrideSizeDelta, false)                            \
    F(Engine::Vec2, sizeDelta, {})                               \
    F(std::string, accessibleFont, {}) /* none: the usual one */ \
    F(Engine::Handle<Engine::Node>, additionalBackground, {})
    GUSHMERE_FIELDS(ACCESSIBILITY_TEXT_CHANGER_FIELDS)
#undef ACCESSIBILITY_TEXT_CHANGER_FIELDS

    void Created() override;
    void Enabled() override { UpdateText(); }
    void UpdateText();  // does nothing unless the player's setting is on
    void ResetToOriginal();

private:
    struct Look {
        float FontSize, MaxFontSize;
        bool AutoSize;
        std::string Font;
        Engine::Vec2 Position, Size;
    };
    Look original;
};

}  // namespace Gushmere::Client
