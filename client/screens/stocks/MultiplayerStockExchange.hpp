#pragma once
#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "client/screens/stocks/StockYears.hpp"

namespace Gushmere::Client {

// The player's sealed offer for the year's shares in an online campaign. When all players have submitted theirs, the
// town's recap shows the result.
class MultiplayerStockExchange : public StockRoom {
public:
    GUSHMERE_MEMBERS((Engine::Child<StockOfferInput>, offer), (Engine::Child<Engine::Label>, stockText),
                     (Engine::Child<Engine::Button>, leaveButton), (Engine::Child<StockYearStrip>, years),
                     (Engine::Child<Engine::Node>, prevWinnerRoot), (Engine::Child<Engine::Image>, prevWinner),
                     (Engine::Child<Engine::Image>, prevBackground), (Engine::Child<Engine::Label>, prevWinnerName),
                     (Engine::Child<Engine::Label>, prevWinningOffer))

    void Created() override;

private:
    bool UpdatePortrait();  // shows the last winner; returns false if nobody has won a share yet
    void SubmitOffer(int bid);
    Engine::Routine Send();
    int occasion = 0;
    bool isSending = false;
    bool mayHaveArrived = false;  // the offer was sent, but the server hasn't confirmed it
};

}  // namespace Gushmere::Client
