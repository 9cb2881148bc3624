#pragma once
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The level's bank: the player chooses an amount, sees its interest, and confirms.
class FinanceMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dialog), (Engine::Child<MoneyCounterDisplay>, displayMoneyBorrowed),
                     (Engine::Child<Engine::Label>, textInterest), (Engine::Child<Engine::Label>, textTotalLoan),
                     (Engine::Child<Engine::Button>, buttonIncreaseLoan),
                     (Engine::Child<Engine::Button>, buttonDecreaseLoan),
                     (Engine::Child<Engine::Button>, buttonLoanMoney), (Engine::Child<Engine::Button>, close))

    int PendingLoans = 0;  // chosen but not confirmed yet

    void IncreaseMoneyToBorrow();
    void DecreaseMoneyToBorrow();
    void BorrowMoney();
    void CloseMenu();               // asks for confirmation if an amount was chosen
    double FutureInterest() const;  // the monthly interest if the chosen amount is borrowed

    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void Leave();
};

}  // namespace Gushmere::Client
