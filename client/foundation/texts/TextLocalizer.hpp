#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

// Texts that a layout names by their keys, on the node of the Label or on another one:
//
//   "components": { "Label": { "fontSize": 40 }, "TextLocalizer": { "localizationTag": "quit_confirmation" } }
namespace Gushmere::Client {

// The label that a localizer names, or else the one beside it; throws without one.
Engine::Label& GetLocalizedLabel(const Engine::Component& localizer, const Engine::Handle<Engine::Label>& named);

class TextLocalizer : public Engine::Component {
public:
#define TEXT_LOCALIZER_FIELDS(F)                                                        \
    F(Engine::Handle<Engine::Label>, text, {}) /* none: the one beside it */            \
    F(std::string, localizationTag, {})                                                 \
    F(bool, listenForLanguageChanges, false)   /* for where the player can change it */ \
    F(std::vector<std::string>, keyValues, {}) /* tag, value, tag, value ... */
    GUSHMERE_FIELDS(TEXT_LOCALIZER_FIELDS)
#undef TEXT_LOCALIZER_FIELDS

    void Created() override;  // not later: what appears in the middle of a frame is drawn with it
    void Localize();          // after a field was changed
};

// Several texts in a row.
class ConcatenatedTextLocalizer : public Engine::Component {
public:
    struct StringEntry {
#define STRING_ENTRY_FIELDS(F) \
    F(std::string, str, {})    \
    F(bool, isLitteral, false) \
    F(std::vector<std::string>, keyValues, {})
        GUSHMERE_FIELDS(STRING_ENTRY_FIELDS)
#undef STRING_ENTRY_FIELDS
    };

#define CONCATENATED_TEXT_LOCALIZER_FIELDS(F)  \
    F(std::vector<StringEntry>, entries, {})   \
    F(std::string, seperator, " ")             \
    F(Engine::Handle<Engine::Label>, text, {}) \
    F(bool, listenForLanguageChanges, false)
    GUSHMERE_FIELDS(CONCATENATED_TEXT_LOCALIZER_FIELDS)
#undef CONCATENATED_TEXT_LOCALIZER_FIELDS

    void Created() override;
    void Localize();
};

// Shows a label in the font that the language brings, or that the player needs to read easily.
class LocalizedFontLoader : public Engine::Component {
public:
#define LOCALIZED_FONT_LOADER_FIELDS(F)        \
    F(Engine::Handle<Engine::Label>, text, {}) \
    F(bool, listenForLanguageChanges, false) /* always so in the main menu, where the language can be changed */
    GUSHMERE_FIELDS(LOCALIZED_FONT_LOADER_FIELDS)
#undef LOCALIZED_FONT_LOADER_FIELDS

    void Created() override;
    void Localize();

private:
    std::string originalFont;
};

}  // namespace Gushmere::Client
