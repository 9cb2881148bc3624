#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Explains online games on several pages. New players see it first and can go directly to their first level.
class MultiplayerHelpMenu : public Engine::Component {
public:
    using Pages = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Pages, pages),  // one picture for each page; the texts are mp_help_1 and so on
                     (Engine::Child<Engine::Label>, text), (Engine::Child<Engine::Label>, pageNumber),
                     (Engine::Child<Engine::Button>, leftButton), (Engine::Child<Engine::Button>, rightButton),
                     (Engine::Child<Engine::Button>, confirmButton))  // only visible to new players

    bool IsFirstTimeTutorial = false;
    Base::Event<MultiplayerHelpMenu, int> Finished;

    void Created() override;
    void Enabled() override { ShowPage(0); }

private:
    void ShowPage(int index);
    int page = 0;
};

}  // namespace Gushmere::Client
