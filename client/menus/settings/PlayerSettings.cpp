#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/menus/settings/SettingsPage.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Changes the language and updates everything on the screen.
static void ChangeLanguage(const std::string& language) {
    LanguageSettings::Instance()->SetLanguage(language);
    GetRunningApp().ForEachScene([](Engine::Scene& scene) {
        for (auto* text : scene.GetRoot().GetAllBelow<TextLocalizer>()) text->Localize();
        for (auto* text : scene.GetRoot().GetAllBelow<ConcatenatedTextLocalizer>()) text->Localize();
    });
}

// Lets the player choose the mouse pointer.
class MouseSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, defaultCursor), (Engine::Child<Engine::Toggle>, biggerCursor),
                     (Engine::Child<Engine::Toggle>, systemCursor))
    void Created() override {
        const auto choose = [](MousePointer pointer) {
            return [pointer](Engine::Toggle&, bool isOn) {
                if (isOn) DisplaySettings::SetPointer(pointer);
            };
        };
        Listen(defaultCursor->Changed, choose(MousePointer::Usual));
        Listen(biggerCursor->Changed, choose(MousePointer::Bigger));
        Listen(systemCursor->Changed, choose(MousePointer::System));
    }

    void Enabled() override {
        const MousePointer pointer = DisplaySettings::GetPointer();
        defaultCursor->On = pointer == MousePointer::Usual;
        biggerCursor->On = pointer == MousePointer::Bigger;
        systemCursor->On = pointer == MousePointer::System;
    }
};
ENGINE_COMPONENT(MouseSettingsMenu);

// Settings for accessibility.
class AccessibilitySettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, toggleCompanyMousewheel),
                     (Engine::Child<Engine::Toggle>, toggleTextSize),
                     (Engine::Child<Engine::Toggle>, toggleDyslexicFriendlyFont))
    void Created() override {
        Keep(*toggleCompanyMousewheel, Settings::CompanyMousewheel);
        Keep(*toggleTextSize, Settings::LargeTexts, DisplaySettings::SetLargeTexts);
        Keep(*toggleDyslexicFriendlyFont, Settings::ReadableFont, DisplaySettings::SetReadableFont);
    }

    void Enabled() override {
        SettingsPage::Enabled();
        const LocalizationLanguage* language = Localization::CurrentLanguage;
        toggleDyslexicFriendlyFont->GetNode().SetActive(language && !language->dyslexicFriendlyFont.empty());
    }
};
ENGINE_COMPONENT(AccessibilitySettingsMenu);

// A toggle for each language, with the language's own name.
class LanguageSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, buttons))
    void Created() override {
        for (size_t i = 0; i < buttons->ChildCount(); ++i) {
            Engine::Node& button = buttons->GetChild(i);
            Listen(button.Require<Engine::Toggle>().Changed, [&button](Engine::Toggle&, bool isOn) {
                if (isOn) ChangeLanguage(button.GetId());
            });
        }
    }

    void Enabled() override {
        for (size_t i = 0; i < buttons->ChildCount(); ++i) {
            Engine::Node& button = buttons->GetChild(i);
            button.Require<Engine::Toggle>().On = button.GetId() == Localization::LanguageName;
        }
    }
};
ENGINE_COMPONENT(LanguageSettingsMenu);

// A button that changes to the other language.
class OtherLanguage : public Engine::Component {
public:
    void Created() override {
        Listen(GetNode().Require<Engine::Button>().Clicked,
               [] { ChangeLanguage(Localization::LanguageName == "chinese" ? "english" : "chinese"); });
    }
};
ENGINE_COMPONENT(OtherLanguage);

}  // namespace Gushmere::Client
