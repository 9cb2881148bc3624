#pragma once

namespace Gushmere::Campaign {

struct Campaign;

// Computes debts, and interest rates that include the loan itself: 1.1 stands for 10%. Campaigns use
// Campaign::GetTenantDebt instead.
namespace CampaignLoans {
float GetInterestRate(float baseInterest, int loanUnits, float interestPerUnit, float interestReduction);
int GetDebt(float baseInterest, int numLoanUnits, float interestPerUnit, float interestReduction, int loanSize);
int GetDebt(const Campaign& campaign, int numLoanUnits, float interestReduction);
}  // namespace CampaignLoans

}  // namespace Gushmere::Campaign
