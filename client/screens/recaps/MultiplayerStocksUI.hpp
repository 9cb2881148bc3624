#pragma once
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// What everybody has bid for a year's stocks: all letters are opened at once.
class MultiplayerStocksUI : public RecapView {
public:
#define MULTIPLAYER_STOCKS_FIELDS(F)                     \
    F(Engine::Child<StockBids>, tenantStocksParent, {})  \
    F(Engine::Child<Engine::Label>, currentYearText, {}) \
    F(Engine::Child<RecapIntro>, intro, {})              \
    F(Engine::Child<Engine::Button>, closeButton, {})    \
    F(Engine::Child<Engine::Button>, backButton, {})     \
    F(Engine::Child<Engine::Touchable>, skipOverlay, {})
    GUSHMERE_FIELDS(MULTIPLAYER_STOCKS_FIELDS)
#undef MULTIPLAYER_STOCKS_FIELDS

    void ShowRecap(const RecapOrder& order) override;
    void SkipRecap();
    void Created() override;
    void Update() override;

private:
    void AddRows(int occasion);
    void Finish(bool isEndgame);
    bool hasWon = false;
};

}  // namespace Gushmere::Client
