#pragma once
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The player's money at a gaming table. It was booked long ago: here it is seen to fly, coin by coin, once the player
// may know.
class Purse : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, money),
                     (Engine::Handle<Engine::Node>, flights),  // coins fly there, over all else
                     (std::string, coin, "screens/games/coin"))

    static constexpr int Coins = 12;  // whatever the sum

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
