#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Explains online games on several pages. New players must read it before they see the other pages.
class MultiplayerHelpMenu : public Engine::Component {
public:
    using Pages = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Pages, pages),  // one picture for each page; the texts are mp_help_1 and so on
                     (Engine::Child<Engine::Label>, text), (Engine::Child<Engine::Node>, IndicatorBallContainer),
                     (Engine::Child<Engine::Button>, leftButton), (Engine::Child<Engine::Button>, rightButton),
                     (Engine::Child<Engine::Button>, confirmButton))  // shows new players the list of games

    bool IsFirstTimeTutorial = false;
    Base::Event<MultiplayerHelpMenu, int> Finished;  // raised when a new player has read the last page

    void Created() override;
    void Enabled() override { ShowPage(0); }

private:
    size_t CountPages() const;
    void ShowPage(size_t index);
    void OnPressNext();
    Pages indicatorActiveImages;  // the marks of the current page, one for each page
    size_t page = 0;
};

}  // namespace Gushmere::Client
