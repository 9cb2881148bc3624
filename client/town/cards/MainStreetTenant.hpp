#pragma once
#include "core/campaign/TenantData.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// One tenant's card: who he is and what he has. Money runs to its new amount.
class MainStreetTenant : public Engine::Component {
public:
#define MAIN_STREET_TENANT_FIELDS(F)                \
    F(Engine::Child<Engine::Image>, backGround, {}) \
    F(Engine::Child<Engine::Image>, frameImage, {}) \
    F(Engine::Child<Engine::Label>, nameText, {})   \
    F(Engine::Child<Engine::Label>, money, {})      \
    F(Engine::Child<Engine::Label>, stocks, {})     \
    F(Engine::Child<Engine::Node>, stockRoot, {})
    GUSHMERE_FIELDS(MAIN_STREET_TENANT_FIELDS)
#undef MAIN_STREET_TENANT_FIELDS

    static constexpr float MONEY_LERP_DURATION = 1.5f, MONEY_LERP_POW = 0.3f;

    void Setup(int index);
    void TakeAlong(int amount) { taken = amount; }
    void Update() override;

private:
    const Campaign::TenantData& GetTenant() const;
    int tenant = 0, taken = 0;
    float displayedMoney = 0, lastDisplayedMoney = 0, targetMoney = 0;
    double lastMoneyChange = 0;
};

}  // namespace Gushmere::Client
