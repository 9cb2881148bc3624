#include "client/screens/land/LandAuctionMultiplayer.hpp"

#include <algorithm>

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
    LandAuction::Start();
    occasion = Data().Occasion;
    const int count = std::max(1, MultiplayerCampaign::Instance()->NumRemainingPlayers());
    offers = {Data().Campaign->LandAuctionConfig, count,
              Player().Money() - Player().LoanUnits * Data().Campaign->LoanUnitSize};
    currentFrame->UpdateCosmetics(Town()->GetUserOf(Player()));
    balanceText->Text = FormatMoney(Player().Money());
    for (size_t i = 0; i < static_cast<size_t>(count); ++i) AddSlot(i);
    Listen(confirmButton->Clicked, &LandAuctionMultiplayer::Confirm);
    Listen(Events().Changed, [this] {
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        if (online.FindWinner()) return CloseAuction();  // the last rival may have given up in the meantime
        if (isSending || !online.IsAuctionOver(occasion, &MultiplayerCampaign::PlayerStatus::LatestLandOccasion)) {
            return;
        }
        CloseAuction();
        if (!mayHaveArrived) GlobalPopup::Display(Localization::GetString("mp_auction_over"));
    });
    Refresh();
}

// Starts the auction. The first time, also explains the circles on the map, which show last year's results.
void LandAuctionMultiplayer::Begin() {
    Data().Occasion == 2 ? ShowHelp(0) : Narrate("landauction_mp_intro", *startButton);
}

void LandAuctionMultiplayer::Proceed() { map->ZoomToProvince(Data().CurrentProvince()); }

std::vector<const char*> LandAuctionMultiplayer::GetHelp() const { return {"landauction_mp_intro", DescribeMap()}; }

// Returns whether the land is for sale. Land that nobody wanted in earlier years isn't sold any more.
bool LandAuctionMultiplayer::IsForSale(const Campaign::Estate& estate) const {
    return estate.AreaIndex == Data().GetCurrentAreaIndex();
}

// ---- The player's list

void LandAuctionMultiplayer::AddSlot(size_t index) {
    auto& slot = offerContainer->AddTemplate<LandAuctionOfferPriority>(slotPrefab);
    slots.emplace_back(slot);
    const auto change = [this, index](void (LandOffers::*how)(size_t), const char* sound) {
        return [this, index, how, sound] {
            (offers.*how)(index);
            PlaySound(*this, sound);
            Refresh();
        };
    };
    Listen(slot.increaseButton->Clicked, change(&LandOffers::Raise, "auction/raised"));
    Listen(slot.decreaseButton->Clicked, change(&LandOffers::Lower, "auction/lowered"));
    Listen(slot.removeOfferButton->Clicked, change(&LandOffers::Remove, "auction/removed"));
}

void LandAuctionMultiplayer::ClickEstate(Campaign::Estate& estate) {
    if (estate.Played()) return;
    if (!IsForSale(estate)) {
        status->Text = Localization::GetString("landauction_mp_elsewhere");
        return;
    }
    if (!offers.Add(estate)) return;
    PlaySound(*this, "auction/placed");
    Refresh();
}

void LandAuctionMultiplayer::Refresh() {
    for (size_t i = 0; i < slots.size(); ++i) slots[i]->Show(offers, i);
    const auto& list = offers.GetSlots();
    for (const auto& marker : map->GetEstates()) {
        const auto found = std::ranges::find(list, marker->GetEstate(), &LandOffers::Slot::Estate);
        marker->ShowPriority(found == list.end() ? 0 : static_cast<int>(found - list.begin()) + 1);
    }
    confirmButton->Interactable = offers.IsComplete();
    const auto left = std::ranges::count(list, nullptr, &LandOffers::Slot::Estate);
    status->Text = left > 0 ? Localization::GetString("landauction_mp_left", {"count", std::to_string(left)})
                            : Localization::GetString("landauction_mp_complete");
}

void LandAuctionMultiplayer::Confirm() {
    isSending = true;
    LoadingOverlay::During([this] {
        return MultiplayerCampaign::Instance()->SendLandBids(occasion, offers.GetBids());
    }).Then(this, [this] {
          CloseAuction();
      }).Catch(this, [this](const std::exception& error) {
        isSending = false;
        mayHaveArrived = !HasServerAnswered(error);
        DisplayRefusal(error);
        // The server has refused the bids, perhaps because they were based on outdated data. Closes the auction, so
        // that the player can open it again with new data.
        if (HasServerAnswered(error)) CloseAuction();
    });
}

}  // namespace Gushmere::Client
