#pragma once
#include <string_view>

#include "engine/scene/Node.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The settings, with a list of pages on the left. It is destroyed when it closes:
//
//   scene.GetRoot().AddTemplate<SettingsMenu>("menus/settings").Open("credits");
class SettingsMenu : public Engine::Component {
public:
    // sections contains the buttons; each opens the page with the same index.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sections), (Engine::Child<Engine::Node>, pages),
                     (Engine::Child<Engine::Button>, close))

    void Open(std::string_view section);
    void Created() override;
};

}  // namespace Gushmere::Client
