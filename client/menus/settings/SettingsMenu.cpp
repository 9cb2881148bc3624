#include "client/menus/settings/SettingsMenu.hpp"

#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(SettingsMenu);

void SettingsMenu::Created() {
    Listen(close->Clicked, [this] { GetNode().Destroy(); });
    for (size_t i = 0; i < sections->ChildCount(); ++i) {
        Engine::Node& section = sections->GetChild(i);
        Listen(section.Require<Engine::Toggle>().Changed,
               [page = &pages->GetChild(i)](Engine::Toggle&, bool isOn) { page->SetActive(isOn); });
    }
}

void SettingsMenu::Open(std::string_view section) { sections->Find(section)->Require<Engine::Toggle>().Set(true); }

}  // namespace Gushmere::Client
