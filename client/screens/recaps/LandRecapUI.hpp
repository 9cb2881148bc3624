#pragma once
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/screens/map/Pawn.hpp"
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/RecapOffers.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows the auction of the next year's land: each bid in order or, if the bids weren't recorded, the final
// distribution, beginning with the lowest price.
class LandRecapUI : public RecapView {
public:
    // `pawnRoot` is the place where the pawns start.
    GUSHMERE_MEMBERS((Engine::Child<ProvinceMap>, map), (Engine::Child<Engine::Node>, pawnRoot),
                     (Engine::Child<Engine::Node>, pawnContainer), (std::string, pawnPrefab, "screens/map/pawn"),
                     (float, pawnGap, 150), (Engine::Child<Engine::Label>, currentYearText),
                     (Engine::Child<RecapOffers>, ownOffers), (Engine::Child<RecapIntro>, intro),
                     (Engine::Child<Engine::Button>, continueRecapButton), (Engine::Child<Engine::Label>, continueText),
                     (Engine::Child<Engine::Button>, backRecapButton), (Engine::Child<Engine::Touchable>, skipOverlay),
                     (float, recapInitialDelay, 1), (float, recapTurndelay, 1), (float, longestCourse, 25),
                     (float, skipRecapMultiplier, 0.1f))  // a factor for all delays after the player has pressed skip

    void ShowRecap(const RecapOrder& order) override;
    void Created() override;

private:
    struct Purchase {
        Engine::Handle<Pawn> Buyer;
        Engine::Handle<AuctionEstate> Land;
        int Price;
    };
    struct Seat {
        int PlayerID;
        Engine::Handle<Pawn> Buyer;
        Engine::Handle<Engine::Node> Start;
    };
    void Place(const RecapOrder& order);
    void ShowOwnOffers(const Multiplayer::Models::PlayerRecap& own);
    void ReadCourse(const Multiplayer::Models::OccasionRecap& recap);
    AuctionEstate* FindLand(int index);
    Engine::Routine PlayCourse();
    Engine::Routine PlayRecap(std::string province);
    void Take(const Purchase& purchase);
    void SkipRecap();
    float RecapSpeedMultiplier() const { return RecapSkipped ? skipRecapMultiplier : 1; }
    bool IsStill() const { return RecapSkipped || map->IsStill(); }  // whether the next bid can be shown
    void Finish();
    std::vector<Seat> seats;
    bool RecapSkipped = false;
    Engine::Handle<Pawn> player;      // null if the player was knocked out
    std::vector<Purchase> purchases;  // sorted by price in ascending order
    std::vector<Purchase> course;     // all bids, in the order in which they are shown
};

}  // namespace Gushmere::Client
