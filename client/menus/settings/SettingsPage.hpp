#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// A page whose switches are the player's preferences: they show what is stored whenever it opens, and a touch is stored
// at once.
class SettingsPage : public Engine::Component {
public:
    void Enabled() override;

protected:
    using Change = std::function<void(bool)>;  // in place of plainly storing it
    void Keep(Engine::Toggle& toggle, std::string key, bool otherwise, Change change = {});

private:
    struct Kept {
        Engine::Handle<Engine::Toggle> Toggle;
        std::string Key;
        bool Otherwise;
    };
    std::vector<Kept> kept;
};

}  // namespace Gushmere::Client
