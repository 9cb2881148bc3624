#include "client/town/street/LoanPanel.hpp"

#include <cstdlib>
#include <utility>

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/StepButtons.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LoanPanel);

void LoanPanel::Created() {
    GetNode().Add<StepButtons>().Connect(*plus, *minus, [this](int units) { Change(units); });
    Listen(loanButton->Clicked, [this] { ConfirmLoanChanges(); });
}

void LoanPanel::Enabled() {
    toBeAppliedLoanUnits = 0;
    Refresh();
}

int LoanPanel::DisplayLoanUnits() const {
    const auto town = TownState::Now();
    return (town ? town->Player().LoanUnits : 0) + toBeAppliedLoanUnits;
}

void LoanPanel::Change(int units) {
    const auto town = TownState::Now();
    if (DisplayLoanUnits() + units < 0 || !town || toBeAppliedLoanUnits + units > town->GetCredit()) return;
    toBeAppliedLoanUnits += units;
    PlaySound(*this, "money/coin");
    Refresh();
}

void LoanPanel::Refresh() {
    const auto town = TownState::Now();
    if (!town) return;
    const int units = DisplayLoanUnits(), owed = town->Player().LoanUnits;
    counter->DisplayValue(static_cast<float>(units * town->Definition().LoanUnitSize), false);
    MainStreet::Of(GetScene()).panel->sheetText->Text = Bank::DescribeLoan(*town, units);
    interest->GetNode().SetActive(units > 0);
    interest->Text = Localization::GetString("bank_loan_interest", {"debt", FormatMoney(Bank::GetDebt(*town, units))});
    ButtonTip::Refuse(*minus, units > 0 ? nullptr : "refusal_no_less");
    ButtonTip::Refuse(*plus, toBeAppliedLoanUnits < town->GetCredit() ? nullptr : "refusal_no_credit");
    ButtonTip::Refuse(*loanButton, HasPendingChange() ? nullptr : "refusal_no_amount");
    loanButtonText->Text =
        Localization::GetString(toBeAppliedLoanUnits < 0   ? "bank_loan_decrease"
                                : toBeAppliedLoanUnits > 0 ? (owed > 0 ? "bank_loan_increase" : "bank_loan_take")
                                                           : "bank_loan_adjust");
}

// Asks for confirmation if the resulting loan is large.
void LoanPanel::ConfirmLoanChanges(const std::function<void()>& goOn) {
    const auto town = TownState::Now();
    const int units = DisplayLoanUnits(), amount = units * town->Definition().LoanUnitSize;
    if (amount <= Bank::loanWarningAmount) return Apply(goOn);
    const int interest = Bank::GetDebt(*town, units) - amount;
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetString("loan_warning", {"loan", FormatMoney(amount), "interest", FormatMoney(interest)}),
        "confirm", "cancel");
    question.OkButtonCallback = {this, [this, goOn] { Apply(goOn); }};
    GlobalPopup::Display(std::move(question));
}

void LoanPanel::Apply(const std::function<void()>& goOn) {
    const int units = std::exchange(toBeAppliedLoanUnits, 0);
    TownEvents& events = TownEvents::Of(GetScene());
    const int before = TownState::Now()->Player().Money();
    if (units > 0) events.Raise(events.IncreaseLoan, {units});
    if (units < 0) events.Raise(events.DecreaseLoan, {-units});
    PlaySound(*this, units > 0 ? "money/loan" : "money/pay_back");
    MainStreet::Of(GetScene()).cards->ShowMoney(TownState::Now()->Player().Money() - before, loanButton->GetNode());
    if (goOn) return goOn();
    Refresh();
}

void LoanPanel::AskBeforeLeaving(std::function<void()> goOn) {
    const int amount = std::abs(toBeAppliedLoanUnits) * TownState::Now()->Definition().LoanUnitSize;
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetString(toBeAppliedLoanUnits > 0 ? "bank_loan_confirmation" : "bank_loan_confirmation_repay",
                                {"amount", FormatMoney(amount)}),
        toBeAppliedLoanUnits > 0 ? "bank_loan_take" : "bank_loan_decrease");
    question.HasCloseButton = true;
    question.OkButtonCallback = {this, [this, goOn] { ConfirmLoanChanges(goOn); }};
    question.CancelButtonCallback = {this, [this, goOn] {
                                         toBeAppliedLoanUnits = 0;
                                         goOn();
                                     }};
    GlobalPopup::Display(std::move(question));
}

}  // namespace Gushmere::Client
