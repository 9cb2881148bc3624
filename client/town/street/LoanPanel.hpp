#pragma once
#include <functional>

#include "client/campaign/TownState.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Lets the player take and repay loans in whole units. Changes take effect when they are confirmed.
class LoanPanel : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, plus), (Engine::Child<Engine::Button>, minus),
                     (Engine::Child<MoneyCounterDisplay>, counter), (Engine::Child<Engine::Label>, interest),
                     (Engine::Child<Engine::Button>, loanButton), (Engine::Child<Engine::Label>, loanButtonText))

    void Created() override;
    void Enabled() override;

    void Refresh();
    bool HasPendingChange() const { return toBeAppliedLoanUnits != 0; }
    void AskBeforeLeaving(std::function<void()> goOn);  // asks whether to apply the pending change, then continues

private:
    int DisplayLoanUnits() const;
    void Change(int units);
    void ConfirmLoanChanges(const std::function<void()>& goOn = {});
    void Apply(const std::function<void()>& goOn);

    int toBeAppliedLoanUnits = 0;  // pending change in loan units: positive to borrow, negative to repay
};

}  // namespace Gushmere::Client
