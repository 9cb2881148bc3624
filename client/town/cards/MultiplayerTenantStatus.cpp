#include "client/town/cards/MultiplayerTenantStatus.hpp"

#include <utility>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerTenantStatus);

void MultiplayerTenantStatus::UpdateStatusIcons() {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const bool isKnown = online.LastOccasionData && seat < online.LastOccasionData->PlayerInfo.size();
    const int player = isKnown ? online.LastOccasionData->PlayerInfo[seat].PlayerID : -1;
    const SeatStatus status = GetSeatStatus(online, *CampaignManager::Instance()->CampaignData(), player);
    loadingAnim->SetActive(status.IsLoading);
    landAuctionRequired->SetActive(status.LandAuctionRequired);
    stockAuctionRequired->SetActive(status.StockAuctionRequired);
    playingLevel->SetActive(status.PlayingLevel);
    finished->SetActive(status.Finished);
    botIndicator->SetActive(status.IsBot);
    // The player may already be logged out, because the town stays visible until the start screen opens.
    const bool isIn = MultiplayerManager::Instance()->LoggedIn();
    const bool isUnknown = isIn && online.LastCampaignStatus && !online.CurrentPlayerStatus();
    if (!isUnknown || std::exchange(isMissed, true)) return;
    constexpr Base::Log log("MultiplayerTenantStatus");
    log.Error("loggedInUserID: {}", MultiplayerManager::Instance()->Session.UserID);
    log.Error("PlayerStatuses: ");
    for (const auto& one : online.LastCampaignStatus->PlayerStatuses)
        log.Error("UserID: {} PlayerID: {}", one.UserID, one.PlayerID);
    log.Error("Could not find active player status");
}

}  // namespace Gushmere::Client
