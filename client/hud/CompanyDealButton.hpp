#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

struct GuyDialog;
class UICompanyScript;

// A buyer pays once for being the only one. The offer shrinks each month; both buttons go when one of them is taken.
class CompanyDealButton : public LevelComponent {
public:
#define COMPANY_DEAL_BUTTON_FIELDS(F)                         \
    F(Engine::Child<Engine::Label>, dealAmountText, {})       \
    F(std::string, offerLocalizationID, "company_deal_offer") \
    F(float, guyDistance, 13) /* from his house to where he talks */
    GUSHMERE_FIELDS(COMPANY_DEAL_BUTTON_FIELDS)
#undef COMPANY_DEAL_BUTTON_FIELDS

    void Start() override;
    void OnDealButtonPressed();
    void Destroyed() override;

private:
    UICompanyScript& GetHouse() const;
    bool IsOffer(const GuyDialog& said) const;
    std::string GetOffer() const;
    void ShowDeal();
};

// Beside the surface's prices, these stay in sight when the player looks far below.
class CompanyHudPrice : public LevelComponent {
public:
#define COMPANY_HUD_PRICE_FIELDS(F)             \
    F(int, companyIndex, 0)                     \
    F(Engine::Child<Engine::Node>, content, {}) \
    F(Engine::Child<Engine::Label>, text, {})   \
    F(Engine::Child<Engine::Label>, wagons, {})
    GUSHMERE_FIELDS(COMPANY_HUD_PRICE_FIELDS)
#undef COMPANY_HUD_PRICE_FIELDS

    void Update() override;
};

}  // namespace Gushmere::Client
