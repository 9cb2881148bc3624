#pragma once
#include <string>

#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Enlarges the Label on the same node for players who have chosen larger texts.
class AccessibilityTextChanger : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, fontSize, 40), (Engine::Vec2, offset), (bool, overrideAutoSize), (bool, enableAutoSize),
                     (bool, overrideSizeDelta), (Engine::Vec2, sizeDelta),
                     (std::string, accessibleFont),  // the font for larger texts; the usual font if empty
                     (Engine::Handle<Engine::Node>, additionalBackground))

    void Created() override;
    void Enabled() override { UpdateText(); }
    void UpdateText();  // enlarges the text if the player has chosen larger texts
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
