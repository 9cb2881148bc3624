#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

// Fills labels with texts whose keys are given in the layout:
//
//   "components": { "Label": { "fontSize": 40 }, "TextLocalizer": { "localizationTag": "quit_confirmation" } }
namespace Gushmere::Client {

// Returns the given label or, if it is empty, the one on the same node. Throws if there is none.
Engine::Label& GetLocalizedLabel(const Engine::Component& localizer, const Engine::Handle<Engine::Label>& named);

class TextLocalizer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text),  // if empty, the label of the same node is used
                     (std::string, localizationTag),
                     // Whether to update the text when the player changes the language.
                     (bool, listenForLanguageChanges),
                     (std::vector<std::string>, keyValues))  // alternating placeholder names and values

    void Created() override;  // sets the text now, since the label may be drawn before Start
    void Localize();          // updates the text; must be called after changing a field
    void Show(std::string key) {
        localizationTag = std::move(key);
        Localize();
    }
};

// Joins several texts in one label. For other editions.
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
                     // Whether the font changes with the language. In the main menu it always does, because the player
                     // can change the language there.
                     (bool, listenForLanguageChanges))

    void Created() override;
    void Localize();

private:
    std::string originalFont;
};

}  // namespace Gushmere::Client
