#pragma once
#include "client/screens/FlyingCoins.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the player's money at a gaming table. The result has already been recorded; this component reveals it with
// flying coins at the right moment.
class Purse : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, money),
                     (Engine::Handle<FlyingCoins>, flights))  // the coins' layer, above everything else

    static constexpr int Coins = 12;  // the number of coins to show, whatever the amount is

    void Show(int amount);
    void Pay(int amount, const Engine::Node& to);
    void Earn(int amount, const Engine::Node& from);

    void Created() override;
    void Update() override;

private:
    int held = 0, awaited = 0;  // `awaited` is still flying towards the purse
    float shown = 0;
};

}  // namespace Gushmere::Client
