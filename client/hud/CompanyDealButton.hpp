#pragma once
#include "client/hud/UICompanyScript.hpp"

namespace Gushmere::Client {

struct GuyDialog;

// Offers a contract: a buyer pays once for the exclusive right to buy. The amount decreases each month. When one
// buyer's offer is accepted, both buttons disappear.
class CompanyDealButton : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dealAmountText),
                     (std::string, offerLocalizationID, "company_deal_offer"),
                     // The distance between the buyer's house and the place where the buyer stands while talking.
                     (float, guyDistance, 13))

    void Start() override;
    void OnDealButtonPressed();
    void Destroyed() override;

private:
    UICompanyScript& GetHouse() const { return *GetNode().GetInParents<UICompanyScript>(); }
    bool IsOffer(const GuyDialog& said) const;
    std::string GetOffer() const;
    void ShowDeal();
    void SetCalled(bool isComing);
    bool isCalled = false;  // whether the buyer is on the way to explain the offer
};

}  // namespace Gushmere::Client
