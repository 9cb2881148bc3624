#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/Scene.hpp"

// The pawns, bids and clicks on the land auction's map.
namespace Gushmere::Client {

using namespace Engine;

constexpr int HighPrice = 10000;

static std::string DescribeOil(const ProvinceMap& map, const Campaign::Estate& estate) {
    const AuctionEstate* marker = map.Find(estate);
    return FormatAmount(marker ? marker->GetOil() * AuctionEstate::DIVISIONFACTOR : 0);
}

// Describes the nearest land that was drilled, because neighbouring lands are similar. Those farther away say nothing
// about this one.
static std::string DescribeNeighbour(const ProvinceMap& map, const Campaign::CampaignData& data,
                                     const Campaign::Estate& land) {
    const Campaign::Estate* nearest = nullptr;
    float least = ProvinceMap::Likeness;
    for (const Campaign::Estate& other : data.Estates) {
        const float away = other.Position.DistanceTo(land.Position).Float();
        if (!other.Played() || other.Province != land.Province || away >= least) continue;
        nearest = &other;
        least = away;
    }
    if (!nearest) return Localization::GetString("auction_neighbour_none");
    return Localization::GetString("auction_neighbour", {"amount", DescribeOil(map, *nearest)});
}

// ---- Setting up the map

void LandAuction::PlaceEstates() {
    constexpr float Faded = 0.3f;
    Campaign::CampaignData& data = Data();
    map->Show(data, currentProvince);
    hasStains = map->ShowOil();
    BestLandIndicator->SetActive(false);
    for (const auto& estate : map->GetEstates()) {
        estate->UpdateWaterDisplay(data, 1);
        if (!IsForSale(*estate->GetEstate())) estate->openSpot->GetNode().SetOpacity(Faded);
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
    const auto all =
        std::ranges::count_if(Data().Tenants, [](const auto& one) { return !one.Away && !one.Name.empty(); });
    Node& place = pawnRoot->AddChild(tenant.Name);
    place.SetPosition({(static_cast<float>(pawns.size()) - static_cast<float>(all - 1) / 2) * pawnGap, 0});
    auto& pawn = pawnContainer->AddTemplate<Pawn>(pawnPrefab);
    pawn.SetImage(tenant);
    pawn.SetName(tenant.Name, {});
    FollowPortrait(pawn, Town()->GetUserOf(tenant), [&pawn](const Cosmetic& worn) { pawn.figure->SetName(worn.pawn); });
    pawn.HideLabels();
    pawn.StandOn(place);
    places[&tenant] = place;
    pawns[&tenant] = pawn;
}

void LandAuction::MovePawnToEstate(const Campaign::TenantData& tenant, const Campaign::Estate& estate) {
    const auto pawn = pawns.find(&tenant);
    const AuctionEstate* marker = map->Find(estate);
    if (pawn != pawns.end() && marker) pawn->second->Move(*map, marker->GetNode(), "wave");
}

void LandAuction::MovePawnToTown(const Campaign::TenantData& tenant) {
    const auto pawn = pawns.find(&tenant);
    if (pawn == pawns.end()) return;
    pawn->second->Move(*map, *places.at(&tenant), "shrug");
    pawn->second->HideLabels();
}

// ---- Updates in each frame

void LandAuction::Update() {
    // Return presses the button below the mayor's message.
    for (Button* button : {&*returnButton, &*continueButton, &*startButton, &*nextButton}) {
        if (button->GetNode().IsActive()) GetNode().Require<InputNavigator>().answer = *button;
    }
    std::vector<Handle<Pawn>> everyone;
    for (const auto& [tenant, pawn] : pawns) everyone.push_back(pawn);
    ArrangePawns(everyone, FindOccupiedAreas());
    UpdateHover();
    MakeRoomForScroll();
    scroll->isOpen() ? mayor->Play("talk") : mayor->Stop("talk");
    pauseButton->GetNode().SetActive(!leaveButton->GetNode().IsActive());
    if (!auction || !auction->Started()) return;
    UpdateTurn();
    AskForWantedEstate();
    const bool isHeld = scroll->isOpen() || confirmationPopup->GetNode().IsActive() || GetScene().IsPaused();
    const bool isWatched = !map->IsStill() && !isHurried;
    if (auction->Done() || isHeld || isWatched || !auction->IsAITurn()) return;
    auction->ProcessAITurn();
    RecordResult();
}

// Makes room above the map for long texts and for the arrow above the player's pawn. Shorter texts fit into the free
// strip above the map, so the map doesn't move.
void LandAuction::MakeRoomForScroll() {
    constexpr float Strip = 190, Arrow = 90, Tall = 170;
    const auto pawn = pawns.find(&Player());
    const Campaign::Estate* land = Player().GetCurrentEstate(Data());
    const AuctionEstate* marker = land ? map->Find(*land) : nullptr;
    const bool isShown =
        pawn != pawns.end() && pawn->second->pointer->IsActive() && marker && map->GetRoomAbove(*marker) < Tall;
    const float open = scroll->content->GetSize().Y;
    const float height = std::max(0.f, open - Strip) + (isShown ? Arrow * open / scroll->openHeight : 0);
    map->view->SetSize(viewSize - Vec2{0, height});
    map->view->SetPosition(viewPosition - Vec2{0, height / 2});
}

// Returns everything besides pawns that the bids shouldn't cover or lie under: the bidders' bench and messages, the
// mayor's scroll, the numbers on drilled land, and the crosses of free land. Crosses are listed several times, so that
// a bid which has to cover something covers a number rather than land that the player could still choose.
std::vector<Rect> LandAuction::FindOccupiedAreas() const {
    constexpr float Bench = 84;
    const Rect& page = pawnContainer->GetRect();
    std::vector<Rect> taken{{page.Min, {page.Max.X, page.Min.Y + Bench}}};
    const auto add = [&](const Node& node) {
        const auto onPage = [&](Vec2 corner) {
            const Vec2 at = node.GetTransform() * corner;
            return pawnContainer->FromPixels({at.X, at.Y});
        };
        taken.push_back({onPage(node.GetRect().Min), onPage(node.GetRect().Max)});
    };
    add(*scroll->content);
    add(scroll->tab->GetNode());
    for (const auto& [tenant, bidder] : bidders) {
        add(*bidder->GetNode().Find("board"));
        if (bidder->speechBubble->GetNode().IsActive()) add(bidder->speechBubble->GetNode());
    }
    for (const auto& estate : map->GetEstates()) {
        const bool isDrilled = estate->completedSpot->GetNode().IsActive();
        const Node& spot = (isDrilled ? estate->completedSpot : estate->openSpot)->GetNode();
        if (!spot.IsActive() || (auction && auction->EstateHasBid(*estate->GetEstate()))) continue;
        constexpr int CrossWeight = 3;
        for (int i = 0; i < (isDrilled ? 1 : CrossWeight); ++i) add(spot);
    }
    return taken;
}

void LandAuction::UpdateTurn() {
    const Campaign::TenantData* next = auction->Done() ? nullptr : &auction->CurrentTurnTenant();
    if (next == &Player() && !map->IsStill()) return;  // waits until the map has stopped moving before asking for a bid
    if (std::exchange(turnTenant, next) == next) return;
    for (const auto& [tenant, bidder] : bidders) bidder->SetTurn(tenant == next);
    ShowPointer(next == &Player());
    if (!next) return;
    if (next == &Player()) isHurried = false;
    const std::string name = GetTenantName(next->Name);
    status->Text = next == &Player() ? DescribeTurn() : Localization::GetString("auction_their_turn", {"tenant", name});
    if (next != &Player()) return;
    PlaySound(*this, "auction/raised");
}

// Asks the player to confirm a bid on the land that they clicked before their turn.
void LandAuction::AskForWantedEstate() {
    if (!wantedEstate || !IsPlayersTurn()) return;
    selectedEstate = std::exchange(wantedEstate, nullptr);
    AskForBid(*selectedEstate);
}

std::string LandAuction::DescribeTurn() const {
    const std::string first = FormatPrice(Data().Campaign->LandAuctionConfig.BidStart);
    if (!outbid) return Localization::GetString("auction_your_turn", {"price", first});
    return Localization::GetString("auction_outbid",
                                   {"tenant", GetTenantName(outbid->first), "price", FormatPrice(outbid->second)});
}

void LandAuction::ShowPointer(bool isShown) {
    const auto pawn = pawns.find(&Player());
    if (pawn != pawns.end()) pawn->second->pointer->SetActive(isShown);
}

// Colours one of the clock's segments for each tenant who has land.
void LandAuction::UpdateClock() {
    std::vector<Color> colors;
    int tenants = 0;
    for (const auto& [tenant, bidder] : bidders) {
        ++tenants;
        const bool hasLand = auction->Done() || auction->TenantEstate(*tenant);
        const TenantMap* look = TenantMapping::Get().Find(tenant->Name);
        if (hasLand) colors.push_back(look ? look->tenantColor : Color{});
    }
    dial->SetHolders(std::move(colors), tenants);
}

bool LandAuction::IsPlayersTurn() const {
    return auction && auction->Started() && !auction->Done() && !auction->IsAITurn() && map->IsStill();
}

// ---- The pointer

void LandAuction::UpdateHover() {
    const bool isPointing = mouseOnMap && GetApp().Input.HasPointer() && !(auction && auction->Done());
    const PixelPoint pointer = GetApp().Input.GetPointer();
    const AuctionEstate* pointed = isPointing ? FindEstate(pointer) : nullptr;
    // A pointer that rests where the scroll was isn't aimed at the land that the scroll has covered.
    if (!pointed && scroll->isOpen()) scrollPointer = pointer;
    ShowHoverText(pointed && !(pointer == scrollPointer) ? pointed->GetEstate() : nullptr);
}

// Returns the land under the pointer, or null if the pointer is outside the map.
AuctionEstate* LandAuction::FindEstate(PixelPoint pointer) const {
    const Node& view = *map->view;
    Rect free = view.GetRect();
    if (!scroll->isOpen()) free.Max.Y = GetNode().GetRect().Max.Y - view.GetPosition().Y;
    return free.Contains(view.FromPixels(pointer)) ? map->GetClosestEstate(pointer) : nullptr;
}

void LandAuction::ShowHoverText(const Campaign::Estate* estate) {
    const bool isLater = estate && IsInLaterProvince(*estate);
    const bool isGift = ShouldGiftEstates() || BonusIslandGift();
    // The question about this land already names the price.
    const bool isAsked = estate && estate == selectedEstate && confirmationPopup->GetNode().IsActive();
    const bool hasText =
        estate && !isAsked && !isGift && !estate->IsStartingEstate.value_or(false) && (isLater || IsForSale(*estate));
    const auto say = [&](const char* key, const Color& color, const Localization::Values& values = {}) {
        cursorText->Text = Localization::GetString(key, values);
        cursorText->Tint = color;
    };
    cursorText->GetNode().SetActive(hasText);
    if (!hasText) return;
    const std::string price =
        FormatPrice(auction ? auction->EstateBidPrice(*estate) : Data().Campaign->LandAuctionConfig.BidStart);
    if (isLater) {
        say("auction_estate_wrong_province", ErrorColor);
    } else if (estate->Played()) {
        say("auction_estate_already_played", ErrorColor, {"amount", DescribeOil(*map, *estate)});
    } else if (auction && !CanPay(*estate)) {
        say("auction_estate_too_expensive", ErrorColor, {"price", price});
    } else {
        say("auction_estate_open_for_bids", RefundColor, {"price", price});
    }
}

bool LandAuction::IsInLaterProvince(const Campaign::Estate& estate) const {
    return currentProvince != -1 && currentProvince < Data().Campaign->ProvinceOrder(estate.Province);
}

void LandAuction::OnMapClick(PixelPoint pointer) {
    // Before the auction, a click on the map does the same as the mayor's button.
    const bool isInvited = startButton->GetNode().IsActive() || continueButton->GetNode().IsActive();
    if (auction && !auction->Started() && !auction->Done() && helpActive == 0 && isInvited) return MayorButton();
    // A click while others bid, or during the animation at the end, speeds up the animations.
    if (auction && auction->Started() && (auction->Done() || auction->IsAITurn())) isHurried = true;
    const AuctionEstate* closest = FindEstate(pointer);
    if (!closest) return;
    ClickEstateEvent.Raise(*this, closest->GetEstate());
    ClickEstate(*closest->GetEstate());
}

// ---- The player's bid

// Handles a click on land by asking the player to confirm a bid. If this question is already open, it moves to the
// newly clicked land. Otherwise, clicks outside the player's turn are remembered until then, because rivals could
// change the price before the player answers.
void LandAuction::ClickEstate(Campaign::Estate& estate) {
    if (!auction) return;  // there is no auction for the bonus island
    const bool isAsked = confirmationPopup->GetNode().IsActive();
    if (estate.Played() || IsInLaterProvince(estate) || (isAsked && &estate == selectedEstate)) return;
    if (!isAsked && !IsPlayersTurn()) {
        if (auction->Started() && !auction->Done()) wantedEstate = &estate;
        return;
    }
    selectedEstate = &estate;
    confirmationPopup->GetNode().SetActive(false);
    if (isAsked) {
        ++confirmationPopup->yesButton->Turn;
        if (!CanPay(estate)) MovePawnToTown(Player());
    }
    if (!CanPay(estate) || Settings::LandAuctionConfirmation.IsOn()) {
        AskForBid(estate);
    } else {
        Bid(estate);
    }
}

bool LandAuction::CanPay(const Campaign::Estate& estate) const {
    const int price = auction->EstateBidPrice(estate), first = Data().Campaign->LandAuctionConfig.BidStart;
    return Player().Money() >= price && (Data().HasLoans() || price - first <= Data().ActivePlayerSpendableMoney());
}

// Asks the player to confirm the bid, or tells them that they don't have enough money.
void LandAuction::AskForBid(Campaign::Estate& estate) {
    const std::string offer = FormatPrice(auction->EstateBidPrice(estate));
    const Campaign::TenantData* holder = auction->EstateHasBid(estate);
    const std::string name = holder ? GetTenantName(holder->Name) : "";
    const bool canPay = CanPay(estate);
    confirmationPopup->yesButton->GetNode().SetActive(canPay);
    confirmationPopup->GetNode().Require<InputNavigator>().answer =
        canPay ? *confirmationPopup->yesButton : *confirmationPopup->noButton;
    confirmationPopup->SetYesText(Localization::GetString("auction_bid"));
    confirmationPopup->SetNoText(Localization::GetString(canPay ? "button_decline" : "auction_no_money_answer"));
    if (canPay) {
        confirmationPopup->SetDialogText(
            (holder ? Localization::GetString("auction_confirmation_overbid", {"tenant", name, "offer", offer})
                    : Localization::GetString("auction_confirmation", {"offer", offer})) +
            "<br>" + DescribeNeighbour(*map, Data(), estate));
        MovePawnToEstate(Player(), estate);
    } else {
        const std::string money = FormatPrice(Player().Money());
        const bool isKept = Player().Money() >= auction->EstateBidPrice(estate);
        confirmationPopup->SetDialogText(Localization::GetStringWithOptionalValues(
            isKept ? "fest_purse" : "auction_no_money", {"offer", offer, "money", money}));
    }
    confirmationPopup->GetNode().SetActive(true);
}

void LandAuction::Bid(Campaign::Estate& estate) {
    if (!auction->MakePlayerBid(estate)) return MovePawnToTown(Player());
    RecordResult();
}

// ---- Showing bids

void LandAuction::OnBidMade(const Campaign::LandAuctionBidEventArgs& bid) {
    if (auction && &bid.Tenant == &Player()) {
        earnedOverbidAchievement = earnedOverbidAchievement || bid.PreviousTenant;
        earnedBigSpender = earnedBigSpender || bid.Bid >= HighPrice;
    }
    if (&bid.Tenant == &Player()) outbid.reset();
    if (bid.PreviousTenant == &Player()) outbid = {bid.Tenant.Name, bid.Bid};
    if (isResuming) return;
    if (auction) {
        UpdateClock();
        Record(bid.Estate);
    }
    StartRoutine(AnimateBid(bid, true));
}

Routine LandAuction::AnimateBid(Campaign::LandAuctionBidEventArgs bid, bool hasSound) {
    const auto bidder = bidders.find(&bid.Tenant), loser = bidders.find(bid.PreviousTenant);
    if (bidder != bidders.end()) bidder->second->SetAuctionTexts(bid);
    if (loser != bidders.end()) loser->second->SetOutbid();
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
