#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

struct GuyDialog;
class UICompanyScript;

// A buyer pays once for being the only one. The offer shrinks each month; both buttons go when one of them is taken.
class CompanyDealButton : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dealAmountText),
                     (std::string, offerLocalizationID, "company_deal_offer"),
                     (float, guyDistance, 13))  // from his house to where he talks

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
    GUSHMERE_MEMBERS((int, companyIndex), (Engine::Child<Engine::Node>, content), (Engine::Child<Engine::Label>, text),
                     (Engine::Child<Engine::Label>, wagons))

    void Update() override;
};

}  // namespace Gushmere::Client
