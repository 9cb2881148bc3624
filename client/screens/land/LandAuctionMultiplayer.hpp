#pragma once
#include <vector>

#include "client/online/FrameCosmeticData.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/screens/land/LandAuctionOfferPriority.hpp"

namespace Gushmere::Client {

// The mayor's map in an online campaign: nobody bids in turns there, everybody hands in a sealed list. The server
// divides the land when it has them all.
class LandAuctionMultiplayer : public LandAuction {
public:
    GUSHMERE_DERIVED_MEMBERS(LandAuction, (Engine::Child<Engine::Node>, offerContainer),
                             (std::string, slotPrefab, "screens/map/offer"),
                             (Engine::Child<Engine::Button>, confirmButton),
                             (Engine::Child<Engine::Label>, balanceText),
                             (Engine::Child<FrameCosmeticData>, currentFrame))  // whose purse it is

    void Start() override;

protected:
    void Begin() override;
    void Proceed() override;
    std::vector<const char*> GetHelp() const override;
    bool IsForSale(const Campaign::Estate& estate) const override;
    void ClickEstate(Campaign::Estate& estate) override;

private:
    void AddSlot(size_t index);
    void Refresh();
    void Confirm();
    LandOffers offers;
    int occasion = 0;
    bool isSending = false;
    bool mayHaveArrived = false;  // an offer without an answer
    std::vector<Engine::Handle<LandAuctionOfferPriority>> slots;
};

}  // namespace Gushmere::Client
