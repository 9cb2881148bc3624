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
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text),  // none: the one beside it
                     (std::string, localizationTag),
                     (bool, listenForLanguageChanges),       // for where the player can change it
                     (std::vector<std::string>, keyValues))  // tag, value, tag, value ...

    void Created() override;  // not later: what appears in the middle of a frame is drawn with it
    void Localize();          // after a field was changed
};

// Several texts in a row.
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

// Shows a label in the font that the language brings, or that the player needs to read easily. Without a label: all
// texts.
class LocalizedFontLoader : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text),
                     (bool, listenForLanguageChanges))  // always so in the main menu, where the language can be changed

    void Created() override;
    void Localize();

private:
    std::string originalFont;
};

}  // namespace Gushmere::Client
