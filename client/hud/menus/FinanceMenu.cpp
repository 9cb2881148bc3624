#include "client/hud/menus/FinanceMenu.hpp"

#include "base/Format.hpp"
#include "client/app/GameKind.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/StepButtons.hpp"
#include "client/hud/GushmereButton.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/hud/menus/YearEndTerms.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/SpillWatch.hpp"
#include "core/level/CommandTable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FinanceMenu);

void FinanceMenu::Created() {
    GetNode().Add<StepButtons>().Connect(*buttonIncreaseLoan, *buttonDecreaseLoan, [this](int units) {
        units > 0 ? IncreaseMoneyToBorrow() : DecreaseMoneyToBorrow();
    });
    Listen(buttonLoanMoney->Clicked, &FinanceMenu::BorrowMoney);
    Listen(close->Clicked, &FinanceMenu::CloseMenu);
}

void FinanceMenu::IncreaseMoneyToBorrow() {
    if (CanLoan(GetLevel().Data(), GetLevel().Config(), PendingLoans + 1)) ++PendingLoans;
    Refresh();
}

void FinanceMenu::DecreaseMoneyToBorrow() {
    if (PendingLoans > 0) --PendingLoans;
    Refresh();
}

double FinanceMenu::FutureInterest() const {
    return CurrentLoanInterestRate(GetLevel().Data(), GetLevel().Config(), PendingLoans).Double();
}

void FinanceMenu::Refresh() {
    const Level& level = GetLevel();
    const double unit = level.Config().LoanUnitAmount.Double();
    const bool canLoan = !level.IsReplay && CanLoan(level.Data(), level.Config(), PendingLoans + 1);
    ButtonTip::Refuse(*buttonIncreaseLoan, canLoan ? nullptr : "refusal_no_credit");
    ButtonTip::Refuse(*buttonDecreaseLoan, PendingLoans > 0 ? nullptr : "refusal_no_less");
    ButtonTip::Refuse(*buttonLoanMoney, PendingLoans > 0 ? nullptr
                                        : canLoan        ? "refusal_no_amount"
                                                         : "refusal_no_credit");
    const bool hasLoans = unit > 0;
    textInterest->GetNode().SetActive(hasLoans);
    dialog->Text = Localization::GetString(!hasLoans ? "fest_no_loans"
                                           : !buttonIncreaseLoan->Interactable && PendingLoans == 0
                                               ? "narritive_finances_cant_loan"  // the misspelling is required
                                           : level.Data().Debt > 0 || PendingLoans > 0  ? "narrative_finances_owing"
                                           : GameKind::Now().Type == GameType::Campaign ? "narrative_finances_campaign"
                                                                                        : "narrative_finances");
    displayMoneyBorrowed->DisplayValue(static_cast<float>(unit * PendingLoans), false);
    if (hasLoans) {
        const int percentage = static_cast<int>(Base::Round(FutureInterest() * 100));
        textInterest->Text =
            Localization::GetString("debt_interest_n_month", {"percentage", std::to_string(percentage)});
    }
    const std::string debt = FormatPrice(TotalDebt(level.Data()).Double());
    const int inTown = GetDebtInTown();
    textTotalLoan->Text =
        inTown > 0 ? Localization::GetString("total_debt_and_town", {"debt", debt, "town", FormatPrice(inTown)})
                   : Localization::GetString("total_debt", {"debt", debt});
}

void FinanceMenu::BorrowMoney() {
    for (; PendingLoans > 0; --PendingLoans) {
        if (CanLoan(GetLevel().Data(), GetLevel().Config())) GetLevel().TakeLoan();
    }
    PlaySound("money/loan");
    Leave();
}

void FinanceMenu::CloseMenu() {
    if (PendingLoans == 0) return Leave();
    const std::string amount = FormatPrice(GetLevel().Config().LoanUnitAmount.Double() * PendingLoans);
    GlobalPopupConfig config =
        GlobalPopupConfig::Question(Localization::GetString("loan_confirmation", {"amount", amount}), "finance_borrow");
    config.HasCloseButton = true;
    config.OkButtonCallback = {this, [this] { BorrowMoney(); }};
    config.CancelButtonCallback = {this, [this] { Leave(); }};
    GlobalPopup::Display(std::move(config));
}

void FinanceMenu::Leave() {
    PendingLoans = 0;
    MenuListener::Of(GetScene()).CloseAll();
}

// The player's money on the toolbar, with the fine for spilt oil below it; a click opens the menu.
class FinancesButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<MoneyCounterDisplay>, moneyDisplay),
                             (Engine::Child<Engine::Label>, fine))

    void Start() override {
        GetButton().Interactable = HasButton(GetLevel().Config(), CommandIDs::TAKELOAN) && !GetLevel().IsReplay;
        if (GetLevel().IsDeepMode()) SetTip("");  // there is no bank in deep mode
        UpdateText(true);
    }

    void Update() override {
        GushmereButton::Update();
        UpdateText(false);
    }

protected:
    void OnClick() override {
        PlacementMode::Of(GetScene()).End();
        if (!MenuListener::Of(GetScene()).AnyMenuOpen()) MenuListener::Of(GetScene()).OpenMenu("financeMenu");
    }

private:
    void UpdateText(bool immediate) {
        const LevelData& data = GetLevel().Data();
        moneyDisplay->DisplayValue((data.Money - data.LentMoney).Float(), immediate);  // without what a lesson has lent
        // The fine is paid at the end of the year, but is already subtracted here.
        const double amount = GetSpillageFine(GetLevel());
        fine->GetNode().SetActive(amount > 0);
        fine->Text = Localization::GetString("money_fine", {"amount", FormatMoney(-amount)});
    }
};
ENGINE_COMPONENT(FinancesButton);

}  // namespace Gushmere::Client
