#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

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

}  // namespace Gushmere::Client
