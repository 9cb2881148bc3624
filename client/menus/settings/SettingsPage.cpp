#include "client/menus/settings/SettingsPage.hpp"

namespace Gushmere::Client {

void SettingsPage::Enabled() {
    for (const Row& one : kept) one.Toggle->On = one.Kept->IsOn();
}

void SettingsPage::Keep(Engine::Toggle& toggle, const Switch& setting, Change change) {
    if (!change) change = [&setting](bool isOn) { setting.Set(isOn); };
    Listen(toggle.Changed, [change = std::move(change)](Engine::Toggle&, bool isOn) { change(isOn); });
    kept.push_back({toggle, &setting});
}

}  // namespace Gushmere::Client
