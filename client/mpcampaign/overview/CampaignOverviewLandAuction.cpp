#include <algorithm>

#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Shows who bought which land, with a column for each year and the lowest price at the bottom. Equal bids have a common
// label.
class CampaignOverviewLandAuction : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Child<Node>, content), (std::string, column, "mpcampaign/overview/land_year"),
                     (std::string, land, "mpcampaign/overview/land"), (std::string, price, "mpcampaign/overview/price"),
                     (float, randomMargins, 10), (float, randomPortraitRotation, 5), (float, randomLandboxRotation, 5),
                     (float, minOildropValue, 15), (float, maxOildropValue, 80), (float, minOildropScale, 0.9f),
                     (float, maxOildropScale, 1))

    void Fill(const LedgerData& ledger) override {
        const Seats& seats = ledger.Players;
        for (const OccasionLandBids& sold : GetLandBids(ledger.Years, ledger.Estates)) {
            Node& place = content->AddTemplate(column);
            place.Find<Label>("yearText")->Text = FormatYear(sold.Occasion + 1);
            const std::string picture = "area/" + ledger.Definition->GetProvince(sold.Occasion + 1);
            const Sprite* landscape =
                GetApp().Resources.GetSprite(GetApp().Resources.HasSprite(picture) ? picture : "area/fertile");
            Node& bids = *place.Find("bidsRoot");
            for (size_t i = 0; i < sold.Bids.size(); ++i) {
                Node& box = bids.AddTemplate(land);
                box.Find<Image>("landscape")->Picture = landscape;
                AddLand(box, sold.Bids[i], seats);
                const bool isLastWithPrice = i + 1 == sold.Bids.size() || sold.Bids[i + 1].Bid != sold.Bids[i].Bid;
                box.Find("inset")->SetActive(isLastWithPrice);
                if (!isLastWithPrice) continue;
                bids.AddTemplate(price).Find<Label>("amount")->Text = FormatMoney(sold.Bids[i].Bid);
            }
        }
    }

private:
    void AddLand(Node& place, const LandBid& bid, const Seats& seats) {
        Random& random = GetScene().Random;
        place.SetSize(place.GetSize() + Vec2{0, random.Range(0.f, randomMargins)});
        const float angle = random.Range(-randomLandboxRotation, randomLandboxRotation);
        place.Find("box")->SetAngle(angle);
        place.Find("seat")->SetAngle(random.Range(-randomPortraitRotation, randomPortraitRotation) - angle);
        place.Find<Label>("oilSupply")->Text = std::to_string(bid.OilSupply);
        const float share = (static_cast<float>(bid.OilSupply) - minOildropValue) / maxOildropValue;
        place.Find("drop")->SetScale(Lerp(minOildropScale, maxOildropScale, std::clamp(share, 0.f, 1.f)));
        const auto buyer = std::ranges::find(seats, bid.PlayerID, &Multiplayer::Models::PlayerInfo::PlayerID);
        place.Find("seat")->Require<CampaignOverviewTenant>().Setup(
            buyer == seats.end() ? Multiplayer::Models::PlayerInfo{.UserID = -1, .TenantName = "zirozi"} : *buyer);
    }
};
ENGINE_COMPONENT(CampaignOverviewLandAuction);

}  // namespace Gushmere::Client
