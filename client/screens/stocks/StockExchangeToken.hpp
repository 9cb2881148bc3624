#pragma once
#include "core/campaign/TenantData.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// A tenant's portrait at the edge of the auction clock. It marks the highest price that the tenant can afford.
class StockExchangeToken : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, iconImage),
                     (Engine::Child<Engine::Node>, tip),  // the portrait's metal tip, which points at the auction clock
                     (Engine::Child<Engine::Node>, face), (float, enlargementFactor, 1.35f))

    void Setup(const Campaign::TenantData& tenant);
    int GetMoney() const { return money; }  // the money at the beginning of the auction
    void Place(Engine::Vec2 position, float angle);
    bool Enlarge();  // enlarges the portrait once; returns false if it was already enlarged
    void Update() override;

private:
    int money = 0;
    bool isEnlarged = false;
    float grown = 0;  // the progress of the enlargement, from 0 to 1
};

}  // namespace Gushmere::Client
