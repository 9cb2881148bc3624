#include <algorithm>
#include <utility>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/online/Refusals.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/screens/land/LandOffers.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

// An entry of the player's list for the land auction.
class LandAuctionOfferPriority : public Component {
public:
    GUSHMERE_MEMBERS((Child<Label>, priorityText), (Child<Node>, offerRoot), (Child<MoneyCounterDisplay>, counter),
                     (Child<Button>, decreaseButton), (Child<Button>, increaseButton),
                     (Child<Button>, removeOfferButton), (Child<Node>, noOfferText))

    const Campaign::Estate* GetEstate() const { return estate; }

    void Show(const LandOffers& offers, size_t slot) {
        const LandOffers::Slot& shown = offers.GetSlots().at(slot);
        priorityText->Text = std::to_string(slot + 1);
        offerRoot->SetActive(shown.Estate != nullptr);
        noOfferText->SetActive(!shown.Estate);
        counter->DisplayValue(static_cast<float>(shown.Offer), std::exchange(estate, shown.Estate) != shown.Estate);
        increaseButton->Interactable = offers.CanRaise(slot);
        decreaseButton->Interactable = offers.CanLower(slot);
    }

private:
    const Campaign::Estate* estate = nullptr;
};
ENGINE_COMPONENT(LandAuctionOfferPriority);

// The land auction of an online campaign. Each player submits a sealed list of bids, and the server distributes the
// land when it has all lists.
class LandAuctionMultiplayer : public LandAuction {
public:
    GUSHMERE_DERIVED_MEMBERS(LandAuction, (Child<Node>, offerContainer), (std::string, slotPrefab, "screens/map/offer"),
                             (Child<Button>, confirmButton), (Child<Label>, balanceText),
                             (Child<Label>, tenantNameText),
                             (Child<FrameCosmeticData>, currentFrame))  // the player's portrait in its frame

    void Start() override {
        LandAuction::Start();
        occasion = Data().Occasion;
        const int count = std::max(1, MultiplayerCampaign::Instance()->NumRemainingPlayers());
        offers = {Data().Campaign->LandAuctionConfig, count,
                  Player().Money() - Player().LoanUnits * Data().Campaign->LoanUnitSize};
        currentFrame->UpdateCosmetics(Town()->GetUserOf(Player()));
        if (const auto* info = MultiplayerCampaign::Instance()->CurrentPlayerInfo())
            FollowName(*this, *info, *tenantNameText);
        balanceText->Text = FormatMoney(Player().Money());
        for (int i = 0; i < count; ++i) AddSlot();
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

protected:
    // Starts the auction. The first time, the mayor also explains how the land is distributed.
    void Begin() override { Data().Occasion == 2 ? ShowHelp(0) : Narrate("landauction_mp_intro2", *startButton); }
    void Proceed() override { map->ZoomToProvince(Data().CurrentProvince()); }
    std::vector<const char*> GetHelp() const override { return {"landauction_mp_intro1", "landauction_mp_intro2"}; }
    // Returns whether the land is for sale. Land that nobody wanted in earlier years isn't sold any more.
    bool IsForSale(const Campaign::Estate& estate) const override {
        return estate.AreaIndex == Data().GetCurrentAreaIndex();
    }

    void ClickEstate(Campaign::Estate& estate) override {
        if (estate.Played()) return;
        if (!IsForSale(estate)) {
            status->Text = Localization::GetString("landauction_mp_elsewhere");
            return;
        }
        if (offers.Contains(estate)) return;
        const bool isAdded = offers.Add(estate);
        PlaySound(*this, isAdded ? "auction/placed" : "level/invalid_placement");
        if (isAdded) Refresh();
    }

private:
    void AddSlot() {
        auto& slot = offerContainer->AddTemplate<LandAuctionOfferPriority>(slotPrefab);
        slots.emplace_back(slot);
        const auto change = [this, &slot](void (LandOffers::*how)(size_t), const char* sound) {
            return [this, &slot, how, sound] {
                (offers.*how)(slot.GetNode().GetIndex());
                PlaySound(*this, sound);
                Refresh();
            };
        };
        Listen(slot.increaseButton->Clicked, change(&LandOffers::Raise, "auction/raised"));
        Listen(slot.decreaseButton->Clicked, change(&LandOffers::Lower, "auction/lowered"));
        Listen(slot.removeOfferButton->Clicked, change(&LandOffers::Remove, "auction/removed"));
    }

    void Refresh() {
        const auto& list = offers.GetSlots();
        for (size_t i = 0; i < slots.size(); ++i) {
            // Each entry moves with its land, so that its amount keeps counting.
            const auto entry = std::find_if(slots.begin() + static_cast<std::ptrdiff_t>(i), slots.end(),
                                            [&](const auto& slot) { return slot->GetEstate() == list[i].Estate; });
            if (entry != slots.end()) std::swap(slots[i], *entry);
            slots[i]->GetNode().SetIndex(i);
            slots[i]->Show(offers, i);
        }
        for (const auto& marker : map->GetEstates()) {
            const auto found = std::ranges::find(list, marker->GetEstate(), &LandOffers::Slot::Estate);
            marker->ShowPriority(found == list.end() ? 0 : static_cast<int>(found - list.begin()) + 1);
        }
        confirmButton->Interactable = offers.IsComplete();
        const auto left = std::ranges::count(list, nullptr, &LandOffers::Slot::Estate);
        status->Text = left > 0 ? Localization::GetString("landauction_mp_left", {"count", std::to_string(left)})
                                : Localization::GetString("landauction_mp_complete");
    }

    void Confirm() {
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

    LandOffers offers;
    int occasion = 0;
    bool isSending = false;
    bool mayHaveArrived = false;  // the server hasn't answered, but may have received the offer
    std::vector<Handle<LandAuctionOfferPriority>> slots;
};
ENGINE_COMPONENT(LandAuctionMultiplayer);

}  // namespace Gushmere::Client
