#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

// Fills labels with texts whose keys are given in the layout:
//
//   "components": { "Label": { "fontSize": 40 }, "TextLocalizer": { "localizationTag": "quit_confirmation" } }
namespace Gushmere::Client {

// Returns the given label or, if it is empty, the one on the same node. Throws if there is none.
Engine::Label& GetLocalizedLabel(const Engine::Component& localizer, const Engine::Handle<Engine::Label>& named);

class TextLocalizer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text),  // empty: the label of the same node
                     (std::string, localizationTag),
                     (bool, listenForLanguageChanges),       // for screens in which the player can change the language
                     (std::vector<std::string>, keyValues))  // tag, value, tag, value ...

    void Created() override;  // early enough for labels that are created and drawn in the same frame
    void Localize();          // call it after changing a field
};

// Several texts joined together.
class ConcatenatedTextLocalizer : public Engine::Component {
public:
    struct StringEntry {
        GUSHMERE_MEMBERS((std::string, str), (bool, isLiteral), (std::vector<std::string>, keyValues))
    };

    GUSHMERE_MEMBERS((std::vector<StringEntry>, entries), (std::string, separator, " "),
                     (Engine::Handle<Engine::Label>, text), (bool, listenForLanguageChanges))

    void Created() override;
    void Localize();
};

// Uses the font that the language or the player's settings require, for one label or, if none is given, for all texts.
class LocalizedFontLoader : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text),
                     // Always the case in the main menu, where the language can be changed.
                     (bool, listenForLanguageChanges))

    void Created() override;
    void Localize();

private:
    std::string originalFont;
};

}  // namespace Gushmere::Client
