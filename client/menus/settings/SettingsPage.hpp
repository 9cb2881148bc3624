#pragma once
#include <functional>
#include <vector>

#include "client/foundation/running/Settings.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// A page whose switches are the player's preferences: they show what is stored whenever it opens, and a touch is stored
// at once.
class SettingsPage : public Engine::Component {
public:
    void Enabled() override;

protected:
    using Change = std::function<void(bool)>;                                      // in place of plainly storing it
    void Keep(Engine::Toggle& toggle, const Switch& setting, Change change = {});  // one of the table

private:
    struct Row {
        Engine::Handle<Engine::Toggle> Toggle;
        const Switch* Kept;
    };
    std::vector<Row> kept;
};

}  // namespace Gushmere::Client
