#pragma once
#include <string_view>

#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// All settings, a page each, chosen at the left. It goes when it is closed:
//
//   scene.GetRoot().AddTemplate<SettingsMenu>("menus/settings").Open("credits");
class SettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sections),  // each opens the page at its own place
                     (Engine::Child<Engine::Node>, pages), (Engine::Child<Engine::Button>, close))

    void Open(std::string_view section);
    void Created() override;
};

}  // namespace Gushmere::Client
