#include "client/screens/land/LandAuctionMultiplayer.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/online/Refusals.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LandAuctionMultiplayer);

void LandAuctionMultiplayer::Start() {
    landAuction = GetNode().GetParent()->Require<LandAuction>();
    if (!CampaignManager::Instance()->CampaignInitialized()) return;
    const Campaign::CampaignData& data = *CampaignManager::Instance()->CampaignData();
    const Campaign::TenantData& player = data.ActivePlayer();
    occasion = data.Occasion;
    const int count = std::max(1, MultiplayerCampaign::Instance()->NumRemainingPlayers());
    offers = {data.Campaign->LandAuctionConfig, count, player.Money() - player.LoanUnits * data.Campaign->LoanUnitSize};
    currentFrame->UpdateCosmetics(MultiplayerCampaign::Instance()->GetUserOf(0));
    balanceText->Text = FormatMoney(player.Money());
    for (size_t i = 0; i < static_cast<size_t>(count); ++i) {
        auto& slot = offerContainer->AddTemplate<LandAuctionOfferPriority>(slotPrefab);
        slots.emplace_back(slot);
        const auto change = [this, i](void (LandOffers::*how)(size_t), const char* sound) {
            return [this, i, how, sound] {
                (offers.*how)(i);
                PlaySound(*this, sound);
                Refresh();
            };
        };
        Listen(slot.increaseButton->Clicked, change(&LandOffers::Raise, "auction/raised"));
        Listen(slot.decreaseButton->Clicked, change(&LandOffers::Lower, "auction/lowered"));
        Listen(slot.removeOfferButton->Clicked, change(&LandOffers::Remove, "auction/removed"));
    }
    Listen(landAuction->ClickEstateEvent, [this](auto&, Campaign::Estate* estate) { ClickEstate(*estate); });
    Listen(confirmButton->Clicked, &LandAuctionMultiplayer::Confirm);
    Listen(TownEvents::Of(GetScene()).Changed, [this] {
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        if (online.FindWinner()) return landAuction->CloseAuction();  // the last rival may give up meanwhile
        if (isSending || !online.IsAuctionOver(occasion, &MultiplayerCampaign::PlayerStatus::LatestLandOccasion)) {
            return;
        }
        landAuction->CloseAuction();
        GlobalPopup::Display(Localization::GetString("mp_auction_over"));
    });
    Refresh();
}

void LandAuctionMultiplayer::ClickEstate(Campaign::Estate& estate) {
    if (estate.Played()) return;
    if (!landAuction->IsForSale(estate)) {
        landAuction->status->Text = Localization::GetString("landauction_mp_elsewhere");
        return;
    }
    if (!offers.Add(estate)) return;
    PlaySound(*this, "auction/placed");
    Refresh();
}

void LandAuctionMultiplayer::Refresh() {
    for (size_t i = 0; i < slots.size(); ++i) slots[i]->Show(offers, i);
    const auto& list = offers.GetSlots();
    for (const auto& marker : landAuction->map->GetEstates()) {
        const auto found = std::ranges::find(list, marker->GetEstate(), &LandOffers::Slot::Estate);
        marker->ShowPriority(found == list.end() ? 0 : static_cast<int>(found - list.begin()) + 1);
    }
    confirmButton->Interactable = offers.IsComplete();
    const auto left = std::ranges::count(list, nullptr, &LandOffers::Slot::Estate);
    landAuction->status->Text = left > 0
                                    ? Localization::GetString("landauction_mp_left", {"count", std::to_string(left)})
                                    : Localization::GetString("landauction_mp_complete");
}

void LandAuctionMultiplayer::Confirm() {
    isSending = true;
    LoadingOverlay::During([this] {
        return MultiplayerCampaign::Instance()->OfferForLand(occasion, offers.GetBids());
    }).Then(this, [this] {
          landAuction->CloseAuction();
      }).Catch(this, [this](const std::exception& error) {
        isSending = false;
        TellRefusal(error);
        if (WasHeard(error)) landAuction->CloseAuction();  // it may show what isn't so: the next one is made anew
    });
}

}  // namespace Gushmere::Client
