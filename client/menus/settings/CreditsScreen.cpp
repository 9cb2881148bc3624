#include "client/menus/settings/CreditsScreen.hpp"

#include <algorithm>

#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/widgets/Choosing.hpp"
#include "client/publisher/Links.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The credits, with links to web pages. Links without an address are hidden.
class CreditsScreen : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, website), (Engine::Child<Engine::Button>, socialMedia),
                     (Engine::Child<Engine::Button>, community))
    void Created() override {
        const auto lead = [&](Engine::Button& button, const char* name) {
            const std::string address = GetSetting(name);
            button.GetNode().SetActive(!address.empty());
            Listen(button.Clicked, [this, address] { GetApp().Device.OpenUrl(address); });
        };
        lead(*website, "website");
        lead(*socialMedia, "socialMedia");
        lead(*community, "community");
    }
};
ENGINE_COMPONENT(CreditsScreen);

// Shows all third-party works, and the licence of the selected one.
class LicensesMenu : public Engine::Component {
public:
    // Only one of the two nodes, entries or licenseView, is visible at a time.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, entries), (Engine::Child<Engine::Node>, licenseView),
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, licenseTextObject),
                     (Engine::Child<ScrollTest>, scrollRect), (Engine::Child<Engine::Button>, backButton))
    void Created() override {
        Listen(backButton->Clicked, [this] { licenseView->SetActive(false); });
        for (const Licence& one : Licences::Get().licences) {
            Engine::Node& node = entries->AddTemplate("menus/settings/licence", one.licenseName);
            node.Add<LicenseEntry>([&](LicenseEntry& entry) { entry.Shown = one; });
        }
    }

    void Enabled() override { licenseView->SetActive(false); }
    void Show(const std::string& name, const std::string& text) {
        nameText->Text = name;
        licenseTextObject->Text = text;
        licenseView->SetActive(true);
        scrollRect->SetVerticalNormalizedPosition(1);
    }
};
ENGINE_COMPONENT(LicensesMenu);

void LicenseEntry::Created() {
    const std::string_view platform = Desktop::IsHere() ? "desktop" : "phone";
    const auto& where = Shown.relevantPlatforms;
    if (!where.empty() && std::ranges::find(where, platform) == where.end()) GetNode().SetActive(false);
    GetNode().Find<Engine::Label>("label")->Text = Shown.licenseName;
    Listen(GetNode().Require<Engine::Button>().Clicked, &LicenseEntry::Activate);
}

void LicenseEntry::Activate() {
    GetNode().GetInParents<LicensesMenu>()->Show(
        Shown.licenseName, Shown.copyright + "\n\n" + GetApp().Resources.GetText("licences/" + Shown.licenseText));
}

}  // namespace Gushmere::Client
