#pragma once
#include <string>
#include <vector>

#include "client/screens/map/AuctionEstate.hpp"
#include "core/multiplayer/OccasionRecap.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A player's bid in the replayed auction, and the land that it was for.
struct ReplayOffer {
    Multiplayer::Models::CampaignLandAuctionOffer OfferModel;
    Campaign::Estate* Estate = nullptr;
};

// The player's own list of bids, beside the replayed auction. Entries that were outbid are crossed out, and the land
// that the player got is ticked.
class RecapOffers : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, offerContainer),
                     (std::string, offerPrefab, "screens/recaps/own_offer"), (float, lostOpacity, 0.45f))

    void Created() override;
    void Add(AuctionEstate& land, int offer);  // adds a bid; must be called in the order of priority
    // Records a bid of the auction; must be called once for each bid.
    void Note(const AuctionEstate& land, int price, bool isOwn);
    void MarkResults(const AuctionEstate* bought);

private:
    struct Line {
        Engine::Handle<AuctionEstate> Land;
        int Offer;
        Engine::Handle<Engine::Node> Row;
    };
    void Mark(const Line& line, const char* mark);
    std::vector<Line> lines;
};

}  // namespace Gushmere::Client
