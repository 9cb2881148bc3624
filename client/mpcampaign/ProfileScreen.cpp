/*
 * Closes the profile screen when the player clicks its close button, and nothing else.
 */
#include "client/mpcampaign/ProfileScreen.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ProfileScreen);

void ProfileScreen::Created() {
    Listen(closeButton->Clicked, [this] { Close(); });
}

}  // namespace Gushmere::Client
