#include "client/menus/settings/PlayerSettings.hpp"

#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MouseSettingsMenu);
ENGINE_COMPONENT(AccessibilitySettingsMenu);
ENGINE_COMPONENT(LanguageSettingsMenu);

// Changes the language and updates everything on the screen.
static void ChangeLanguage(const std::string& language) {
    LanguageSettings::Instance()->SetLanguage(language);
    GetRunningApp().ForEachScene([](Engine::Scene& scene) {
        for (auto* text : scene.GetRoot().GetAllBelow<TextLocalizer>()) text->Localize();
        for (auto* text : scene.GetRoot().GetAllBelow<ConcatenatedTextLocalizer>()) text->Localize();
    });
}

void MouseSettingsMenu::Created() {
    const auto choose = [](MousePointer pointer) {
        return [pointer](Engine::Toggle&, bool isOn) {
            if (isOn) DisplaySettings::SetPointer(pointer);
        };
    };
    Listen(defaultCursor->Changed, choose(MousePointer::Usual));
    Listen(biggerCursor->Changed, choose(MousePointer::Bigger));
    Listen(systemCursor->Changed, choose(MousePointer::System));
}

void MouseSettingsMenu::Enabled() {
    const MousePointer pointer = DisplaySettings::GetPointer();
    defaultCursor->On = pointer == MousePointer::Usual;
    biggerCursor->On = pointer == MousePointer::Bigger;
    systemCursor->On = pointer == MousePointer::System;
}

void AccessibilitySettingsMenu::Created() {
    Keep(*toggleCompanyMousewheel, Settings::CompanyMousewheel);
    Keep(*toggleTextSize, Settings::LargeTexts, DisplaySettings::SetLargeTexts);
    Keep(*toggleDyslexicFriendlyFont, Settings::ReadableFont, DisplaySettings::SetReadableFont);
}

void AccessibilitySettingsMenu::Enabled() {
    SettingsPage::Enabled();
    const LocalizationLanguage* language = Localization::CurrentLanguage;
    toggleDyslexicFriendlyFont->GetNode().SetActive(language && !language->dyslexicFriendlyFont.empty());
}

void LanguageSettingsMenu::Created() {
    for (size_t i = 0; i < buttons->ChildCount(); ++i) {
        Engine::Node& button = buttons->GetChild(i);
        Listen(button.Require<Engine::Toggle>().Changed, [&button](Engine::Toggle&, bool isOn) {
            if (isOn) ChangeLanguage(button.GetId());
        });
    }
}

void LanguageSettingsMenu::Enabled() {
    for (size_t i = 0; i < buttons->ChildCount(); ++i) {
        Engine::Node& button = buttons->GetChild(i);
        button.Require<Engine::Toggle>().On = button.GetId() == Localization::LanguageName;
    }
}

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
