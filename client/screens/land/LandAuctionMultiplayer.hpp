#pragma once
#include <vector>

#include "client/online/FrameCosmeticData.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/screens/land/LandAuctionOfferPriority.hpp"

namespace Gushmere::Client {

// The land auction of an online campaign. Each player submits a sealed list of bids, and the server distributes the
// land when it has all lists.
class LandAuctionMultiplayer : public LandAuction {
public:
    GUSHMERE_DERIVED_MEMBERS(LandAuction, (Engine::Child<Engine::Node>, offerContainer),
                             (std::string, slotPrefab, "screens/map/offer"),
                             (Engine::Child<Engine::Button>, confirmButton),
                             (Engine::Child<Engine::Label>, balanceText),
                             (Engine::Child<Engine::Label>, tenantNameText),
                             (Engine::Child<FrameCosmeticData>, currentFrame))  // the player's portrait in its frame

    void Start() override;

protected:
    void Begin() override;
    void Proceed() override;
    std::vector<const char*> GetHelp() const override;
    bool IsForSale(const Campaign::Estate& estate) const override;
    void ClickEstate(Campaign::Estate& estate) override;

private:
    void AddSlot();
    void Refresh();
    void Confirm();
    LandOffers offers;
    int occasion = 0;
    bool isSending = false;
    bool mayHaveArrived = false;  // the server hasn't answered, but may have received the offer
    std::vector<Engine::Handle<LandAuctionOfferPriority>> slots;
};

}  // namespace Gushmere::Client
