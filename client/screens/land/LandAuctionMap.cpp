#include <algorithm>
#include <array>

#include "client/foundation/audio/Sounds.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/helpers/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/screens/land/LandAuction.hpp"

// Pawns, bids and clicks on the land auction's map.
namespace Gushmere::Client {

using namespace Engine;

namespace {

constexpr int HighPrice = 10000;

}  // namespace

// ---- What lies there

void LandAuction::PlaceEstates() {
    Campaign::CampaignData& data = Data();
    map->Show(data, currentProvince);
    BestLandIndicator->SetActive(false);
    for (const auto& estate : map->GetEstates()) {
        estate->UpdateWaterDisplay(data, 1);
        if (estate->GetEstate()->ID != data.GetBestEstateIndex()) continue;
        BestLandIndicator->SetPosition(estate->GetNode().GetPosition());
        BestLandIndicator->SetActive(Player().UsedDiamond || data.ArtifactCollectionBonus);
    }
    const Campaign::Campaign& definition = *data.Campaign;
    if (!definition.BonusIslandInput) return;
    islandEstate.ID = -2;
    islandEstate.Position = definition.BonusIslandLocation;
    islandEstate.OilSupply = definition.BonusIslandInput->OilSupply;
    islandEstate.GasSupply = definition.BonusIslandInput->GasSupply;
    islandEstate.HasDiamond = definition.BonusIslandInput->HasDiamond;
    if (data.BonusIslandPlayed) islandEstate.Occasion = -2;
    bonusIsland = map->AddEstate(islandEstate, !data.BonusIslandPlayed);
}

void LandAuction::AddPawn(const Campaign::TenantData& tenant) {
    const auto all = std::ranges::count(Data().Tenants, false, &Campaign::TenantData::Away);
    Node& place = pawnRoot->AddChild(tenant.Name);
    place.SetPosition({(static_cast<float>(pawns.size()) - static_cast<float>(all - 1) / 2) * pawnGap, 0});
    auto& pawn = pawnContainer->AddTemplate<Pawn>(pawnPrefab);
    pawn.SetImage(tenant);
    pawn.SetName(tenant.Name, {});
    pawn.HideLabels();
    pawn.StandOn(place);
    places[&tenant] = place;
    pawns[&tenant] = pawn;
}

void LandAuction::MovePawnToEstate(const Campaign::TenantData& tenant, const Campaign::Estate& estate) {
    const auto pawn = pawns.find(&tenant);
    const AuctionEstate* marker = map->Find(estate);
    if (pawn != pawns.end() && marker) pawn->second->Move(*map, marker->GetNode());
}

void LandAuction::MovePawnToTown(const Campaign::TenantData& tenant) {
    const auto pawn = pawns.find(&tenant);
    if (pawn == pawns.end()) return;
    pawn->second->Move(*map, *places.at(&tenant));
    pawn->second->HideLabels();
}

// ---- Each frame

void LandAuction::Update() {
    SortPawns();
    UpdateHover();
    if (!auction || !auction->Started()) return;
    UpdateTurn();
    const bool isHeld = scroll->isOpen() || confirmationPopup->GetNode().IsActive();
    if (auction->Done() || isHeld || !map->IsStill() || !auction->IsAITurn()) return;
    auction->ProcessAITurn();
    Settle();
}

// Who stands lower on the map is nearer.
void LandAuction::SortPawns() {
    for (const auto& [tenant, pawn] : pawns) pawn->GetNode().SetZ(pawn->GetNode().GetPosition().Y);
}

void LandAuction::UpdateTurn() {
    for (const auto& [tenant, bidder] : bidders) {
        bidder->SetTurn(!auction->Done() && &auction->CurrentTurnTenant() == tenant);
    }
}

bool LandAuction::IsPlayersTurn() const {
    return auction && auction->Started() && !auction->Done() && !auction->IsAITurn() && map->IsStill();
}

// ---- The pointer

void LandAuction::UpdateHover() {
    if (!mouseOnMap) return ShowHoverText(nullptr);
    const PixelPoint pointer = GetApp().Input.GetPointer();
    cursorText->GetNode().SetPosition(cursorText->GetNode().GetParent()->FromPixels(pointer) + CursorTextOffset);
    const AuctionEstate* closest = map->GetClosestEstate(pointer);
    ShowHoverText(closest ? closest->GetEstate() : nullptr);
}

void LandAuction::ShowHoverText(const Campaign::Estate* estate) {
    const char* key = nullptr;
    cursorText->Tint = ErrorColor;
    if (!estate || estate->IsStartingEstate.value_or(false)) {
        cursorText->Text.clear();
        return;
    }
    if (currentProvince != -1 && currentProvince < Data().Campaign->ProvinceOrder(estate->Province)) {
        key = "auction_estate_wrong_province";
    } else if (estate->Played()) {
        key = "auction_estate_already_played";
    } else if (auction && Player().Money() < auction->EstateBidPrice(*estate) && Data().Occasion != 1) {
        key = "auction_estate_too_expensive";
    } else {
        key = "auction_estate_open_for_bids";
        cursorText->Tint = RefundColor;
    }
    cursorText->Text = Localization::GetString(key);
}

void LandAuction::OnMapClick(PixelPoint pointer) {
    if (auction && !auction->Started() && !auction->Done() && helpActive == 0 && startButton->GetNode().IsActive()) {
        return MayorButton();
    }
    AuctionEstate* closest = map->GetClosestEstate(pointer);
    if (!closest || !map->IsStill()) return;
    ClickEstateEvent.Raise(*this, closest->GetEstate());
    if (auction) ClickEstate(*closest->GetEstate());
}

// ---- The player's bid

// Only on his turn: else rivals would change the price below his question.
void LandAuction::ClickEstate(Campaign::Estate& estate) {
    if (!IsPlayersTurn() || confirmationPopup->GetNode().IsActive()) return;
    if (estate.Played() || estate.Province != Data().CurrentProvince()) return;
    selectedEstate = &estate;
    if (GetBool("Settings.LandAuctionConfirmation", true)) {
        AskForBid(estate);
    } else {
        Bid(estate);
    }
}

void LandAuction::AskForBid(Campaign::Estate& estate) {
    const std::string offer = FormatPriceDisplayString(auction->EstateBidPrice(estate));
    const Campaign::TenantData* holder = auction->EstateHasBid(estate);
    const std::string name = holder ? Localization::GetString("guy_name_short_" + holder->Name) : "";
    confirmationPopup->SetDialogText(
        holder ? Localization::GetString("auction_confirmation_overbid", {"tenant", name, "offer", offer})
               : Localization::GetString("auction_confirmation", {"offer", offer}));
    confirmationPopup->GetNode().SetActive(true);
    MovePawnToEstate(Player(), estate);
    if (const AuctionEstate* marker = map->Find(estate)) PlaceQuestion(marker->GetNode());
}

// Beside what it asks about.
void LandAuction::PlaceQuestion(const Node& estate) {
    const Node& window = *confirmationPanel->GetParent();
    const Vec2 at = window.FromPixels(estate.GetPixelPosition()), size = confirmationPanel->GetSize();
    const Vec2 corner = (window.GetRect().Size() - size) / 2;
    const std::array tries{initialConfirmationPanel, Vec2{corner.X, initialConfirmationPanel.Y}, corner,
                           Vec2{corner.X, -corner.Y}};
    constexpr float marker = 60;
    for (const Vec2 place : tries) {
        confirmationPanel->SetPosition(place);
        if (!Rect::Around(place, size).Grown(marker).Contains(at)) return;
    }
}

void LandAuction::Bid(Campaign::Estate& estate) {
    if (!auction->MakePlayerBid(estate)) return MovePawnToTown(Player());
    Settle();
}

// ---- Bids are seen

void LandAuction::OnBidMade(const Campaign::LandAuctionBidEventArgs& bid) {
    if (auction && &bid.Tenant == &Player()) {
        earnedOverbidAchievement = earnedOverbidAchievement || bid.PreviousTenant;
        earnedBigSpender = earnedBigSpender || bid.Bid >= HighPrice;
    }
    StartRoutine(AnimateBid(bid, true));
}

Routine LandAuction::AnimateBid(Campaign::LandAuctionBidEventArgs bid, bool hasSound) {
    const auto bidder = bidders.find(&bid.Tenant);
    if (bidder != bidders.end()) bidder->second->SetAuctionTexts(bid);
    co_await Until{[&] { return !map->animatingZoom; }};
    MovePawnToEstate(bid.Tenant, bid.Estate);
    Pawn& pawn = *pawns.at(&bid.Tenant);
    pawn.SetBidMoney(bid.Bid / Data().Campaign->LandAuctionConfig.BidIncrements.front());
    if (bid.Bid > 0) pawn.SetOffer(bid.Bid);
    if (hasSound) PlaySound(*this, bid.PreviousTenant ? "auction/over_bid" : "auction/bid");
    if (!bid.PreviousTenant) co_return;
    MovePawnToTown(*bid.PreviousTenant);
    pawns.at(bid.PreviousTenant)->SetBidMoney(0);
}

}  // namespace Gushmere::Client
