#pragma once
#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "client/screens/stocks/StockYears.hpp"

namespace Gushmere::Client {

// Where a player of an online campaign hands in his offer for the year's stocks. The letters are opened when all have
// written: the town's recap shows it.
class MultiplayerStockExchange : public StockRoom {
public:
#define MULTIPLAYER_STOCK_EXCHANGE_FIELDS(F)            \
    F(Engine::Child<StockOfferInput>, offer, {})        \
    F(Engine::Child<Engine::Label>, stockText, {})      \
    F(Engine::Child<Engine::Button>, leaveButton, {})   \
    F(Engine::Child<StockYearStrip>, years, {})         \
    F(Engine::Child<Engine::Node>, prevWinnerRoot, {})  \
    F(Engine::Child<Engine::Image>, prevWinner, {})     \
    F(Engine::Child<Engine::Image>, prevBackground, {}) \
    F(Engine::Child<Engine::Label>, prevWinnerName, {}) \
    F(Engine::Child<Engine::Label>, prevWinningOffer, {})
    GUSHMERE_FIELDS(MULTIPLAYER_STOCK_EXCHANGE_FIELDS)
#undef MULTIPLAYER_STOCK_EXCHANGE_FIELDS

    void Created() override;

private:
    bool UpdatePortrait();  // false if nobody has won anything yet
    void SubmitOffer(int bid);
    Engine::Routine Send();
};

}  // namespace Gushmere::Client
