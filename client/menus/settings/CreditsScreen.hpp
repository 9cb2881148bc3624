#pragma once
#include <string>
#include <vector>

#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/ScrollArea.hpp"

namespace Gushmere::Client {

// Who made the game, and the way to his pages. A page without an address has no button.
class CreditsScreen : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, website), (Engine::Child<Engine::Button>, socialMedia),
                     (Engine::Child<Engine::Button>, community))
    void Created() override;
};

// What others made, and on which conditions: a list, and the text that was chosen from it.
class LicensesMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, licensesMenu), (Engine::Child<Engine::Node>, licenseView),
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, licenseTextObject),
                     (Engine::Child<Engine::ScrollArea>, scrollRect), (Engine::Child<Engine::Button>, backButton))
    void Created() override;
    void Enabled() override { ShowList(true); }
    void Show(const std::string& name, const std::string& text);

private:
    void ShowList(bool isShown);
};

// One of them, on its button.
class LicenseEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, licenseName), (std::string, copyright),
                     (std::string, licenseText),                      // a file of data/licences
                     (std::vector<std::string>, relevantPlatforms),  // "phone", "desktop"; none: all
                     (Engine::Child<Engine::Label>, label))
    void Created() override;
    void Activate();
};

}  // namespace Gushmere::Client
