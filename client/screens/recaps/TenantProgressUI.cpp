#include <string>

#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A row with a player's name and progress. Its owner fills in both texts. For other editions.
class TenantProgressUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, PlayerName), (Engine::Child<Engine::Label>, ProgressText),
                     (std::string, TenantName))
};

ENGINE_COMPONENT(TenantProgressUI);

}  // namespace Gushmere::Client
