#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/foundation/popups/ConfirmationPopup.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/screens/FlyingCoins.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/screens/land/AuctionClock.hpp"
#include "client/screens/map/Bidder.hpp"
#include "client/screens/map/Pawn.hpp"
#include "client/screens/map/ProvinceMap.hpp"
#include "core/campaign/LandAuction.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Once a year the tenants meet over the mayor's map and divide the land of a province between them. The first year he
// hands it out, and who has won the campaign gets an island. The rules are those of the core's auction. Where land is
// sold in another way, a screen derived from this one has no such auction, and says what is its own.
class LandAuction : public TownScreen {
public:
    static constexpr float ENDDELAY = 1;

    GUSHMERE_MEMBERS((Engine::Child<ProvinceMap>, map), (Engine::Child<Engine::Touchable>, mapRect),
                     (Engine::Child<AuctionScroll>, scroll), (Engine::Child<Engine::Button>, startButton),
                     (Engine::Child<Engine::Button>, continueButton), (Engine::Child<Engine::Button>, returnButton),
                     (Engine::Child<Engine::Button>, prevButton), (Engine::Child<Engine::Button>, nextButton),
                     (Engine::Child<Engine::Button>, leaveButton), (Engine::Child<Engine::Button>, pauseButton),
                     (Engine::Child<GuyPanel>, guyPanel), (Engine::Child<ConfirmationPopup>, confirmationPopup),
                     (Engine::Child<Engine::Node>, confirmationPanel),
                     (std::vector<Engine::Handle<Engine::Node>>, bidderRoots),  // taken in turns
                     (std::string, bidderPrefab, "screens/map/bidder"),
                     (Engine::Child<Engine::Node>, pawnRoot),  // the town, where pawns wait in a row
                     (Engine::Child<Engine::Node>, pawnContainer), (std::string, pawnPrefab, "screens/map/pawn"),
                     (float, pawnGap, 110), (Engine::Child<Engine::Label>, status),  // who is to do what
                     (Engine::Child<AuctionClock>, dial), (Engine::Child<Engine::Node>, hammer),
                     (Engine::Child<Engine::Node>, block), (Engine::Child<Engine::ClipPlayer>, mayor),
                     (Engine::Child<FlyingCoins>, coins), (Engine::Child<Engine::Label>, cursorText),
                     (float, CursorTextDistance, 58),  // from the land that it tells of
                     (Engine::Child<Engine::Node>, BestLandIndicator),
                     (Engine::Color, ErrorColor, {1, 0.75f, 0.65f, 1}),
                     (Engine::Color, RefundColor, {0.85f, 1, 0.75f, 1}))

    // --- The mayor speaks; what the player answers is up to the buttons shown afterwards.
    void MayorNotify(const std::string& text);
    void MayorButton();  // on with it: start, continue, return, or his help rolled up
    void OpenScroll();   // his help
    void RollUp();
    int helpActive = 0;  // 0 none, 1 and 2 help before the auction, 4 about diamonds, 9 asked for

    // --- On the map
    Base::Event<LandAuction, Campaign::Estate*> ClickEstateEvent;
    void OnBidMade(const Campaign::LandAuctionBidEventArgs& bid);
    void MovePawnToEstate(const Campaign::TenantData& tenant, const Campaign::Estate& estate);
    void MovePawnToTown(const Campaign::TenantData& tenant);
    std::map<const Campaign::TenantData*, Engine::Handle<Pawn>> pawns;

    void CloseAuction();
    void Leave() override;
    std::string_view GetTune() const override { return "music/going_once"; }

    void Created() override;
    void Start() override;
    void Update() override;

protected:
    // --- How land is sold: here, all bid in turns
    virtual void Begin();                              // everybody is there
    virtual void Proceed();                            // the mayor has been heard
    virtual std::vector<const char*> GetHelp() const;  // his pages
    virtual bool IsForSale(const Campaign::Estate&) const { return true; }
    virtual void ClickEstate(Campaign::Estate& estate);
    void Narrate(const std::string& key, Engine::Button& answer);
    void ShowHelp(size_t page);
    const char* TellOfMap() const;

private:
    // --- The course of the meeting (LandAuction.cpp)
    bool ShouldGiftEstates() const;
    bool BonusIslandGift() const;
    void ShowMeeting();
    void CreateAuction();
    bool GoOn();  // where the player left; false if nobody has bid yet
    void Record(const Campaign::Estate& estate);
    void AnswerByKey();
    void NarrateOfCampaign(const std::string& stage, Engine::Button& answer);
    void HideButtons();
    bool Explain();  // what the player may not know; false if there is nothing new
    void GiveLand();
    void GiveIsland();
    Engine::Routine IntroduceTenants();
    void AddBidder(const Campaign::TenantData& tenant);
    void Settle();
    void OnAuctionEnded();
    Engine::Routine CloseBidding();
    Engine::Routine StrikeHammer();
    void CollectMoney();
    bool HasDiamondsToFetch() const;  // there is land with some, and somebody sells what brings them up

    // --- Bids on the map (LandAuctionMap.cpp)
    void PlaceEstates();
    void AddPawn(const Campaign::TenantData& tenant);
    void OnMapClick(Engine::PixelPoint pointer);
    bool CanPay(const Campaign::Estate& estate) const;
    void AskForBid(Campaign::Estate& estate);
    void Bid(Campaign::Estate& estate);
    void MakeRoomForScroll();
    void UpdateHover();
    std::string TellTurn() const;                                     // the player's
    AuctionEstate* FindLandOfPawn(Engine::PixelPoint pointer) const;  // null if no figure stands there
    AuctionEstate* FindEstate(Engine::PixelPoint pointer) const;      // null if none is meant
    void ShowHoverText(const Campaign::Estate* estate, bool isPointed = true);
    void PlaceHoverText(const AuctionEstate& marker);
    void UpdateTurn();
    void UpdateClock();
    void ShowPointer(bool isShown);
    void SortPawns();
    void SpreadPawns();
    std::vector<Engine::Rect> FindTaken() const;
    void SpreadOffers();
    Engine::Routine AnimateBid(Campaign::LandAuctionBidEventArgs bid, bool hasSound);
    bool IsPlayersTurn() const;

    std::unique_ptr<Campaign::ILandAuction> auction;
    std::map<const Campaign::TenantData*, Engine::Handle<Bidder>> bidders;
    std::map<const Campaign::TenantData*, Engine::Handle<Engine::Node>> places;  // in the town
    Engine::Handle<AuctionEstate> bonusIsland;
    Campaign::Estate islandEstate;
    int currentProvince = -1;
    bool introducedTenants = true, introducingTenants = false;
    const Campaign::TenantData* turnTenant = nullptr;
    bool isTakingUp = false, isSettled = false, isHurried = false, mouseOnMap = false, hasStains = false;
    bool earnedOverbidAchievement = false, earnedBigSpender = false;
    size_t helpPage = 0;
    double spokenAt = 0;
    Campaign::Estate* selectedEstate = nullptr;
    const Campaign::Estate* lostEstate = nullptr;     // where the player was outbid, until he bids again
    const Campaign::TenantData* outbidder = nullptr;  // the rival who took it, and may have lost it since
    Engine::Vec2 viewPosition, viewSize;
};

}  // namespace Gushmere::Client
