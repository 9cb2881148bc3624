#include "client/screens/TownScreen.hpp"

#include <stdexcept>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

void TownScreen::Close() {
    if (std::exchange(isClosing, true)) return;
    GetNode().Destroy();
    Closed.Raise(*this, 0);
}

std::unique_ptr<const TownState> TownScreen::Town() const {
    auto town = TownState::Now();
    if (!town) throw std::logic_error("a screen of the town needs a campaign");
    return town;
}

Campaign::CampaignData& TownScreen::Data() const {
    auto* data = CampaignManager::Instance()->CampaignData();
    if (!data) throw std::logic_error("a screen of the town needs a campaign");
    return *data;
}

}  // namespace Gushmere::Client
