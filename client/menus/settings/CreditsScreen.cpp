#include "client/menus/settings/CreditsScreen.hpp"

#include <algorithm>

#include "client/foundation/running/Desktop.hpp"
#include "client/publisher/Links.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CreditsScreen);
ENGINE_COMPONENT(LicensesMenu);

void CreditsScreen::Created() {
    const auto lead = [&](Engine::Button& button, const char* name) {
        const std::string address = GetSetting(name);
        button.GetNode().SetActive(!address.empty());
        Listen(button.Clicked, [this, address] { GetApp().Device.OpenUrl(address); });
    };
    lead(*website, "website");
    lead(*socialMedia, "socialMedia");
    lead(*community, "community");
}

void LicensesMenu::Created() {
    Listen(backButton->Clicked, [this] { licenseView->SetActive(false); });
    for (const Licence& one : Licences::Get().licences) {
        Engine::Node& node = entries->AddTemplate("menus/settings/licence", one.licenseName);
        node.Add<LicenseEntry>([&](LicenseEntry& entry) { entry.Shown = one; });
    }
}

void LicensesMenu::Show(const std::string& name, const std::string& text) {
    nameText->Text = name;
    licenseTextObject->Text = text;
    licenseView->SetActive(true);
    scrollRect->SetVerticalNormalizedPosition(1);
}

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
