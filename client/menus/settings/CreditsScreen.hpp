#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"
#include "client/foundation/widgets/Choosing.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The credits, with links to web pages. Links without an address are hidden.
class CreditsScreen : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, website), (Engine::Child<Engine::Button>, socialMedia),
                     (Engine::Child<Engine::Button>, community))
    void Created() override;
};

// A third-party work that the game uses. The complete list is in content/licences; tests compare it with the packages
// in use.
struct Licence {
    GUSHMERE_MEMBERS((std::vector<std::string>, packages), (std::string, licenseName), (std::string, copyright),
                     (std::string, licenseText),                     // a file in data/licences
                     (std::vector<std::string>, relevantPlatforms))  // "phone" or "desktop"; empty: all platforms
};
struct Licences {
    GUSHMERE_MEMBERS((std::vector<Licence>, licences))
    static const Licences& Get() { return GetContent<Licences>("licences"); }
};

// A button in the list of licences.
class LicenseEntry : public Engine::Component {
public:
    Licence Shown;
    void Created() override;
    void Activate();
};

// Shows all third-party works, and the licence of the selected one.
class LicensesMenu : public Engine::Component {
public:
    // Only one of the two nodes, entries or licenseView, is visible at a time.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, entries), (Engine::Child<Engine::Node>, licenseView),
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, licenseTextObject),
                     (Engine::Child<ScrollTest>, scrollRect), (Engine::Child<Engine::Button>, backButton))
    void Created() override;
    void Enabled() override { licenseView->SetActive(false); }
    void Show(const std::string& name, const std::string& text);
};

}  // namespace Gushmere::Client
