#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"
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

// One thing that others made. The list in content/licences has all: tests hold it against the packages that are used.
struct Licence {
    GUSHMERE_MEMBERS((std::vector<std::string>, packages), (std::string, licenseName), (std::string, copyright),
                     (std::string, licenseText),                     // a file of data/licences
                     (std::vector<std::string>, relevantPlatforms))  // "phone", "desktop"; none: all
};
struct Licences {
    GUSHMERE_MEMBERS((std::vector<Licence>, licences))
    static const Licences& Get() { return GetContent<Licences>("licences"); }
};

// On its button.
class LicenseEntry : public Engine::Component {
public:
    Licence Shown;
    void Created() override;
    void Activate();
};

// What others made, and on which conditions: a list, and the text that was chosen from it.
class LicensesMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, entries), (Engine::Child<Engine::Node>, licenseView),  // or this
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, licenseTextObject),
                     (Engine::Child<ScrollTest>, scrollRect), (Engine::Child<Engine::Button>, backButton))
    void Created() override;
    void Enabled() override { licenseView->SetActive(false); }
    void Show(const std::string& name, const std::string& text);
};

}  // namespace Gushmere::Client
