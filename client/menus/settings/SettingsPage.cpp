#include "client/menus/settings/SettingsPage.hpp"

#include "client/foundation/running/Settings.hpp"

namespace Gushmere::Client {

void SettingsPage::Enabled() {
    for (const Kept& one : kept) one.Toggle->On = GetBool(one.Key, one.Otherwise);
}

void SettingsPage::Keep(Engine::Toggle& toggle, std::string key, bool otherwise, Change change) {
    if (!change) change = [key](bool isOn) { SetBool(key, isOn); };
    Listen(toggle.Changed, [change = std::move(change)](Engine::Toggle&, bool isOn) { change(isOn); });
    kept.push_back({toggle, std::move(key), otherwise});
}

}  // namespace Gushmere::Client
