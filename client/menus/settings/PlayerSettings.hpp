#pragma once
#include "client/menus/settings/SettingsPage.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// What the mouse moves over the screen.
class MouseSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, defaultCursor), (Engine::Child<Engine::Toggle>, biggerCursor),
                     (Engine::Child<Engine::Toggle>, systemCursor))
    void Created() override;
    void Enabled() override;
};

// Help for eyes and hands.
class AccessibilitySettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, toggleCompanyMousewheel),
                     (Engine::Child<Engine::Toggle>, toggleTextSize),
                     (Engine::Child<Engine::Toggle>, toggleDyslexicFriendlyFont))
    void Created() override;
    void Enabled() override;
};

// A toggle for each language, named after it.
class LanguageSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, buttons))
    void Created() override;
    void Enabled() override;
};

// Chosen by the player: all that is on the screen follows.
void ChangeLanguage(const std::string& language);

}  // namespace Gushmere::Client
