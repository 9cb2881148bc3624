#pragma once
#include <functional>
#include <vector>

#include "client/foundation/running/Settings.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Base class for pages of toggles. The toggles show the stored settings when the page opens, and changes are stored at
// once.
class SettingsPage : public Engine::Component {
public:
    void Enabled() override;

protected:
    using Change = std::function<void(bool)>;  // called with the new value; if empty, the value is stored as usual
    // Connects a toggle with a stored setting.
    void Keep(Engine::Toggle& toggle, const Switch& setting, Change change = {});

private:
    struct Row {
        Engine::Handle<Engine::Toggle> Toggle;
        const Switch* Kept;
    };
    std::vector<Row> kept;
};

}  // namespace Gushmere::Client
