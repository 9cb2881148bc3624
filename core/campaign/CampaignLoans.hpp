#pragma once

namespace Gushmere::Campaign {

struct Campaign;

// A second way to count interest, as a factor that includes the loan. The campaign itself uses Campaign::GetTenantDebt.
namespace CampaignLoans {
float GetInterestRate(float baseInterest, int loanUnits, float interestPerUnit, float interestReduction);
int GetDebt(float baseInterest, int numLoanUnits, float interestPerUnit, float interestReduction, int loanSize);
int GetDebt(const Campaign& campaign, int numLoanUnits, float interestReduction);
}  // namespace CampaignLoans

}  // namespace Gushmere::Campaign
