#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/screens/map/AuctionEstate.hpp"
#include "client/screens/map/Pawn.hpp"
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "core/multiplayer/OccasionRecap.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

// The player's own list of bids, beside the replayed auction. Entries that were outbid are crossed out, and the land
// that the player got is ticked.
class RecapOffers : public Component {
public:
    GUSHMERE_MEMBERS((Child<Node>, offerContainer), (std::string, offerPrefab, "screens/recaps/own_offer"),
                     (float, lostOpacity, 0.45f))

    void Created() override { GetNode().SetActive(false); }  // hidden until the first offer is added

    // Adds a bid; must be called in the order of priority.
    void Add(AuctionEstate& land, int offer) {
        GetNode().SetActive(true);
        Node& row = offerContainer->AddTemplate(offerPrefab);
        lines.push_back({land, offer, row});
        const int priority = static_cast<int>(lines.size());
        row.Find<Label>("priority")->Text = std::to_string(priority);
        row.Find<Label>("offer")->Text = FormatPrice(offer);
        land.ShowPriority(priority);
    }

    // Records a bid of the auction; must be called once for each bid.
    void Note(const AuctionEstate& land, int price, bool isOwn) {
        for (const Line& line : lines) {
            if (&*line.Land == &land && !isOwn && price >= line.Offer) Mark(line, "lost");
        }
    }

    void MarkResults(const AuctionEstate* bought) {
        for (const Line& line : lines) Mark(line, &*line.Land == bought ? "won" : "lost");
    }

private:
    struct Line {
        Handle<AuctionEstate> Land;
        int Offer;
        Handle<Node> Row;
    };

    void Mark(const Line& line, const char* mark) {
        for (const char* one : {"won", "lost"}) line.Row->Find(one)->SetActive(std::string_view(one) == mark);
        const float opacity = std::string_view(mark) == "lost" ? lostOpacity : 1;
        for (const char* one : {"badge", "offer"}) line.Row->Find(one)->SetOpacity(opacity);
    }

    std::vector<Line> lines;
};
ENGINE_COMPONENT(RecapOffers);

// Shows the auction of the next year's land: each bid in order or, if the bids weren't recorded, the final
// distribution, beginning with the lowest price.
class LandRecapUI : public RecapView {
public:
    // `pawnRoot` is the place where the pawns start.
    GUSHMERE_MEMBERS((Child<ProvinceMap>, map), (Child<Node>, pawnRoot), (Child<Node>, pawnContainer),
                     (std::string, pawnPrefab, "screens/map/pawn"), (float, pawnGap, 150),
                     (Child<Label>, currentYearText), (Child<RecapOffers>, ownOffers), (Child<RecapIntro>, intro),
                     (Child<Button>, continueRecapButton), (Child<Label>, continueText),
                     (Child<Button>, backRecapButton), (Child<Touchable>, skipOverlay), (float, recapInitialDelay, 1),
                     (float, recapTurndelay, 1), (float, longestCourse, 25),
                     (float, skipRecapMultiplier, 0.1f))  // a factor for all delays after the player has pressed skip

    void ShowRecap(const RecapOrder& order) override {
        Base::Log("LandRecapUI").Info("Init land auction recap for occasion {}", order.Occasion);
        const Campaign::CampaignData& data = *CampaignManager::Instance()->CampaignData();
        const std::string year = FormatYear(order.Occasion + 1);  // the auction is at the end of the year before
        currentYearText->Text = Localization::GetString("recap_year", {"year", year});
        continueText->Text =
            Localization::GetString(WereSharesSold(order.Occasion) ? "recap_next_stocks" : "stockauction_return");
        intro->StartIntro(Localization::GetString("recap_intro_land_1", {"year", year}));
        Place(order);
        StartRoutine(PlayRecap(data.Campaign->GetProvince(order.Occasion + 1)));
    }

    void Created() override {
        continueRecapButton->GetNode().SetActive(false);
        backRecapButton->GetNode().SetActive(false);
        Listen(continueRecapButton->Clicked, [this] { Turn(Way::Next); });
        Listen(backRecapButton->Clicked, [this] { Turn(Way::Back); });
        Listen(skipOverlay->Clicked, &LandRecapUI::SkipRecap);
    }

    void Update() override {
        std::vector<Handle<Pawn>> pawns;
        for (const Seat& seat : seats) pawns.push_back(seat.Buyer);
        ArrangePawns(pawns);
    }

private:
    struct Purchase {
        Handle<Pawn> Buyer;
        Handle<AuctionEstate> Land;
        int Price;
    };
    struct Seat {
        int PlayerID;
        Handle<Pawn> Buyer;
        Handle<Node> Start;
    };

    void Place(const RecapOrder& order) {
        Campaign::CampaignData& data = *CampaignManager::Instance()->CampaignData();
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        map->Show(data, data.Campaign->GetAreaIndex(order.Occasion + 1));
        for (const auto& land : map->GetEstates()) {  // the land of this year's levels has its owner's colour
            const bool isNew = land->GetEstate()->Occasion == order.Occasion;
            const TenantMap* owner = isNew ? TenantMapping::Get().Find(land->GetEstate()->TenantName) : nullptr;
            if (owner) land->SetOwner(*owner);
        }
        const auto* recap = online.FindRecap(order.Occasion);
        const auto players = online.GetPlayersOfRecap(order.Occasion);
        for (size_t i = 0; recap && i < players.size(); ++i) {
            const auto* own = recap->FindPlayer(players[i].PlayerID);
            const auto tenant = std::ranges::find(data.Tenants, players[i].TenantName, &Campaign::TenantData::Name);
            if (!own || tenant == data.Tenants.end()) continue;
            Node& start = pawnRoot->AddChild(tenant->Name);
            start.SetPosition({(static_cast<float>(i) - static_cast<float>(players.size() - 1) / 2) * pawnGap, 0});
            auto& pawn = pawnContainer->AddTemplate<Pawn>(pawnPrefab);
            pawn.SetImage(*tenant);
            FollowName(pawn, players[i], *pawn.tenantName);
            FollowPortrait(pawn, players[i].UserID, [&pawn](const Cosmetic& worn) { pawn.figure->SetName(worn.pawn); });
            pawn.HideLabels();
            pawn.StandOn(start);
            seats.push_back({own->PlayerID, pawn, start});
            AuctionEstate* land = FindLand(own->BoughtEstateIndex);
            if (land) purchases.push_back({pawn, *land, own->WinningLandAuctionBid});
            if (players[i].UserID != MultiplayerManager::Instance()->Session.UserID) continue;
            player = pawn;
            ShowOwnOffers(*own);
        }
        std::ranges::stable_sort(purchases, {}, &Purchase::Price);
        if (recap) ReadCourse(*recap);
    }

    void ShowOwnOffers(const Multiplayer::Models::PlayerRecap& own) {
        auto offers = own.LandAuctionOffers;
        std::ranges::sort(offers, {}, [](const auto& one) { return std::pair(-one.Offer, one.Priority); });
        for (const auto& one : offers) {
            if (AuctionEstate* land = FindLand(one.EstateIndex)) ownOffers->Add(*land, one.Offer);
        }
    }

    void ReadCourse(const Multiplayer::Models::OccasionRecap& recap) {
        for (const auto& bid : recap.LandAuctionCourse.Value) {
            const auto seat = std::ranges::find(seats, bid.CampaignPlayerID, &Seat::PlayerID);
            AuctionEstate* land = FindLand(bid.EstateIndex);
            if (land && seat != seats.end()) course.push_back({seat->Buyer, *land, bid.Offer});
        }
    }

    // Returns the marker of the land with this index and shows it as free. Returns null if the land isn't on the map.
    AuctionEstate* FindLand(int index) {
        const auto& estates = CampaignManager::Instance()->CampaignData()->Estates;
        if (index < 0 || index >= static_cast<int>(estates.size())) return nullptr;
        AuctionEstate* land = map->Find(estates[static_cast<size_t>(index)]);
        if (!land) return nullptr;
        land->openSpot->GetNode().SetActive(true);
        land->completedSpot->GetNode().SetActive(false);
        return land;
    }

    // Replays the auction on the map. Pawns who are outbid return to the town. Long auctions are played faster.
    Routine PlayCourse() {
        const float pace = std::min(recapTurndelay, longestCourse / static_cast<float>(course.size()));
        std::vector<Purchase> standing;
        for (const Purchase& bid : course) {
            const auto before = std::ranges::find(standing, bid.Land, &Purchase::Land);
            if (before != standing.end()) {
                const auto loser = std::ranges::find(seats, before->Buyer, &Seat::Buyer);
                if (!(loser->Buyer == bid.Buyer)) {
                    loser->Buyer->HideLabels();
                    loser->Buyer->SetBidMoney(0);
                    loser->Buyer->Move(*map, *loser->Start);
                }
                standing.erase(before);
            }
            std::erase_if(standing, [&](const Purchase& one) { return one.Buyer == bid.Buyer; });
            standing.push_back(bid);
            Take(bid);
            ownOffers->Note(*bid.Land, bid.Price, bid.Buyer == player);
            bid.Buyer->Move(*map, bid.Land->GetNode());
            SoundBid();
            co_await Seconds{pace * RecapSpeedMultiplier()};
        }
        co_await Until{[this] { return IsStill(); }};
    }

    Routine PlayRecap(std::string province) {
        map->ZoomToProvince(province);
        co_await Until{[this] { return !intro->IsAnimating() && IsStill(); }};
        co_await Seconds{recapInitialDelay * RecapSpeedMultiplier()};
        if (!course.empty()) {
            Routine bids = PlayCourse();
            co_await bids;
        }
        for (const Purchase& purchase : purchases) {
            Take(purchase);
            if (!course.empty()) {
                purchase.Buyer->StandOn(purchase.Land->GetNode());
                purchase.Buyer->Play("wave");
                continue;
            }
            purchase.Buyer->Move(*map, purchase.Land->GetNode(), "wave");
            SoundBid();
            co_await Until{[this] { return IsStill(); }};
            co_await Seconds{recapTurndelay * RecapSpeedMultiplier()};
        }
        PlaySound(*this, "auction/closed");
        Finish();
    }

    // Bids follow each other so quickly in a skipped auction that they must be quieter.
    void SoundBid() { PlaySound(*this, "auction/bid", {.Volume = RecapSkipped ? 0.35f : 1.f}); }

    void Take(const Purchase& purchase) {
        const auto& steps = CampaignManager::Instance()->Campaign()->LandAuctionConfig.BidIncrements;
        purchase.Buyer->SetBidMoney(purchase.Price / steps.front());
        if (purchase.Price > 0) purchase.Buyer->SetOffer(purchase.Price);
    }

    // Shows the rest of the auction much faster.
    void SkipRecap() {
        RecapSkipped = true;
        intro->Stop();
    }

    float RecapSpeedMultiplier() const { return RecapSkipped ? skipRecapMultiplier : 1; }
    bool IsStill() const { return RecapSkipped || map->IsStill(); }  // whether the next bid can be shown

    void Finish() {
        skipOverlay->GetNode().SetActive(false);
        continueRecapButton->GetNode().SetActive(true);
        backRecapButton->GetNode().SetActive(true);
        const auto own = std::ranges::find(purchases, player, &Purchase::Buyer);
        ownOffers->MarkResults(own == purchases.end() ? nullptr : &*own->Land);
    }

    std::vector<Seat> seats;
    bool RecapSkipped = false;
    Handle<Pawn> player;              // null if the player was knocked out
    std::vector<Purchase> purchases;  // sorted by price in ascending order
    std::vector<Purchase> course;     // all bids, in the order in which they are shown
};
ENGINE_COMPONENT(LandRecapUI);

}  // namespace Gushmere::Client
