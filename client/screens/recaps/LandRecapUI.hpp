#pragma once
#include <vector>

#include "client/screens/map/Pawn.hpp"
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Who got which land for the next year, and what he paid: the cheapest first.
class LandRecapUI : public RecapView {
public:
    GUSHMERE_MEMBERS((Engine::Child<ProvinceMap>, map), (Engine::Child<Engine::Node>, pawnRoot),  // where they start
                     (Engine::Child<Engine::Node>, pawnContainer), (std::string, pawnPrefab, "screens/map/pawn"),
                     (float, pawnGap, 150), (Engine::Child<Engine::Label>, currentYearText),
                     (Engine::Child<RecapIntro>, intro), (Engine::Child<Engine::Button>, continueRecapButton),
                     (Engine::Child<Engine::Button>, backRecapButton), (Engine::Child<Engine::Touchable>, skipOverlay),
                     (float, recapTurndelay, 0.5f))

    void ShowRecap(const RecapOrder& order) override;
    void Created() override;

private:
    struct Purchase {
        Engine::Handle<Pawn> Buyer;
        Engine::Handle<AuctionEstate> Land;
        int Price;
    };
    void Place(const RecapOrder& order);
    Engine::Routine PlayRecap(std::string province);
    void Take(const Purchase& purchase);
    void SkipRecap();
    void Finish();
    std::vector<Purchase> purchases;  // the cheapest first
};

}  // namespace Gushmere::Client
