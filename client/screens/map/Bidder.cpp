#include "client/screens/map/Bidder.hpp"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/motion/Entrance.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Bidder);

constexpr float TurnScale = 1.2f;

void Bidder::Setup(const Campaign::TenantData& who, bool isPlayer, BidType type) {
    tenant = &who;
    topFrame->Picture = isPlayer ? goldenFrame : defaultFrame;
    nameText->Text = GetCardName(who.Name, isPlayer);
    ShowAmount(type == BidType::STOCKEXCHANGE ? std::to_string(who.Stocks) + "%" : "");
    shownMoney = static_cast<float>(who.Money());
    UpdateMoney();
    Say({});
    arrow->SetActive(false);
    const TenantMap* look = TenantMapping::Get().Find(who.Name);
    if (!look) return;
    frameImage->Picture = look->portraitSprite;
    backGround->Tint = bid->Tint = look->tenantColor;
    speechBubble->Picture = look->auctionBubble;
}

void Bidder::Say(const std::string& text) {
    const bool isNew = std::exchange(speechText->Text, text) != text;
    speechBubble->GetNode().SetActive(!text.empty());
    if (isNew) speechBubble->GetNode().Require<Entrance>().Play();
}

void Bidder::SetIntroductionTexts() {
    if (isWaterMap) return Say(Localization::GetString("hi_water"));
    const std::string key = "hi_" + tenant->Name;
    std::vector<std::string> greetings = Localization::FindKeysNumbered(key + "_");
    if (Localization::KeyExists(key)) greetings.push_back(key);
    if (!greetings.empty()) Say(Localization::GetString(GetScene().Random.Choose(greetings)));
}

void Bidder::SetAuctionTexts(const Campaign::LandAuctionBidEventArgs& args) {
    const int line = GetScene().Random.Range(1, 3);
    Say(Localization::GetString("got_land_" + tenant->Name + "_" + std::to_string(line)));
    ShowAmount(args.Bid > 0 ? FormatPrice(args.Bid) : "");
}

void Bidder::SetOutbid() {
    ShowAmount({});
    std::vector<std::string> complaints = Localization::FindKeysNumbered("auction_lost_land_");
    Say(Localization::GetString(GetScene().Random.Choose(complaints)));
}

void Bidder::ShowAmount(const std::string& text) {
    shares->Text = text;
    bid->GetNode().SetActive(!text.empty());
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
    topFrame->Tint = isHis ? TenantMapping::Get().tenantSelectedBorderColor : Colors::White;
    if (isHis) Say(Localization::GetString("auction_next_bid"));
}

void Bidder::Update() {
    const float step = std::min(1.f, GetClock().RealDelta * 12), size = frame->GetScale().X;
    const float turnSize = hasTurn ? TurnScale : 1;
    if (size != turnSize) frame->SetScale(std::abs(size - turnSize) < 0.004f ? turnSize : Lerp(size, turnSize, step));
    if (!tenant) return;
    const auto target = static_cast<float>(targetMoney);
    shownMoney = std::abs(target - shownMoney) < 20 ? target : Lerp(shownMoney, target, step / 3);
    money->Text = FormatMoney(shownMoney);
}

}  // namespace Gushmere::Client
