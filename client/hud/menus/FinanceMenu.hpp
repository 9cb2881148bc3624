#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Where the player borrows: chooses an amount, sees what it will cost, and takes it in one go.
class FinanceMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dialog), (Engine::Child<Engine::Label>, displayMoneyBorrowed),
                     (Engine::Child<Engine::Label>, textInterest), (Engine::Child<Engine::Label>, textTotalLoan),
                     (Engine::Child<Engine::Button>, buttonIncreaseLoan),
                     (Engine::Child<Engine::Button>, buttonDecreaseLoan),
                     (Engine::Child<Engine::Button>, buttonLoanMoney), (Engine::Child<Engine::Button>, close))

    int PendingLoans = 0;  // units chosen and not yet borrowed

    void IncreaseMoneyToBorrow();
    void DecreaseMoneyToBorrow();
    void BorrowMoney();
    void CloseMenu();               // asks first if an amount is chosen
    double FutureInterest() const;  // a month, once it is borrowed

    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void Leave();
};

// The money in the HUD: a click opens the menu.
class FinancesButton : public GushmereButton {
public:
    void Start() override;

protected:
    void OnClick() override;
};

}  // namespace Gushmere::Client
