#pragma once
#include <string>
#include <vector>

#include "client/screens/map/AuctionEstate.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The list that the player had handed in for the land, beside the auction it was written for: what others have paid
// more for is crossed out, and what he got is ticked.
class RecapOffers : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, offerContainer),
                     (std::string, offerPrefab, "screens/recaps/own_offer"), (float, lostOpacity, 0.45f))

    void Created() override;
    void Add(AuctionEstate& land, int offer);                     // the one he wanted most first
    void Note(const AuctionEstate& land, int price, bool isOwn);  // a bid
    void Settle(const AuctionEstate* bought);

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
