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
#define LAND_RECAP_FIELDS(F)                                            \
    F(Engine::Child<ProvinceMap>, map, {})                              \
    F(Engine::Child<Engine::Node>, pawnRoot, {}) /* where they start */ \
    F(Engine::Child<Engine::Node>, pawnContainer, {})                   \
    F(std::string, pawnPrefab, "screens/map/pawn")                      \
    F(float, pawnGap, 150)                                              \
    F(Engine::Child<Engine::Label>, currentYearText, {})                \
    F(Engine::Child<RecapIntro>, intro, {})                             \
    F(Engine::Child<Engine::Button>, continueRecapButton, {})           \
    F(Engine::Child<Engine::Button>, backRecapButton, {})               \
    F(Engine::Child<Engine::Touchable>, skipOverlay, {})                \
    F(float, recapTurndelay, 0.5f)
    GUSHMERE_FIELDS(LAND_RECAP_FIELDS)
#undef LAND_RECAP_FIELDS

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
