#pragma once

namespace Gushmere::Campaign {

struct Campaign;

// Computes interest as a factor that includes the loan itself. The campaign uses Campaign::GetTenantDebt instead.
namespace CampaignLoans {
float GetInterestRate(float baseInterest, int loanUnits, float interestPerUnit, float interestReduction);
int GetDebt(float baseInterest, int numLoanUnits, float interestPerUnit, float interestReduction, int loanSize);
int GetDebt(const Campaign& campaign, int numLoanUnits, float interestReduction);
}  // namespace CampaignLoans

}  // namespace Gushmere::Campaign
