#pragma once
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows all players' sealed offers for a year's shares.
class MultiplayerStocksUI : public RecapView {
public:
    GUSHMERE_MEMBERS((Engine::Child<StockBids>, tenantStocksParent), (Engine::Child<Engine::Label>, currentYearText),
                     (Engine::Child<RecapIntro>, intro), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Button>, backButton), (Engine::Child<Engine::Touchable>, skipOverlay))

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
