#pragma once
#include "client/menus/settings/SettingsPage.hpp"

namespace Gushmere::Client {

// Lets the player choose the mouse pointer.
class MouseSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, defaultCursor), (Engine::Child<Engine::Toggle>, biggerCursor),
                     (Engine::Child<Engine::Toggle>, systemCursor))
    void Created() override;
    void Enabled() override;
};

// Settings for accessibility.
class AccessibilitySettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, toggleCompanyMousewheel),
                     (Engine::Child<Engine::Toggle>, toggleTextSize),
                     (Engine::Child<Engine::Toggle>, toggleDyslexicFriendlyFont))
    void Created() override;
    void Enabled() override;
};

// A toggle for each language, with the language's own name.
class LanguageSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, buttons))
    void Created() override;
    void Enabled() override;
};

}  // namespace Gushmere::Client
