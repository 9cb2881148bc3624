#include "client/foundation/texts/TextLocalizer.hpp"

#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/TextStyleOverride.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(TextLocalizer);
ENGINE_COMPONENT(ConcatenatedTextLocalizer);
ENGINE_COMPONENT(LocalizedFontLoader);

Engine::Label& GetLocalizedLabel(const Engine::Component& localizer, const Engine::Handle<Engine::Label>& named) {
    if (Engine::Label* label = named ? named.Get() : localizer.GetNode().Get<Engine::Label>()) return *label;
    throw std::logic_error("text not set to an instance for textlocalizer on object " + localizer.GetNode().GetPath());
}

void TextLocalizer::Created() {
    Localize();
    if (listenForLanguageChanges) Listen(Localization::LanguageChanged, &TextLocalizer::Localize);
}

void TextLocalizer::Localize() {
    Engine::Label& label = GetLocalizedLabel(*this, text);
    label.Text = keyValues.empty() ? Localization::GetString(localizationTag)
                                   : Localization::GetString(localizationTag, keyValues);
}

void ConcatenatedTextLocalizer::Created() {
    Localize();
    if (listenForLanguageChanges) Listen(Localization::LanguageChanged, &ConcatenatedTextLocalizer::Localize);
}

void ConcatenatedTextLocalizer::Localize() {
    Engine::Label& label = GetLocalizedLabel(*this, text);
    std::string joined;
    for (size_t i = 0; i < entries.size(); ++i) {
        if (i > 0) joined += separator;
        const StringEntry& entry = entries[i];
        joined += entry.isLiteral           ? entry.str
                  : entry.keyValues.empty() ? Localization::GetString(entry.str)
                                            : Localization::GetString(entry.str, entry.keyValues);
    }
    label.Text = joined;
}

void LocalizedFontLoader::Created() {
    if (!text) text = GetNode().Get<Engine::Label>();
    if (text) originalFont = text->Font;
    Localize();
    if (listenForLanguageChanges || GetScene().GetName() == "main_menu")
        Listen(Localization::LanguageChanged, &LocalizedFontLoader::Localize);
}

void LocalizedFontLoader::Localize() {
    const LocalizationLanguage* language = Localization::CurrentLanguage;
    std::string font = language ? language->fontOverride : "";
    if (language && !language->dyslexicFriendlyFont.empty() && Settings::ReadableFont.IsOn())
        font = language->dyslexicFriendlyFont;
    if (text) {
        text->Font = font.empty() ? originalFont : font;
    } else {
        GetApp().Members.GetOrAdd<Engine::TextStyleOverride>().Style = font;
    }
}

}  // namespace Gushmere::Client
