#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// How online play works, page by page. Newcomers see it first, and can go on to their first level at once.
class MultiplayerHelpMenu : public Engine::Component {
public:
    using Pages = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Pages, pages),  // pictures, with a text each: mp_help_1 and so on
                     (Engine::Child<Engine::Label>, text), (Engine::Child<Engine::Label>, pageNumber),
                     (Engine::Child<Engine::Button>, leftButton), (Engine::Child<Engine::Button>, rightButton),
                     (Engine::Child<Engine::Button>, confirmButton))  // newcomers only

    bool IsFirstTimeTutorial = false;
    Base::Event<MultiplayerHelpMenu, int> Finished;

    void Created() override;
    void Enabled() override { ShowPage(0); }

private:
    void ShowPage(int index);
    int page = 0;
};

}  // namespace Gushmere::Client
