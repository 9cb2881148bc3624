#pragma once
#include "core/campaign/TenantData.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Somebody's face on the rim of the clock, where the price is what he has in his purse. From there on he can buy.
class StockExchangeToken : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, iconImage),
                     (Engine::Child<Engine::Node>, tip),  // points at the clock
                     (Engine::Child<Engine::Node>, face), (float, enlargementFactor, 1.35f))

    void Setup(const Campaign::TenantData& tenant);
    int GetMoney() const { return money; }  // when the auction opened
    void Place(Engine::Vec2 position, float angle);
    bool Enlarge();  // once; answers whether it was now
    void Update() override;

private:
    int money = 0;
    bool isEnlarged = false;
    float grown = 0;  // 0 to 1
};

}  // namespace Gushmere::Client
