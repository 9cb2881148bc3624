#include "client/screens/recaps/RecapOffers.hpp"

#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RecapOffers);

void RecapOffers::Created() { GetNode().SetActive(false); }  // hidden until the first offer is added

void RecapOffers::Add(AuctionEstate& land, int offer) {
    GetNode().SetActive(true);
    Node& row = offerContainer->AddTemplate(offerPrefab);
    lines.push_back({land, offer, row});
    const int priority = static_cast<int>(lines.size());
    row.Find<Label>("priority")->Text = std::to_string(priority);
    row.Find<Label>("offer")->Text = FormatPrice(offer);
    land.ShowPriority(priority);
}

void RecapOffers::Mark(const Line& line, const char* mark) {
    for (const char* one : {"won", "lost"}) line.Row->Find(one)->SetActive(std::string_view(one) == mark);
    const float opacity = std::string_view(mark) == "lost" ? lostOpacity : 1;
    for (const char* one : {"badge", "offer"}) line.Row->Find(one)->SetOpacity(opacity);
}

void RecapOffers::Note(const AuctionEstate& land, int price, bool isOwn) {
    for (const Line& line : lines) {
        if (&*line.Land == &land && !isOwn && price >= line.Offer) Mark(line, "lost");
    }
}

void RecapOffers::MarkResults(const AuctionEstate* bought) {
    for (const Line& line : lines) Mark(line, &*line.Land == bought ? "won" : "lost");
}

}  // namespace Gushmere::Client
