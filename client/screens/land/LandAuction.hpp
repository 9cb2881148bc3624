#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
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

// The yearly land auction on the mayor's map, with the rules of the core's auction. In the first year the land is
// handed out without an auction, and the winner of a campaign gets the bonus island. Other kinds of auctions derive
// from this class and override its virtual functions.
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
                     (std::vector<Engine::Handle<Engine::Node>>, bidderRoots),  // positions for the bidders' portraits
                     (std::string, bidderPrefab, "screens/map/bidder"),
                     // pawnRoot: the row of places in the town where the pawns wait. pawnContainer: the parent of the
                     // pawns.
                     (Engine::Child<Engine::Node>, pawnRoot), (Engine::Child<Engine::Node>, pawnContainer),
                     (std::string, pawnPrefab, "screens/map/pawn"),
                     // status: whose turn it is, and what to do
                     (float, pawnGap, 110), (Engine::Child<Engine::Label>, status), (Engine::Child<AuctionClock>, dial),
                     (Engine::Child<Engine::Node>, hammer), (Engine::Child<Engine::Node>, block),
                     (Engine::Child<Engine::ClipPlayer>, mayor), (Engine::Child<FlyingCoins>, coins),
                     (Engine::Child<Engine::Label>, cursorText), (Engine::Child<Engine::Node>, BestLandIndicator),
                     (Engine::Color, ErrorColor, {1, 0.75f, 0.65f, 1}),
                     (Engine::Color, RefundColor, {0.85f, 1, 0.75f, 1}))

    // --- The mayor's messages. The buttons that are shown afterwards determine how the player can answer.
    void MayorNotify(const std::string& text);
    void MayorButton();  // performs the next step: start, continue, return, or close the help
    void OpenScroll();   // opens the help
    // Called when the player closes the scroll. Does the same as the mayor's button, but never returns to the street.
    void HandleScrollClosed() { returnButton->GetNode().IsActive() ? scroll->Close() : MayorButton(); }
    // The open help. 0: none, 1: leads into the auction, 4: about diamonds, 9: opened by the player.
    int helpActive = 0;

    // --- The map
    Base::Event<LandAuction, Campaign::Estate*> ClickEstateEvent;
    void OnBidMade(const Campaign::LandAuctionBidEventArgs& bid);
    void MovePawnToEstate(const Campaign::TenantData& tenant, const Campaign::Estate& estate);
    void MovePawnToTown(const Campaign::TenantData& tenant);
    std::map<const Campaign::TenantData*, Engine::Handle<Pawn>> pawns;

    void CloseAuction() { Close(); }
    void Leave() override;
    std::string_view GetTune() const override { return "music/going_once"; }

    void Created() override;
    void Start() override;
    void Update() override;

protected:
    // --- The kind of auction; here the tenants bid in turns
    virtual void Begin();                              // called when all tenants have been introduced
    virtual void Proceed();                            // continues the auction after the mayor's message
    virtual std::vector<const char*> GetHelp() const;  // returns the text keys of the help pages
    virtual bool IsForSale(const Campaign::Estate&) const { return true; }
    virtual void ClickEstate(Campaign::Estate& estate);
    void Narrate(const std::string& key, Engine::Button& answer);
    void ShowHelp(size_t page);
    // Returns the key of the help text about the map. The usual text explains the dark areas, which some maps don't
    // have.
    const char* DescribeMap() const { return hasStains ? "help_auction2" : "help_auction2_even"; }

private:
    // --- The course of the meeting (LandAuction.cpp)
    bool ShouldGiftEstates() const;
    bool BonusIslandGift() const { return Town()->HasWon() && !Data().BonusIslandPlayed; }
    void ShowMeeting();
    void CreateAuction();
    bool ResumeAuction();  // continues an interrupted auction; returns false if there are no bids yet
    void Record(const Campaign::Estate& estate);
    void NarrateStage(const std::string& stage, Engine::Button& answer);
    void HideButtons();
    bool Explain();  // returns false if there is nothing new to explain
    void GiveLand();
    void GiveIsland();
    Engine::Routine IntroduceTenants();
    void AddBidder(const Campaign::TenantData& tenant);
    void RecordResult();
    void OnAuctionEnded();
    Engine::Routine CloseBidding();
    Engine::Routine StrikeHammer();
    void CollectMoney();
    // Returns whether some land has diamonds, and a shop sells what is needed to collect them.
    bool HasDiamondsToFetch() const;

    // --- Bids on the map (LandAuctionMap.cpp)
    void PlaceEstates();
    void AddPawn(const Campaign::TenantData& tenant);
    void OnMapClick(Engine::PixelPoint pointer);
    // Returns whether the estate's province isn't open yet.
    bool IsInLaterProvince(const Campaign::Estate& estate) const;
    bool CanPay(const Campaign::Estate& estate) const;
    void AskForBid(Campaign::Estate& estate);
    void Bid(Campaign::Estate& estate);
    void MakeRoomForScroll();
    void UpdateHover();
    std::string DescribeTurn() const;  // returns a request to bid, or a message that the player was outbid
    AuctionEstate* FindEstate(Engine::PixelPoint pointer) const;  // returns the land near this position, or null
    void ShowHoverText(const Campaign::Estate* estate);
    void UpdateTurn();
    void AskForWantedEstate();
    void UpdateClock();
    void ShowPointer(bool isShown);
    std::vector<Engine::Rect> FindOccupiedAreas() const;
    Engine::Routine AnimateBid(Campaign::LandAuctionBidEventArgs bid, bool hasSound);
    bool IsPlayersTurn() const;

    std::unique_ptr<Campaign::ILandAuction> auction;
    std::map<const Campaign::TenantData*, Engine::Handle<Bidder>> bidders;
    std::map<const Campaign::TenantData*, Engine::Handle<Engine::Node>> places;  // where each tenant waits in the town
    Engine::Handle<AuctionEstate> bonusIsland;
    Campaign::Estate islandEstate;
    int currentProvince = -1;
    bool introducedTenants = true, introducingTenants = false;
    const Campaign::TenantData* turnTenant = nullptr;
    bool isResuming = false, isSettled = false, isHurried = false, mouseOnMap = false, hasStains = false;
    Engine::PixelPoint scrollPointer;  // where the pointer last was while the open scroll covered the map there
    bool earnedOverbidAchievement = false, earnedBigSpender = false;
    size_t helpPage = 0;
    // The mayor's message that still needs an answer, and its button. It appears again after the help.
    std::pair<std::string, Engine::Button*> question;
    Campaign::Estate* selectedEstate = nullptr;
    // The land that the player clicked before it was their turn. When their turn comes, the game asks whether to bid on
    // it.
    Campaign::Estate* wantedEstate = nullptr;
    // The rival's name and price when the player was outbid, until their next bid.
    std::optional<std::pair<std::string, int>> outbid;
    Engine::Vec2 viewPosition, viewSize;
};

}  // namespace Gushmere::Client
