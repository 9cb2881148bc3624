#include "engine/app/App.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// Who leaves a campaign or a level closes the game.
class MainMenu : public Engine::Component {
public:
    void Start() override { GetApp().Quit(); }
};

ENGINE_COMPONENT(MainMenu);

}  // namespace Gushmere::Client
