#include "client/mpcampaign/overview/CampaignOverviewLandAuction.hpp"

#include <algorithm>

#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CampaignOverviewLandAuction);

void CampaignOverviewLandAuction::Fill(const LedgerData& ledger) {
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

void CampaignOverviewLandAuction::AddLand(Node& place, const LandBid& bid, const Seats& seats) {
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

}  // namespace Gushmere::Client
