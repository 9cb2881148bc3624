#pragma once
#include <functional>
#include <vector>

#include "client/foundation/running/Settings.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Base class for pages with switches. They show the stored settings when the page opens, and changes are stored at
// once.
class SettingsPage : public Engine::Component {
public:
    void Enabled() override;

protected:
    using Change = std::function<void(bool)>;  // called instead of simply storing the value
    void Keep(Engine::Toggle& toggle, const Switch& setting, Change change = {});  // connects a toggle with a setting

private:
    struct Row {
        Engine::Handle<Engine::Toggle> Toggle;
        const Switch* Kept;
    };
    std::vector<Row> kept;
};

}  // namespace Gushmere::Client
