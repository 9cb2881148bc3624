#pragma once
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the player's money at a gaming table. The result has already been recorded; this component reveals it with
// flying coins at the right moment.
class Purse : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, money),
                     (Engine::Handle<Engine::Node>, flights),  // the coins' layer, above everything else
                     (std::string, coin, "screens/games/coin"))

    static constexpr int Coins = 12;  // the number of coins to show, whatever the amount is

    void Show(int amount);
    void Pay(int amount, Engine::Node& to);
    void Earn(int amount, Engine::Node& from);

    void Update() override;

private:
    Engine::Routine Fly(Engine::Node& from, Engine::Node& to, int worth, float delay);
    void Add(int amount);

    int held = 0;
    float shown = 0;
};

}  // namespace Gushmere::Client
