#pragma once
#include <string>
#include <vector>

#include "client/foundation/widgets/Choosing.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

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
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, licenseView),  // in place of the list
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, licenseTextObject),
                     (Engine::Child<ScrollTest>, scrollRect), (Engine::Child<Engine::Button>, backButton))
    void Created() override;
    void Enabled() override { licenseView->SetActive(false); }
    void Show(const std::string& name, const std::string& text);
};

// One of them, on its button.
class LicenseEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, licenseName), (std::string, copyright),
                     (std::string, licenseText),                     // a file of data/licences
                     (std::vector<std::string>, relevantPlatforms),  // "phone", "desktop"; none: all
                     (Engine::Child<Engine::Label>, label))
    void Created() override;
    void Activate();
};

}  // namespace Gushmere::Client
