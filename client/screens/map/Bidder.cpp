#include "client/screens/map/Bidder.hpp"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Bidder);

namespace {

constexpr float TurnScale = 1.2f;

}  // namespace

void Bidder::Setup(const Campaign::TenantData& who, bool isPlayer, BidType type) {
    tenant = &who;
    topFrame->Picture = isPlayer ? goldenFrame : defaultFrame;
    nameText->Text = Localization::GetString("guy_name_short_" + who.Name);
    shares->Text = type == BidType::STOCKEXCHANGE ? std::to_string(who.Stocks) + "%" : "";
    UpdateMoney();
    Say({});
    arrow->SetActive(false);
    const TenantMap* look = TenantMapping::Get().Find(who.Name);
    if (!look) return;
    frameImage->Picture = look->portraitSprite;
    backGround->Tint = look->tenantColor;
    speechBubble->Picture = look->auctionBubble;
}

void Bidder::UpdateMoney() { money->Text = FormatCurrencyDisplayStringSymbol(tenant->Money()); }

void Bidder::Say(const std::string& text) {
    speechText->Text = text;
    speechBubble->GetNode().SetActive(!text.empty());
}

void Bidder::SetIntroductionTexts() {
    if (isWaterMap) return Say(Localization::GetString("hi_water"));
    const std::string key = "hi_" + tenant->Name;
    std::vector<std::string> greetings = Localization::FindKeysNumbered(key + "_");
    if (Localization::KeyExists(key)) greetings.push_back(key);
    if (!greetings.empty()) Say(Localization::GetString(GetScene().Random.Choose(greetings)));
}

void Bidder::SetAuctionTexts(const Campaign::LandAuctionBidEventArgs& bid) {
    const int line = GetScene().Random.Range(1, 3);
    Say(Localization::GetString("got_land_" + tenant->Name + "_" + std::to_string(line)));
    shares->Text = bid.Bid > 0 ? FormatPriceDisplayString(bid.Bid) : "";
}

void Bidder::SetExchangeTexts(const Campaign::TenantData* winner) {
    const std::string key = isWaterMap         ? "bye_water"
                            : winner == tenant ? "got_shares_" + tenant->Name
                                               : "got_no_shares_" + tenant->Name;
    Say(Localization::GetString(key));
}

void Bidder::SetTurn(bool isHis) {
    if (std::exchange(hasTurn, isHis) == isHis) return;
    arrow->SetActive(isHis);
    if (isHis) Say(Localization::GetString("auction_next_bid"));
}

void Bidder::Update() {
    const float now = frame->GetScale().X, target = hasTurn ? TurnScale : 1;
    if (now != target)
        frame->SetScale(
            std::abs(now - target) < 0.004f ? target : now + (target - now) * std::min(1.f, GetClock().RealDelta * 12));
}

}  // namespace Gushmere::Client
